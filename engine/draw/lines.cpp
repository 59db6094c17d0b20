/*
 * Draws lines and trails as textured bands that face the viewer. A LineRenderer supplies its own
 * points; trails collect places in OnLateFrame through Advance, and DrawTrail turns them into
 * points from newest to oldest. Band then lays pairs of vertices along the points and sends them
 * off as one mesh. The point list and the Band are shared by all of them, so one band must be
 * finished before the next is begun.
 */
#include "engine/draw/lines.h"

#include "engine/base/time.h"
#include "engine/draw/recording.h"
#include "engine/scene/registry.h"

namespace engine {
namespace {

struct BandPoint {
  Vec3 at;
  float part;  // 0 at the start, 1 at the end
};

// White, and soft at the long edges, so that slanted lines don't show steps.
const std::shared_ptr<Texture>& SoftBand() {
  static auto* band = new std::shared_ptr<Texture>;
  // Made again when its id is 0, so the pointer alone doesn't tell whether the texture can be
  // used.
  if (*band && (*band)->id) return *band;
  constexpr int kRows = 32;
  std::vector<std::uint8_t> pixels(kRows * 4 * 4, 255);
  // Each row has 4 pixels of 4 bytes, so these 16 bytes are the first and the last row, made
  // clear.
  std::fill_n(pixels.begin(), 16, 0), std::fill_n(pixels.end() - 16, 16, 0);
  return *band = Texture::FromPixels(4, kRows, pixels.data());
}
constexpr float kSoftBandFull = 30.0f / 32.0f;  // the part of it that is not edge

class Band {
 public:
  void Draw(DrawList& list, const std::vector<BandPoint>& points, const BandLook& look, const Color& tint,
            float unit) {
    vertices_.clear(), indices_.clear();
    if (points.size() < 2) return;
    look_ = &look, tint_ = tint, unit_ = unit;
    right_ = list.state().right, up_ = list.state().up;
    uv_ = look.sprite ? look.sprite->uv : Box2{{0, 0}, {1, 1}};
    float length = 0;
    for (std::size_t i = 1; i < points.size(); ++i) length += glm::distance(points[i - 1].at, points[i].at);
    if (length <= 0) return;
    // Without a repeat the picture is stretched once over the whole length.
    const float repeat = look.repeat > 0 ? look.repeat * unit : length;

    float along = 0;  // of the picture that is being laid
    for (std::size_t i = 0; i < points.size(); ++i) {
      const Vec2 side = SideAt(points, i);
      Add(points[i], side, along / repeat, i > 0);
      if (i + 1 == points.size()) break;
      const float step = glm::distance(points[i].at, points[i + 1].at);
      const Vec2 nextSide = SideAt(points, i + 1);
      along += step;
      // The picture ends within this stretch, maybe several times: it is cut there, and the next one begins.
      for (; along > repeat * 1.0001f; along -= repeat) {
        // With repeat 10, 8 already laid and a step of 5, `along` is 13 and the cut lies at 1 - 3
        // / 5 = 0.4 of the step, which is 2 further on. The small tolerance in the loop keeps
        // rounding from starting a new picture at the very end.
        const float part = 1 - (along - repeat) / step;
        const BandPoint cut{Lerp(points[i].at, points[i + 1].at, part),
                            Lerp(points[i].part, points[i + 1].part, part)};
        // Two pairs at the same place: the first closes the old picture at its right edge, the
        // second opens the next at its left edge and isn't joined to the first.
        Add(cut, Lerp(side, nextSide, part), 1, true);
        Add(cut, Lerp(side, nextSide, part), 0, false);
      }
    }
    list.Mesh(look.sprite ? look.sprite->texture : SoftBand(), vertices_, indices_);
  }

 private:
  // Half a unit of width to the left of the way as it is seen; longer in bends, so that the band keeps its width.
  Vec2 SideAt(const std::vector<BandPoint>& points, std::size_t i) const {
    // Only the direction as seen counts. A stretch that runs straight towards the viewer has no
    // length there and gives 0.
    const auto left = [&](std::size_t from, std::size_t to) {
      const Vec3 step = points[to].at - points[from].at;
      const Vec2 way{glm::dot(step, right_), glm::dot(step, up_)};
      const float length = glm::length(way);
      return length > 0 ? Vec2(-way.y, way.x) / length : Vec2(0);
    };
    const Vec2 before = i > 0 ? left(i - 1, i) : left(0, 1), after = i + 1 < points.size() ? left(i, i + 1) : before;
    const Vec2 sum = before + after;
    const float length = glm::length(sum);
    if (length < 0.5f) return (length > 0 ? after : before) * 0.5f;  // turns back on itself
    // The sum of two unit vectors gets shorter as the bend gets sharper, and dividing by its
    // square makes up for that: straight on it is 2 long and gives 0.5, at a right angle 1.41 and
    // gives 0.71. The check above limits the result to a length of 2.
    return sum / (length * length);
  }

  void Add(const BandPoint& point, Vec2 side, float along, bool joined) {
    // The soft texture is full on 30 of its 32 rows, so the band is widened by 32 / 30 to look as
    // wide as asked.
    const float width =
        Lerp(look_->startWidth, look_->endWidth, point.part) * unit_ / (look_->sprite ? 1 : kSoftBandFull);
    const Vec3 out = (right_ * side.x + up_ * side.y) * width;
    const std::uint32_t color = PackColor(tint_ * Lerp(look_->startColor, look_->endColor, point.part));
    const float u = Lerp(uv_.min.x, uv_.max.x, along);
    const auto at = std::uint16_t(vertices_.size());
    // Indices have 16 bits. A band that gets this long ends here, before they could wrap around.
    if (at > 65000) return;
    vertices_.push_back({point.at + out, {u, uv_.min.y}, color});
    vertices_.push_back({point.at - out, {u, uv_.max.y}, color});
    if (!joined) return;
    // Two triangles between the previous pair and this one: for `at` = 2 they are (0, 1, 2) and
    // (2, 1, 3). The previous pair must therefore be the last thing added.
    for (const int corner : {-2, -1, 0, 0, -1, 1}) indices_.push_back(std::uint16_t(at + corner));
  }

  const BandLook* look_ = nullptr;
  Color tint_;
  float unit_ = 1;
  Vec3 right_{1, 0, 0}, up_{0, 1, 0};
  Box2 uv_;
  std::vector<Vertex> vertices_;
  std::vector<std::uint16_t> indices_;
};

Band& TheBand() {
  static Band band;
  return band;
}
// Each call empties the list, so a caller must be done with it before anyone asks again.
std::vector<BandPoint>& Points() {
  static std::vector<BandPoint> points;
  points.clear();
  return points;
}

Box3 Grown(Box3 bounds, float by) {
  // An empty box stays empty; growing it could make it look like a real one.
  if (!bounds.IsEmpty()) bounds.min -= by, bounds.max += by;
  return bounds;
}

// A canvas counts in art pixels.
float UnitOf(const Object& element) { return kPixelsPerUnit * element.WorldScale().x; }

}  // namespace

Box3 LineRenderer::Bounds() const {
  Box3 bounds;
  for (const Vec3& point : points) bounds.Add(inWorld ? point : object().ToWorld(point));
  return Grown(bounds, std::max(startWidth, endWidth));
}

void LineRenderer::Draw(DrawList& list) {
  auto& at = Points();
  // Parts go by count, not by distance: five points get 0, 0.25, 0.5, 0.75 and 1. The lower bound
  // of 1 avoids dividing by 0 for a single point.
  for (std::size_t i = 0; i < points.size(); ++i)
    at.push_back({inWorld ? points[i] : object().ToWorld(points[i]),
                  float(i) / float(std::max<std::size_t>(1, points.size() - 1))});
  TheBand().Draw(list, at, *this, {}, 1);
}

void Trail::Advance(float seconds, const Vec3& place, float unit) {
  for (Place& one : places_) one.age += seconds;
  // Places are stored oldest first, so all before the first young one have run out.
  const auto young = std::find_if(places_.begin(), places_.end(), [&](const Place& one) { return one.age < time; });
  places_.erase(places_.begin(), young);
  // A new place needs a distance of `step` from the last, so an object at rest adds none while the
  // old ones age away.
  if (emitting && (places_.empty() || glm::distance(places_.back().at, place) >= step * unit))
    places_.push_back({place});
}

// The start lies at the object, the end where it was `time` ago.
void Trail::DrawTrail(DrawList& list, const Vec3& head, const Color& tint, float unit) const {
  auto& at = Points();
  // The head joins the trail to the object. When it no longer emits, the band comes loose and
  // fades from its last place on.
  if (emitting) at.push_back({head, 0});
  for (auto place = places_.rbegin(); place != places_.rend(); ++place)
    at.push_back({place->at, Clamp01(place->age / time)});
  TheBand().Draw(list, at, *this, tint, unit);
}

Box3 TrailRenderer::Bounds() const {
  Box3 bounds;
  for (const Place& place : places_) bounds.Add(place.at);
  // The object counts only while the trail is tied to it.
  if (!bounds.IsEmpty() && emitting) bounds.Add(object().Position());
  return Grown(bounds, std::max(startWidth, endWidth));
}
void TrailRenderer::Draw(DrawList& list) { DrawTrail(list, object().Position(), {}, 1); }
void TrailRenderer::OnLateFrame() { Advance(Time::Delta(), object().Position(), 1); }

// Canvas positions are larger by UnitOf, so the widths and steps must be scaled by it here and in
// OnLateFrame alike.
void InterfaceTrail::Build(DrawList& list) { DrawTrail(list, object().Position(), ShownColor(), UnitOf(object())); }
void InterfaceTrail::OnLateFrame() { Advance(Time::Delta(), object().Position(), UnitOf(object())); }

REGISTER_COMPONENT(LineRenderer);
REGISTER_COMPONENT(TrailRenderer).Operation("Clear", [](TrailRenderer& trail, const Argument&) { trail.Clear(); });
REGISTER_COMPONENT(InterfaceTrail);

}  // namespace engine
