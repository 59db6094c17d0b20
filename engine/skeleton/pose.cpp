/*
 * Sums the offsets of animations into numbers per bone and slot, then turns these into places, a
 * draw order and rectangles. A new pose takes Begin, then AddTrack for the tracks from the lowest
 * up, then End. Nothing is placed until Place walks the bones from root to tips; Shapes calls it
 * and makes the rectangles from the result. `placed` and `shaped_` keep that work from being
 * repeated, so whoever changes the numbers has to clear `placed`. IsBent and Bent read `bones` as
 * they find them and need Place to have run.
 */
#include "engine/skeleton/pose.h"

#include <cstring>
#include <numeric>

#include "engine/base/ease.h"
#include "engine/draw/sprite.h"

namespace engine {
namespace {

constexpr float kGazePixels = 4;                           // eyes move this far at most; more would show the rim behind them
constexpr float kGazeDistance = 120;                       // and this far away they have moved all the way
constexpr float kShortestLeg = 0.2f, kLongestLeg = 1.75f;  // as parts of the grown one
constexpr float kShoulder = 0.4f;                          // so far, in legs, a shoulder comes along

// Needs at least one key, and keys sorted by time; outside their range the first or last value
// holds. The search finds the first key later than `time`, so two keys at the same time never lead
// to a division by zero. With keys 10 at 0 and 20 at 2, time 0.5 gives part 0.25 and, without
// ease, 12.5.
float ValueAt(std::span<const KeyFrame> keys, float time) {
  const auto next = std::upper_bound(keys.begin(), keys.end(), time, [](float t, const KeyFrame& key) { return t < key.time; });
  if (next == keys.begin()) return keys.front().value;
  if (next == keys.end()) return keys.back().value;
  const KeyFrame& last = next[-1];
  float part = (time - last.time) / (next->time - last.time);
  if (last.ease != 0) part = Eased(static_cast<Ease>(last.ease), part);
  return Lerp(last.value, next->value, part);
}

// Looks don't blend: the last key reached holds until the next. Before the first key the answer is
// kAsBefore, which lets AddSlot keep what lower tracks chose.
int LookKey(const std::vector<SlotKey>& keys, float time) {
  int look = kAsBefore;
  for (const SlotKey& key : keys) {
    if (key.time > time) break;
    look = key.look;
  }
  return look;
}

bool IsScale(int channel) { return channel == static_cast<int>(Channel::ScaleX) || channel == static_cast<int>(Channel::ScaleY); }

Vec2 Inverse(const Affine& m, Vec2 v) {  // of the linear part
  const float area = m.x.x * m.y.y - m.y.x * m.x.y;
  // A flattened map has no inverse; the vector goes back unchanged rather than divided by almost
  // nothing.
  if (std::abs(area) < 1e-6f) return v;
  return Vec2(m.y.y * v.x - m.y.x * v.y, m.x.x * v.y - m.x.y * v.x) / area;
}

// As large and turned as `m` makes things around `place`, but neither flat nor thin.
Affine Unsquashed(const Affine& m, Vec2 place) {
  // `area` is negative for a mirrored map, and `side` carries that into the result. The new right
  // is the sum of x and of y turned back by a right angle, so both axes have their say in the
  // direction. Axes (2, 0) and (0, 1) give right (3, 0) and size 1.41, hence (1.41, 0) and (0,
  // 1.41): the same area, but even.
  const float area = m.x.x * m.y.y - m.y.x * m.x.y, side = area < 0 ? -1 : 1, size = std::sqrt(std::abs(area));
  const Vec2 right = m.x + side * Vec2(m.y.y, -m.y.x);
  const float length = glm::length(right);
  if (length < 1e-6f) return m;
  Affine even{right * (size / length), {}, {}};
  even.y = side * Vec2(-even.x.y, even.x.x);
  // Chosen so that `place` still lands where `m` puts it.
  even.at = m(place) - even.Turned(place);
  return even;
}

// Who gets up from sitting while one animation fades into the other puts its feet elsewhere: it lifts them on the way. Walks do so already.
float LiftBetween(const Skeleton::Pose::Layer* layers, int count, int paw) {
  constexpr float kHighest = 20, kSteep = 0.9f;
  // Gathers the weighted mean and mean square of the paw's sideways places, whose spread becomes
  // the lift. Half of 0 and half of 20 give mean 10 and squares 200, so a spread of 10 and a lift
  // of 9. With weights that sum to 1 the lift is nothing at both ends of the fade, and an
  // animation that doesn't move the paw sideways counts as place 0.
  float mean = 0, squares = 0;
  for (int i = 0; i < count; ++i) {
    if (layers[i].step) return 0;
    for (const BoneTimeline& line : layers[i].animation->bones) {
      if (line.bone != paw || line.channel != static_cast<int>(Channel::MoveX)) continue;
      const float place = ValueAt(line.keys, layers[i].time);
      mean += layers[i].weight * place, squares += layers[i].weight * place * place;
    }
  }
  // Rounding can push the difference slightly below zero, which the root wouldn't bear.
  return std::min(kHighest, kSteep * std::sqrt(std::max(0.0f, squares - mean * mean)));
}

}  // namespace

// Place compares growth byte by byte, which works because this leaves no room for padding. It also
// stops the build when a channel is added without a float for it.
static_assert(sizeof(Skeleton::Pose::Offset) == sizeof(float) * static_cast<int>(Channel::Count));

Skeleton::Pose::Pose(const Rig& data) : rig(data) {
  const RigFile& file = rig.file;
  moves.resize(file.bones.size());
  growth.resize(file.bones.size());
  feet.resize(file.bones.size());
  bones.resize(file.bones.size());
  mixedScales_.resize(file.bones.size());
  mixedAlphas_.resize(file.slots.size());
  slots.resize(file.slots.size());
  // After the resizing, since SetSkin takes its sizes from `moves` and `slots`, and before ToRest,
  // which copies the build and rest looks that it sets.
  SetSkin(nullptr);
  ToRest();
}

// --- gathering ----------------------------------------------------------------------------------

void Skeleton::Pose::Begin(const std::vector<Layer>& layers) {
  const AnimationData* grown = skin && !skin->grown.empty() ? rig.FindAnimation(skin->grown) : nullptr;
  // One animation that speaks for the whole body is enough to reset everything, including what the
  // game left on bones that no layer names.
  const bool whole = std::any_of(layers.begin(), layers.end(), [](const Layer& l) { return l.animation->whole; });
  if (whole) {
    std::fill(moves.begin(), moves.end(), Offset{});
    growth = build_;
    SlotsToRest();
  } else {
    // The skin's grown animation is added anew below, so it has to be cleared like the layers, or
    // its offsets would pile up from pose to pose.
    if (grown) Clear(*grown);
    for (const Layer& layer : layers) Clear(*layer.animation);
  }
  // Lifts don't carry over: one lasts as long as some layer keeps asking for it.
  newLifts_.clear();
  overrides.clear();
  for (Foot& foot : feet) foot.drawn = {0, 0};
  if (grown) Add({grown, 0, 1, true}, false);
}

void Skeleton::Pose::Clear(const AnimationData& animation) {
  auto& offsets = animation.growth ? growth : moves;
  // Goes channel by channel: an animation that only turns a bone leaves that bone's move alone.
  // Growth returns to the skin's build, not to nothing.
  for (const BoneTimeline& line : animation.bones)
    offsets[line.bone][line.channel] = animation.growth ? build_[line.bone][line.channel] : Offset{}[line.channel];
  for (const SlotTimeline& line : animation.slots) slots[line.slot].look = restLooks_[line.slot], slots[line.slot].alpha = 1;
}

void Skeleton::Pose::AddTrack(const Layer* layers, int count) {
  const bool mixes = count > 1;
  if (mixes) {
    std::fill(mixedScales_.begin(), mixedScales_.end(), Vec2(0, 0));
    std::fill(mixedAlphas_.begin(), mixedAlphas_.end(), 0.0f);
  }
  for (int i = 0; i < count; ++i) Add(layers[i], mixes);
  if (!mixes) return;
  // Factors of one track are averaged before they multiply what is below; otherwise a pose would swell or
  // shrink for a moment while it fades into the very same pose.
  auto& offsets = layers[0].animation->growth ? growth : moves;
  // Two layers of weight 0.5 that both scale by 2 sum to 1 here, giving a factor of 2; multiplied
  // one after the other they would give 1.5 * 1.5 = 2.25. The first layer decides for the track
  // whether this goes to growth or to movement.
  for (std::size_t i = 0; i < offsets.size(); ++i) offsets[i].scale *= Vec2(1, 1) + mixedScales_[i];
  // Slots without a look at rest are left out, as AddSlot has already summed their alpha directly.
  for (std::size_t i = 0; i < slots.size(); ++i)
    if (restLooks_[i] >= 0) slots[i].alpha *= 1 + mixedAlphas_[i];
  // Comes after the layers are added, because Stands reads the `stand` they have just summed up.
  for (const int paw : rig.paws)
    if (Stands(paw)) moves[paw].move.y += LiftBetween(layers, count, paw);
}

void Skeleton::Pose::Add(const Layer& layer, bool mixes) {
  const AnimationData& animation = *layer.animation;
  auto& offsets = animation.growth ? growth : moves;
  for (const BoneTimeline& line : animation.bones) {
    const float value = ValueAt(line.keys, layer.time);
    float& sum = offsets[line.bone][line.channel];
    // A walking bone's sideways value is a length along the step, so it may move the bone up or
    // down too. Value 10 at weight 0.5 with step (0.8, 0.6) adds (4, 3). The same amount goes to
    // `drawn`, which thus holds the walk's share apart from other movement.
    if (layer.step && line.channel == static_cast<int>(Channel::MoveX) && rig.Walks(line.bone)) {
      const Vec2 step = layer.weight * value * *layer.step;
      offsets[line.bone].move += step, feet[line.bone].drawn += step;
    } else if (!IsScale(line.channel)) sum += layer.weight * value;
    else if (mixes) mixedScales_[line.bone][line.channel - static_cast<int>(Channel::ScaleX)] += layer.weight * (value - 1);
    else sum *= 1 + layer.weight * (value - 1);
  }
  for (const SlotTimeline& line : animation.slots) AddSlot(line, layer, mixes);
  if (layer.showsLooks && !animation.order.empty()) AddLifts(layer);
}

void Skeleton::Pose::AddSlot(const SlotTimeline& line, const Layer& layer, bool mixes) {
  Slot& slot = slots[line.slot];
  const int look = LookKey(line.looks, layer.time);
  // A line without alpha keys counts as opaque; ValueAt can't be asked about an empty list.
  const float alpha = line.alpha.empty() ? 1 : ValueAt(line.alpha, layer.time);
  if (restLooks_[line.slot] < 0) {  // what is not there at rest can fade in and out
    if (look < 0 || layer.weight <= 0) return;
    // The first layer to show the slot sets its alpha and later ones add to it, up to 1. Two
    // layers at 0.5 therefore make it fully visible, where multiplying would leave it half faded.
    slot.alpha = slot.look < 0 ? layer.weight * alpha : std::min(1.0f, slot.alpha + layer.weight * alpha);
    slot.look = look;
    return;
  }
  if (layer.showsLooks && look != kAsBefore) slot.look = look;
  if (mixes) mixedAlphas_[line.slot] += layer.weight * (alpha - 1);
  else slot.alpha *= 1 + layer.weight * (alpha - 1);
}

void Skeleton::Pose::AddLifts(const Layer& layer) {
  // Replays the keys up to now, so the result depends on the time alone and not on the frames that
  // came before. A later key replaces the bone's earlier lift, and a negative part just takes it
  // away.
  for (const OrderKey& key : layer.animation->order) {
    if (key.time > layer.time) break;
    std::erase_if(newLifts_, [&](const Lift& lift) { return lift.bone == key.bone; });
    if (key.part >= 0) newLifts_.push_back({key.bone, key.part});
  }
}

void Skeleton::Pose::End() {
  // The order is rebuilt only when the lifts differ, so `order` and `lifts_` must change together.
  if (newLifts_ != lifts_) {
    lifts_ = newLifts_;
    Reorder();
  }
  placed = wasReset = false;
}

void Skeleton::Pose::Reorder() {
  const auto& parts = rig.file.parts;
  std::iota(order.begin(), order.end(), 0);
  for (const Lift& lift : lifts_) {
    const auto isLifted = [&](int part) { return parts[part].bone == lift.bone; };
    // A bone can't go in front of one of its own parts. The search below looks among the other
    // parts alone and would step past their end.
    if (isLifted(lift.part)) continue;
    // Moves the bone's parts to the end in their old order, then rotates them in behind the part
    // they cover. With five parts, lifting 1 and 2 in front of 3 goes from 0 1 2 3 4 over 0 3 4 1
    // 2 to 0 3 1 2 4. Lifts apply in turn, each to the order left by the last.
    const auto rest = std::stable_partition(order.begin(), order.end(), [&](int part) { return !isLifted(part); });
    const auto front = std::find(order.begin(), rest, lift.part) + 1;
    std::rotate(front, rest, order.end());
  }
}

// --- rest ---------------------------------------------------------------------------------------

void Skeleton::Pose::ToRest() {
  std::fill(moves.begin(), moves.end(), Offset{});
  growth = build_;
  lifts_.clear();
  order.resize(rig.file.parts.size());
  std::iota(order.begin(), order.end(), 0);
  overrides.clear();
  SlotsToRest();
  placed = false;
}

void Skeleton::Pose::SlotsToRest() {
  wasReset = true;
  for (std::size_t i = 0; i < slots.size(); ++i) slots[i].look = restLooks_[i], slots[i].alpha = 1;  // the game's tint stays
  placed = false;
}

void Skeleton::Pose::SetSkin(const SkinData* newSkin) {
  skin = newSkin;
  // Kept to tell slots that merely rest from those showing something else. If the rest look goes
  // from 2 to 5, a slot at 2 changes to 5 and a slot at 3 stays. In the constructor this is empty,
  // so no slot is touched.
  const std::vector<int> before = restLooks_;
  restLooks_.resize(slots.size());
  for (std::size_t i = 0; i < slots.size(); ++i) restLooks_[i] = rig.file.slots[i].look;
  build_.assign(moves.size(), Offset{});
  wasReset = true;
  if (skin) {
    for (const SlotLook& one : skin->looks) restLooks_[one.slot] = one.look;
    for (const BoneBuild& one : skin->build)
      build_[one.bone].rotate = one.rotate, build_[one.bone].move = one.move, build_[one.bone].scale = one.scale;
  }
  growth = build_;
  for (std::size_t i = 0; i < before.size(); ++i)  // what was at rest is at rest in the new skin too
    if (slots[i].look == before[i]) slots[i].look = restLooks_[i];

  // These pointers lead into the skin's own list, so the skin has to outlive its use here and keep
  // that list unchanged. Where several replacements fit a part, the last one wins.
  replacedParts_.clear();
  if (skin && !skin->replaced.empty()) replacedParts_.resize(rig.file.parts.size());
  for (std::size_t i = 0; i < replacedParts_.size(); ++i) {
    const PartData& part = rig.file.parts[i];
    const SlotData& slot = rig.file.slots[part.slot];
    for (const SkinData::Replaced& one : skin->replaced)
      for (int look : part.looks)
        if (one.slot == slot.name && (one.look.empty() || one.look == slot.looks[look])) replacedParts_[i] = &one;
  }
  placed = false;
}

// --- places -------------------------------------------------------------------------------------

void Skeleton::Pose::Place() {
  if (placed) return;
  placed = true;
  shaped_ = false;
  const auto& joints = rig.file.bones;
  // The stance depends on growth alone, which seldom differs between poses, so it is remade only
  // when some byte of it has.
  if (stance_.empty() || std::memcmp(stanceGrowth_.data(), growth.data(), growth.size() * sizeof(Offset)) != 0) PlaceStance();
  // Counts on parents standing before their children in the file, as a child's place is built on
  // its parent's finished one.
  for (int bone = 0; bone < static_cast<int>(joints.size()); ++bone) {
    const int parent = joints[bone].parent;
    if (parent >= 0 && rig.paws[parent] == bone && Stands(bone)) continue;  // its leg has put it down
    bones[bone] = parent < 0 ? Joint(bone) : bones[parent] * Joint(bone);
    if (Stands(rig.paws[bone])) Reach(bone, rig.paws[bone]);
    if (gazeStrength > 0 && rig.isEye[bone]) Look(bone);
    if (rig.isMark[bone]) bones[bone] = Unsquashed(bones[bone], joints[bone].place);
    // Last, so that the game's wish overrules gaze and marks, and before the children, so that
    // they follow. A standing paw never gets here; StandingPaw does this for it.
    bones[bone] = Overridden(bone, bones[bone]);
  }
}

Affine Skeleton::Pose::Overridden(int bone, const Affine& free) const {
  Affine place = free;
  for (const Override& one : overrides)
    if (one.bone == bone)
      place = JointMotion(rig.file.bones[bone].place, one.angle, one.position - rig.file.bones[bone].place,
                          {glm::length(free.x), glm::length(free.y)});
  return place;
}

Affine Skeleton::Pose::Joint(int bone) const {
  const Offset &a = moves[bone], &b = growth[bone];
  const Vec2 held = bone == 0 ? feet[0].held : Vec2(0, 0);
  // `low` takes away what growth adds to the move: with a growth move of -10, a `low` of 0.5
  // leaves -5 and 1 leaves none.
  return JointMotion(rig.file.bones[bone].place, a.rotate + b.rotate, a.move + held + b.move * (1 - a.low), a.scale * b.scale);
}

void Skeleton::Pose::PlaceStance() {
  const auto& joints = rig.file.bones;
  stanceGrowth_ = growth;
  stance_.resize(joints.size());
  for (std::size_t i = 0; i < joints.size(); ++i) {
    const Affine joint = JointMotion(joints[i].place, growth[i].rotate, growth[i].move, growth[i].scale);
    stance_[i] = joints[i].parent < 0 ? joint : stance_[joints[i].parent] * joint;
  }
}

Affine Skeleton::Pose::StandingPaw(int paw) const {
  const Vec2 place = rig.file.bones[paw].place;
  // The paw hangs on the root bone directly, not on its leg or the body, so these can bend without
  // dragging it along. Its movement turns about the place that growth gave it, and is applied
  // after the stance and before the root.
  const Affine step = JointMotion(stance_[paw](place), moves[paw].rotate, moves[paw].move + feet[paw].held, moves[paw].scale);
  return Overridden(paw, bones[0] * step * stance_[paw]);
}

// Turns and stretches a leg so that it ends where its paw stands.
void Skeleton::Pose::Reach(int leg, int paw) {
  const auto& joints = rig.file.bones;
  const Vec2 hip = joints[leg].place, ankle = joints[paw].place;
  const float weight = std::min(1.0f, moves[paw].stand);
  Affine end = StandingPaw(paw);
  // A paw that stands only partly is blended between hanging from its leg and standing.
  if (weight < 1) {
    const Affine hanging = bones[leg] * Joint(paw);
    end = {Lerp(hanging.x, end.x, weight), Lerp(hanging.y, end.y, weight), Lerp(hanging.at, end.at, weight)};
  }
  bones[paw] = end;

  const Affine& above = bones[joints[leg].parent];
  const Vec2 rest = ankle - hip;
  // `from` is where the hip has come to, and `reach` is the way from there to the paw, measured in
  // the space of the leg's parent.
  Vec2 from = bones[leg](hip), reach = Inverse(above, end(ankle) - from);
  Vec2 scale = moves[leg].scale * growth[leg].scale;
  const float grown = growth[leg].scale.y * std::abs(rest.y), longest = glm::length(Vec2(scale.x * rest.x, kLongestLeg * grown));
  const float length = glm::length(above.Turned(reach)) / glm::length(above.y);  // as it is seen: a body may be wider than high
  // For a grown leg of 40 straight down, `longest` is 70. If the paw is 100 away, 30 are missing:
  // the shoulder comes along by 0.4 * 40 = 16 and the paw gives up the other 14, so the leg spans
  // exactly 70.
  if (length > longest) {  // legs are no rubber: the shoulder comes along, and the paw does without the rest
    const Vec2 missing = reach * (1 - longest / length);
    const Vec2 shoulder = missing * std::min(1.0f, kShoulder * grown / glm::length(missing));
    from += above.Turned(shoulder);
    bones[paw].at -= above.Turned(missing - shoulder);
    reach -= missing;
  }
  // The leg keeps its width and stretches in height until its diagonal is as long as the reach.
  // With rest (6, -10), width scale 1 and a reach of 10, the height is the root of 100 - 36, which
  // is 8, so scale.y is 0.8. The ankle must not lie level with the hip at rest.
  const float height = glm::dot(reach, reach) - scale.x * scale.x * rest.x * rest.x;
  scale.y = std::max(kShortestLeg, std::sqrt(std::max(0.0f, height)) / std::abs(rest.y));
  const Vec2 stretched = scale * rest;
  const float turn = std::atan2(reach.y, reach.x) - std::atan2(stretched.y, stretched.x);
  bones[leg] = above * JointMotion(hip, turn / kDegrees, {0, 0}, scale);
  // The map above turns about the hip as the parent has it; this shifts the leg to where its own
  // movement and the shoulder have brought it.
  bones[leg].at += from - bones[leg](hip);
}

const std::vector<Skeleton::Pose::Shape>& Skeleton::Pose::Shapes() {
  Place();
  if (shaped_) return shapes_;
  shaped_ = true;
  shapes_.clear();
  // Inside out until a first shape widens it, and it stays so when nothing is seen.
  bounds_ = {{kInfinity, kInfinity}, {-kInfinity, -kInfinity}};
  if (!skin) return shapes_;
  for (const int index : order) {
    const PartData& part = rig.file.parts[index];
    const Slot& slot = slots[part.slot];
    if (slot.alpha <= 0 || std::find(part.looks.begin(), part.looks.end(), slot.look) == part.looks.end()) continue;
    Vec2 corner, size;
    if (const auto* replaced = ReplacedPart(index); replaced && replaced->sprite) {
      size = replaced->sprite->size;
      // The pivot is a fraction of the sprite's size and comes to lie on the bone's place.
      corner = rig.file.bones[part.bone].place - replaced->sprite->pivot * size;
    } else {
      if (index >= static_cast<int>(skin->pictures.size()) || skin->pictures[index].page < 0) continue;
      corner = skin->pictures[index].corner, size = skin->pictures[index].size;
    }
    const Affine& bone = bones[part.bone];
    const Shape shape{index, bone(corner), bone.x * size.x, bone.y * size.y};
    // Once turned, any of the four corners may be the outermost.
    for (const Vec2 p : {shape.corner, shape.corner + shape.right, shape.corner + shape.up, shape.corner + shape.right + shape.up})
      bounds_.min = glm::min(bounds_.min, p), bounds_.max = glm::max(bounds_.max, p);
    shapes_.push_back(shape);
  }
  return shapes_;
}

bool Skeleton::Pose::IsBent(int part) const {
  constexpr float kSeen = 0.03f;
  const int bone = rig.file.parts[part].bone, below = rig.softBelow[bone];
  if (ReplacedPart(part)) return false;
  const auto isBentAt = [&](int joint) {
    const Vec2 above = bones[rig.file.bones[joint].parent].x;
    // Compares the right axes on both sides of the joint, so a difference in turn or in width
    // counts. At equal lengths 0.03 is a turn of about 1.7 degrees.
    return glm::distance(above, bones[joint].x) > kSeen * glm::length(above);
  };
  return (rig.isSoft[bone] && isBentAt(bone)) || (below >= 0 && isBentAt(below));
}

// On its way past a joint it turns little by little from what is above to what is below.
Vec2 Skeleton::Pose::Bent(int part, Vec2 p) const {
  const auto& joints = rig.file.bones;
  const int bone = rig.file.parts[part].bone;
  int joint = rig.softBelow[bone];
  // Takes `joint` by reference, so it measures from the new joint once that has changed below.
  // With joints 20 apart it is 0 at 10 before the joint, 0.5 on it and 1 at 10 past it.
  const auto way = [&] {
    const Vec2 along = joints[joint].place - joints[joints[joint].parent].place;
    return 0.5f + glm::dot(p - joints[joint].place, along) / glm::dot(along, along);  // half the way from joint to joint on both sides
  };
  // The joint below is tried first, and the bone's own takes over for places that its bend doesn't
  // touch. The test for a negative joint has to come before way(), which would use it as an index.
  if (rig.isSoft[bone] && (joint < 0 || way() <= 0)) joint = bone;
  const float turn = glm::smoothstep(0.0f, 1.0f, way());
  const Vec2 middle = joints[joint].place;
  const Affine &above = bones[joints[joint].parent], &below = bones[joint];
  const float cross = above.x.x * below.x.y - above.x.y * below.x.x, angle = std::atan2(cross, glm::dot(above.x, below.x));
  const auto turned = [](Vec2 v, float by) {
    return Vec2(std::cos(by) * v.x - std::sin(by) * v.y, std::sin(by) * v.x + std::cos(by) * v.y);
  };
  // Both sides are turned to the same direction before they are mixed, since mixing different
  // directions would make the limb thinner in the bend. At an angle of 60 and a turn of 0.25, the
  // upper side goes 15 forward and the lower one 45 back, so they agree.
  const Vec2 from = turned(above.Turned(p - middle), turn * angle), to = turned(below.Turned(p - middle), (turn - 1) * angle);
  return glm::mix(above(middle) + from, below(middle) + to, turn);
}

bool Skeleton::Pose::IsCovered(int part, Vec2 p) const {
  const auto& joints = rig.file.bones;
  const int bone = rig.file.parts[part].bone, below = rig.softBelow[bone];
  const auto past = [&](int joint) {
    return glm::dot(p - joints[joint].place, glm::normalize(joints[joint].place - joints[joints[joint].parent].place));
  };
  // Measured in pixels of the drawing at rest along the limb; the one pixel of slack lets the two
  // pictures overlap at the joint.
  return (below >= 0 && past(below) > 1) || (rig.isSoft[bone] && past(bone) < -1);
}

void Skeleton::Pose::Look(int eye) {
  const Vec2 towards = gaze - bones[eye](rig.file.bones[eye].place);
  const float distance = glm::length(towards);
  // So close there is no clear direction, and at zero the division would fail.
  if (distance < 1) return;
  // At full strength a target 60 away moves the eye 2 pixels, and one 120 or more away moves it 4.
  bones[eye].at += towards / distance * kGazePixels * gazeStrength * std::min(1.0f, distance / kGazeDistance);
}

}  // namespace engine
