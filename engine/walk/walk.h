#pragma once
// Walking: a floor surface per kind of walker, obstacles that are cut out at run time, and agents that walk.

#include <string>
#include <vector>

#include "engine/base/math.h"
#include "engine/scene/component.h"

namespace engine {

// A flat rectangle (x, z) of ground. All of one agent type are one floor: where their edges meet, one walks
// across. A piece that was moved counts at its new place after Rebuild.
class WalkSurface : public Component {
 public:
  int agentType = 0;         // which agents walk here
  float agentRadius = 0.3f;  // kept from the edges and obstacles; the largest of a type counts
  Vec3 center{0, 0, 0};
  Vec2 size{10, 4};
  FIELDS(agentType, agentRadius, center, size)
  void Rebuild();  // this and all other surfaces
  void OnEnabled() override;
  void OnDisabled() override;
};

// Cut out of every surface while enabled; switched off, the ground is free again within the same frame.
class WalkObstacle : public Component {
 public:
  Vec3 center{0, 0, 0};
  Vec2 size{1, 1};   // x, z
  float radius = 0;  // above 0: round
  FIELDS(center, size, radius)
  void OnEnabled() override;
  void OnDisabled() override;
};

// Walks its object along the shortest way, exactly to the target; only its speed takes time to change.
// Enabling, disabling and testing an agent every frame is cheap and moves nobody. One that stays enabled
// without a way to go, but stands where nobody can stand, slides to the nearest free place within a few
// frames.
class WalkAgent : public Component {
 public:
  int agentType = 0;
  float speed = 3.5f, acceleration = 8, stoppingDistance = 0, radius = 0.5f, baseOffset = 0;
  bool avoidance = true;
  FIELDS(agentType, speed, acceleration, stoppingDistance, radius, baseOffset, avoidance)

  // The path is there at once, and ends as near to the target as one can get; false without any floor.
  bool SetDestination(Vec3 target);
  Vec3 Destination() const;
  void Stop();  // stands still until Resume, keeps its path
  void Resume();
  bool IsStopped() const;
  void ClearPath();
  bool IsPathPending() const { return false; }
  float RemainingDistance() const;  // along the path; infinite without one
  Vec3 Velocity() const;
  bool Warp(Vec3 target);            // to the nearest place on the floor; ends its path
  bool CanReach(Vec3 target) const;  // a way leads there, or so near that the agent touches it
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  friend class WalkWorld;
  bool Plan();
  void Follow(float seconds);
  float Sidestep(Vec2 at, Vec2 direction, float remaining) const;
  void Settle(float seconds);
  void StandStill();

  std::vector<Vec2> path_;  // (x, z)
  std::size_t next_ = 0;    // the point it walks to now; past the last one: arrived
  Vec3 destination_{0, 0, 0}, velocity_{0, 0, 0};
  Vec3 place_{0, 0, 0};  // where the last step left it: whoever moves it otherwise makes the path void
  bool hasPath_ = false, complete_ = false, stopped_ = false;
  unsigned floorVersion_ = 0;   // of the floor on which the path was found
  float pace_ = 0, aside_ = 0;  // speed along the path and across it
  float settleSpeed_ = 0;       // 0 = it stands well, or was not yet seen standing in a wrong place
};

struct Walking {
  // The nearest walkable point within a distance; for a point on the floor exactly its own x and z.
  static bool Nearest(Vec3 target, float maxDistance, Vec3& found, int agentType = 0);
  static void RebuildAll();
};

}  // namespace engine
