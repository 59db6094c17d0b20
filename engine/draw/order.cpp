/*
 * Sorts what one look at the world shows from back to front and hands it to the draw list. Gather
 * numbers the running sorting groups, then gives each renderer in sight an item in its nearest
 * group; a group with something in sight gets an item of its own in the group around it. The
 * sorted items are thus a tree in one flat list, which Draw walks from the world inwards. Gather
 * must run before Draw, and the renderers it found must still exist then. A sorting layer ranks by
 * its position in a list that is read on first use.
 */
#include "engine/draw/order.h"

#include <tuple>

#include "engine/base/files.h"
#include "engine/base/json.h"
#include "engine/base/log.h"
#include "engine/base/stages.h"
#include "engine/scene/object.h"
#include "engine/scene/running.h"

namespace engine {
namespace {

std::vector<std::string> layers;  // empty until somebody asks

void ReadSortingLayers() {
  const std::filesystem::path file = Files::Shipped() / "settings.json";
  if (std::filesystem::exists(file)) {
    std::string problem;
    const Json settings = ParseJson(Files::Read(file).value_or(""), &problem);
    if (!problem.empty()) Log::Error(problem, file.string());
    if (settings.is_object() && settings.contains("sortingLayers")) {
      ReadContext context;
      ReadJson(settings["sortingLayers"], layers, context);
    }
  }
  // From here on the list holds at least one name, so an empty list means it was not read yet.
  // With "Back" and "Front" in the settings, "Default" gets 0, "Back" 1 and "Front" 2; settings
  // that name "Default" themselves decide its place.
  if (std::find(layers.begin(), layers.end(), "Default") == layers.end()) layers.insert(layers.begin(), "Default");
}
AT_MOMENT(Start, [] { layers.clear(); });

std::vector<std::string>::const_iterator FindLayer(const std::string& name) {
  if (layers.empty()) ReadSortingLayers();
  return std::find(layers.begin(), layers.end(), name.empty() ? "Default" : name);
}

}  // namespace

bool SortingLayers::Exists(const std::string& name) { return FindLayer(name) != layers.end(); }

int SortingPlace::Of(const std::string& layer) const {
  if (place_ >= 0 && layer == layer_) return place_;
  auto at = FindLayer(layer);
  if (at == layers.end()) {
    Log::Warning("there is no sorting layer \"" + layer + "\": drawn in \"Default\"", "settings.json");
    at = FindLayer("");
  }
  // An unknown name is remembered too, so asking for it again neither searches nor warns.
  layer_ = layer;
  return place_ = int(at - layers.begin());
}

double Sight::DepthOf(const Vec3& point) const {
  return (double(point.x) - position.x) * forward.x + (double(point.y) - position.y) * forward.y +
         (double(point.z) - position.z) * forward.z;
}

// What is out of sight lies wholly behind one of the view's six sides: even the corner that reaches farthest in.
bool Sight::Sees(const Box3& bounds) const {
  if (bounds.IsEmpty()) return false;
  for (int axis = 0; axis < 3; ++axis)
    for (const float side : {1.0f, -1.0f}) {
      const auto inwards = [&](int i) { return toClip[i][3] + side * toClip[i][axis]; };
      float farthest = inwards(3);
      // Each axis adds the larger of its two contributions. Where x is scaled by 0.5 and w is 1, a
      // box from -5 to -3 reaches 1 + 0.5 * -3 = -0.5 at the left side and is out of sight.
      for (int i = 0; i < 3; ++i) farthest += inwards(i) * (inwards(i) > 0 ? bounds.max[i] : bounds.min[i]);
      if (farthest < 0) return false;
    }
  return true;
}

bool DrawOrder::Rank::operator<(const Rank& o) const {
  // The depths are swapped: 5 comes before 3, so the farther one is drawn first and the nearer
  // covers it.
  return std::tie(layer, order, o.depth, number) < std::tie(o.layer, o.order, depth, o.number);
}

DrawOrder::Rank DrawOrder::RankOf(const Renderer& r, const Sight& sight) {
  return {r.place_.Of(r.sortingLayer), r.order, sight.DepthOf(r.object().Position())};
}
DrawOrder::Rank DrawOrder::RankOf(const SortingGroup& g, const Sight& sight) {
  return {g.place_.Of(g.sortingLayer), g.order, sight.DepthOf(g.object().Position())};
}

int DrawOrder::GroupOf(const Object* object) const {
  if (groupOf_.empty()) return 0;
  for (; object; object = object->Parent()) {
    // Group numbers start at 1, so a pair with 0 lands on the object's first entry. This needs
    // groupOf_ sorted.
    const auto at = std::lower_bound(groupOf_.begin(), groupOf_.end(), std::pair(object, 0));
    if (at != groupOf_.end() && at->first == object) return at->second;
  }
  return 0;
}

// Something of this group is seen, so the group itself takes its place in the one around it.
void DrawOrder::Show(int index, const Box3& bounds, const Sight& sight) {
  while (index != 0) {
    Group& group = groups_[std::size_t(index)];
    // Done for a group already shown as well, because a further renderer may widen it and those
    // around it.
    group.bounds.Add(bounds.min), group.bounds.Add(bounds.max);
    // Starts at the parent: the group's own object would yield the same index, and the loop would
    // never end.
    const int outer = GroupOf(group.from->object().Parent());
    if (!group.isShown) {
      group.isShown = true;
      Rank rank = RankOf(*group.from, sight);
      rank.number = int(items_.size());
      items_.push_back({outer, rank, nullptr, index});
    }
    index = outer;
  }
}

void DrawOrder::Gather(const Sight& sight) {
  items_.clear(), groupOf_.clear();
  groups_.assign(1, {});
  hasMasked_ = false;
  EachRunning<SortingGroup>([&](SortingGroup& group) {
    groupOf_.emplace_back(&group.object(), int(groups_.size()));
    groups_.push_back({&group});
  });
  std::sort(groupOf_.begin(), groupOf_.end());

  EachRunning<Renderer>([&](Renderer& renderer) {
    const Object& object = renderer.object();
    if (!sight.layers.Has(object.Layer()) || (sight.within && !object.IsInside(*sight.within))) return;
    const Box3 bounds = renderer.Bounds();
    if (!sight.Sees(bounds)) return;
    hasMasked_ |= renderer.mask != MaskUse::None;
    const int group = GroupOf(&object);
    Rank rank = RankOf(renderer, sight);
    rank.number = int(items_.size());
    items_.push_back({group, rank, &renderer});
    Show(group, bounds, sight);
  });

  std::sort(items_.begin(), items_.end(),
            [](const Item& a, const Item& b) { return a.group != b.group ? a.group < b.group : a.rank < b.rank; });
  // Items of one group now lie side by side: groups 0, 0, 0, 2, 2 give group 0 first 0 and count
  // 3, group 2 first 3 and count 2. The inner indices still hold, as groups_ was not sorted.
  for (int i = 0; i < int(items_.size()); ++i) {
    Group& group = groups_[std::size_t(items_[std::size_t(i)].group)];
    if (group.count++ == 0) group.first = i;
  }
}

void DrawOrder::Draw(DrawList& list) const { Draw(list, groups_.front()); }

void DrawOrder::Draw(DrawList& list, const Group& group) const {
  for (int i = group.first; i < group.first + group.count; ++i) {
    const Item& item = items_[std::size_t(i)];
    if (item.renderer) {
      list.SetMaterial({.mask = item.renderer->mask});
      item.renderer->Draw(list);
      continue;
    }
    const Group& inner = groups_[std::size_t(item.inner)];
    if (const auto* picture = dynamic_cast<const PictureGroup*>(inner.from)) {
      list.BeginGroup({picture->alpha, picture->flat, picture->outlineColor, picture->outlineWidth}, inner.bounds);
      Draw(list, inner);
      list.EndGroup();
    } else {
      Draw(list, inner);
    }
  }
}

// Both are compared where their chains of groups part: the outermost groups that hold only one of them.
bool DrawOrder::IsOver(const Renderer& a, const Renderer& b, const Sight& sight) {
  const auto chain = [&](const Renderer& renderer) {
    std::vector<std::pair<const Component*, Rank>> steps{{&renderer, RankOf(renderer, sight)}};
    for (const Object* at = &renderer.object(); at; at = at->Parent())
      if (const auto* group = at->Get<SortingGroup>(); group && group->IsRunning()) steps.emplace_back(group, RankOf(*group, sight));
    std::reverse(steps.begin(), steps.end());
    return steps;
  };
  const auto stepsA = chain(a), stepsB = chain(b);
  // Stops at the last step of the shorter chain, so that both have a step to compare. For a in
  // group G and b outside, the chains "G, a" and "b" part at once, and G is compared with b.
  std::size_t i = 0;
  while (i + 1 < std::min(stepsA.size(), stepsB.size()) && stepsA[i].first == stepsB[i].first) ++i;
  // Numbers stay 0 here, so of two with equal rank neither is over the other.
  return stepsB[i].second < stepsA[i].second;
}

}  // namespace engine
