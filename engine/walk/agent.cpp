// How agents walk. Children watch them closely, so everything is made for calm: an agent keeps to its path,
// only its speed has inertia, and it passes others by a slow drift to the side that never holds anybody up.

#include "engine/scene/object.h"
#include "engine/scene/registry.h"
#include "engine/walk/world.h"

namespace engine {

REGISTER_COMPONENT(WalkAgent);

namespace {

constexpr float kSettleTime = 0.06f;  // from a wrong place to the nearest free one
constexpr float kLookAhead = 1.0f;    // seconds in which a meeting is worth a step aside
constexpr float kAsideShare = 0.5f;   // of the pace
constexpr float kAsideChange = 3.0f;  // units a second, each second

Vec2 Flat(Vec3 place) { return {place.x, place.z}; }

}  // namespace

void WalkAgent::OnEnabled() { WalkWorld::Get().Add(*this); }

void WalkAgent::OnDisabled() {
  WalkWorld::Get().Remove(*this);
  ClearPath();
  settleSpeed_ = 0;
}

bool WalkAgent::SetDestination(Vec3 target) {
  if (!IsRunning()) return false;
  const bool same =
      hasPath_ && target == destination_ && object().Position() == place_ && floorVersion_ == WalkWorld::Get().FloorOf(agentType).version;
  destination_ = target;
  return same || Plan();
}

bool WalkAgent::Plan() {
  static WalkFloor::Path found;  // its memory serves the next search
  const auto& floor = WalkWorld::Get().FloorOf(agentType);
  place_ = object().Position();
  floorVersion_ = floor.version;
  next_ = 0;
  hasPath_ = floor.ground.FindPath(Flat(place_), Flat(destination_), found);
  complete_ = found.complete;
  path_.swap(found.points);
  if (!hasPath_) return false;
  // Who walks on in the same direction keeps the pace, who turns round starts anew.
  const Vec2 way = path_[0] - Flat(place_);
  const float length = glm::length(way);
  pace_ = length > 0 ? std::max(0.0f, glm::dot(Flat(velocity_), way / length)) : 0;
  return true;
}

void WalkAgent::Stop() {
  stopped_ = true;
  StandStill();
}
void WalkAgent::Resume() { stopped_ = false; }
void WalkAgent::ClearPath() {
  hasPath_ = false;
  path_.clear();
  StandStill();
}
void WalkAgent::StandStill() {
  velocity_ = {0, 0, 0};
  pace_ = aside_ = 0;
}

Vec3 WalkAgent::Destination() const { return destination_; }
Vec3 WalkAgent::Velocity() const { return velocity_; }
bool WalkAgent::IsStopped() const { return stopped_; }

float WalkAgent::RemainingDistance() const {
  if (!hasPath_) return kInfinity;
  float whole = 0;
  Vec2 at = Flat(object().Position());
  for (std::size_t i = next_; i < path_.size(); ++i) {
    whole += glm::distance(at, path_[i]);
    at = path_[i];
  }
  return whole;
}

bool WalkAgent::Warp(Vec3 target) {
  Vec3 place;
  if (!Walking::Nearest(target, kInfinity, place, agentType)) return false;
  object().SetPosition({place.x, place.y + baseOffset, place.z});
  ClearPath();
  return true;
}

bool WalkAgent::CanReach(Vec3 target) const {
  static WalkFloor::Path path;  // its memory serves the next question
  const WalkFloor& ground = WalkWorld::Get().FloorOf(agentType).ground;
  return ground.FindPath(Flat(object().Position()), Flat(target), path) && path.complete &&
         glm::distance(path.points.back(), Flat(target)) <= radius;
}

void WalkAgent::Follow(float seconds) {
  const auto& floor = WalkWorld::Get().FloorOf(agentType);
  const Vec3 from = object().Position();
  if (from != place_) {
    Plan();
  } else if (floor.version != floorVersion_) {
    // The floor has changed. A way that is still free stays as it is: changing one's mind looks nervous.
    bool free = complete_;
    Vec2 at = Flat(from);
    for (std::size_t i = next_; free && i < path_.size(); at = path_[i++]) free = floor.ground.IsFree(at, path_[i]);
    if (free && floor.ground.IsFree(at)) floorVersion_ = floor.version;
    else Plan();
  }
  if (!hasPath_) return StandStill();

  const float remaining = RemainingDistance();
  const float wanted = remaining <= stoppingDistance ? 0 : std::min(speed, std::sqrt(2 * acceleration * remaining));
  pace_ = MoveTowards(pace_, wanted, acceleration * seconds * (wanted < pace_ ? 2.0f : 1.0f));

  Vec2 to = Flat(from);
  const Vec2 ahead = next_ < path_.size() ? path_[next_] - to : Vec2(0, 0);
  for (float way = pace_ * seconds; way > 0 && next_ < path_.size();) {
    const float distance = glm::distance(to, path_[next_]);
    to = distance <= way ? path_[next_++] : to + (path_[next_] - to) * (way / distance);
    way -= distance;
  }

  const float length = glm::length(ahead);
  if (next_ < path_.size() && length > 0) {
    const Vec2 direction = ahead / length;
    aside_ = MoveTowards(aside_, avoidance ? Sidestep(to, direction, remaining) : 0, kAsideChange * seconds);
    const Vec2 beside = to + Vec2(-direction.y, direction.x) * aside_ * seconds;
    if (floor.ground.IsFree(beside) && floor.ground.IsFree(beside, path_[next_])) to = beside;
    else aside_ = 0;
  }

  const float height = floor.ground.HeightAt(to) + baseOffset;
  object().SetPosition({to.x, MoveTowards(from.y, height, std::max(speed, 1.0f) * seconds), to.y});
  place_ = object().Position();
  velocity_ = (place_ - from) / seconds;
}

// The speed across the path that lets the next one who comes too near pass. Two who meet head-on both go to
// their own same side. Near the end of the path nobody drifts any more, or two with the same target would
// circle it.
float WalkAgent::Sidestep(Vec2 at, Vec2 direction, float remaining) const {
  const Vec2 across(-direction.y, direction.x);
  float wanted = 0, soonest = kLookAhead;
  for (const WalkAgent* other : WalkWorld::Get().Agents()) {
    if (other == this) continue;
    const Vec2 to = Flat(other->object().Position()) - at, closing = direction * pace_ - Flat(other->velocity_);
    const float speed = glm::dot(closing, closing), when = speed > 1e-4f ? glm::dot(to, closing) / speed : -1;
    if (when < 0 || when >= soonest || glm::dot(to, direction) <= 0) continue;
    const Vec2 miss = to - closing * when;
    const float lacking = radius + other->radius - glm::length(miss), side = glm::dot(miss, across);
    if (lacking <= 0) continue;
    soonest = when;
    const bool undecided = std::abs(side) < 0.3f * (radius + other->radius);
    const float turn = undecided ? (aside_ != 0 ? Sign(aside_) : -1.0f) : -Sign(side);
    wanted = turn * std::min(lacking / std::max(when, 0.1f), kAsideShare * pace_);
  }
  return wanted * Clamp01(remaining - stoppingDistance);
}

// The first step only takes note: many switch an agent on just to ask it something.
void WalkAgent::Settle(float seconds) {
  StandStill();
  const Vec3 from = object().Position();
  const WalkFloor& ground = WalkWorld::Get().FloorOf(agentType).ground;
  Vec2 free;
  if (!ground.Nearest(Flat(from), free)) return;
  const Vec3 rest(free.x, ground.HeightAt(free) + baseOffset, free.y);
  const float distance = glm::distance(from, rest), step = settleSpeed_ * seconds;
  if (distance < 1e-4f) {
    settleSpeed_ = 0;
  } else if (settleSpeed_ == 0) {
    settleSpeed_ = std::max(distance, 0.001f) / kSettleTime;
  } else {
    object().SetPosition(step >= distance ? rest : from + (rest - from) * (step / distance));
  }
}

}  // namespace engine
