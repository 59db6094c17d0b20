/*
 * Keeps the list of what is enabled, makes floors from it on demand and moves the agents once per
 * step. Changes to surfaces are read at once into pieces, while obstacles are compared with their
 * last known state whenever a floor is asked for. Either way a floor is only marked as outdated,
 * by madeFor differing from obstaclesState_, and built anew at the next FloorOf for its type.
 * Agents notice through the version.
 */
#include "engine/walk/world.h"

#include "engine/base/stages.h"
#include "engine/base/time.h"
#include "engine/scene/object.h"
#include "engine/scene/registry.h"

namespace engine {

REGISTER_COMPONENT(WalkSurface).Operation("Rebuild", &WalkSurface::Rebuild);
REGISTER_COMPONENT(WalkObstacle);
AT_STAGE(Walking, 0, [] { WalkWorld::Get().Step(Time::Delta()); });

namespace {

// What a flat rectangle or circle of an object covers of the ground. Only turns about the upright axis count:
// things lean towards the camera without covering less.
WalkFloor::Obstacle Outline(const Object& object, Vec3 center, Vec2 size, float radius) {
  const Mat4& world = object.WorldMatrix();
  // Lengths are taken in all three dimensions, so leaning doesn't shorten them. Size (2, 1) scaled
  // by 1.5 along x gives half sides of 1.5 and 0.5.
  const float x = glm::length(Vec3(world[0])), z = glm::length(Vec3(world[2]));
  const Vec3 at = object.ToWorld(center);
  WalkFloor::Obstacle outline;
  outline.center = {at.x, at.z};
  const Vec2 axis(world[0].x, world[0].z);
  if (glm::length(axis) > 1e-6f) outline.axis = glm::normalize(axis);
  outline.half = glm::abs(size) * Vec2(x, z) * 0.5f;
  outline.radius = radius * std::max(x, z);
  return outline;
}

}  // namespace

WalkWorld& WalkWorld::Get() {
  static auto* world = new WalkWorld;  // never ended: components may outlive everything that is
  return *world;
}

void WalkWorld::Add(WalkSurface& surface) {
  surfaces_.push_back(&surface);
  ReadSurfaces();
}

void WalkWorld::Remove(WalkSurface& surface) {
  std::erase(surfaces_, &surface);
  ReadSurfaces();
}

void WalkWorld::Add(WalkObstacle& obstacle) {
  obstacles_.push_back({&obstacle});
  // Counted here because LookAtObstacles stays silent about an outline that equals the record's
  // initial one.
  ++obstaclesState_;
}

void WalkWorld::Remove(WalkObstacle& obstacle) {
  if (std::erase_if(obstacles_, [&](auto& one) { return one.obstacle == &obstacle; })) ++obstaclesState_;
}

void WalkWorld::ReadSurfaces() {
  // obstaclesState_ starts at 1, so 0 marks a floor as outdated. Floors without surfaces stay in
  // the list, with no pieces.
  for (auto& floor : floors_) floor->pieces.clear(), floor->radius = 0, floor->madeFor = 0;
  for (const WalkSurface* surface : surfaces_) {
    auto found = std::find_if(floors_.begin(), floors_.end(), [&](auto& one) { return one->agentType == surface->agentType; });
    if (found == floors_.end()) {
      found = floors_.insert(found, std::make_unique<Floor>());
      (*found)->agentType = surface->agentType;
    }
    const auto covers = Outline(surface->object(), surface->center, surface->size, 0);
    // Pieces can't be turned, so this is the box around the turned rectangle: half sides 5 and 2
    // become 2 and 5 after a quarter turn.
    const Vec2 reach = glm::abs(covers.axis) * covers.half.x + glm::abs(Vec2(-covers.axis.y, covers.axis.x)) * covers.half.y;
    Floor& floor = **found;
    floor.pieces.push_back({{covers.center - reach, covers.center + reach}, surface->object().ToWorld(surface->center).y});
    floor.radius = std::max(floor.radius, surface->agentRadius);
  }
}

void WalkWorld::LookAtObstacles() {
  for (ObstacleRecord& one : obstacles_) {
    const WalkObstacle& from = *one.obstacle;
    const unsigned version = from.object().PlaceVersion();
    if (version == one.placeVersion && from.center == one.center && from.size == one.size && from.radius == one.radius) continue;
    one.placeVersion = version, one.center = from.center, one.size = from.size, one.radius = from.radius;
    const auto outline = Outline(from.object(), from.center, from.size, from.radius);
    // Something that only rises has moved but covers the same ground, and causes no new floor.
    if (outline == one.outline) continue;
    one.outline = outline;
    ++obstaclesState_;
  }
}

const WalkWorld::Floor& WalkWorld::FloorOf(int agentType) {
  static const Floor none;
  LookAtObstacles();
  for (auto& floor : floors_) {
    if (floor->agentType != agentType) continue;
    if (floor->madeFor != obstaclesState_) {
      outlines_.clear();
      for (const ObstacleRecord& one : obstacles_) outlines_.push_back(one.outline);
      floor->ground.Build(floor->pieces, outlines_, floor->radius);
      // One counter serves all floors, so two of them don't share a number and an agent that
      // changes its type sees a new version too.
      floor->version = ++lastVersion_;
      floor->madeFor = obstaclesState_;
    }
    return *floor;
  }
  return none;
}

void WalkWorld::Step(float seconds) {
  // Follow divides by the seconds to get the velocity.
  if (seconds <= 0) return;
  // Agents move one after the other, so later ones see where earlier ones have just gone. The list
  // must not change during the loop.
  for (WalkAgent* agent : agents_) {
    if (agent->hasPath_ && !agent->stopped_) agent->Follow(seconds);
    else agent->Settle(seconds);
  }
}

void WalkSurface::Rebuild() { WalkWorld::Get().ReadSurfaces(); }
void WalkSurface::OnEnabled() { WalkWorld::Get().Add(*this); }
void WalkSurface::OnDisabled() { WalkWorld::Get().Remove(*this); }
void WalkObstacle::OnEnabled() { WalkWorld::Get().Add(*this); }
void WalkObstacle::OnDisabled() { WalkWorld::Get().Remove(*this); }

bool Walking::Nearest(Vec3 target, float maxDistance, Vec3& found, int agentType) {
  const WalkFloor& ground = WalkWorld::Get().FloorOf(agentType).ground;
  Vec2 at;
  if (!ground.Nearest({target.x, target.z}, at)) return false;
  const Vec3 place(at.x, ground.HeightAt(at), at.y);
  // The place is chosen by x and z alone, but the limit includes height: a target 2 above free
  // ground fails with a limit of 1.
  if (glm::distance(place, target) > maxDistance) return false;
  found = place;
  return true;
}

void Walking::RebuildAll() { WalkWorld::Get().ReadSurfaces(); }

}  // namespace engine
