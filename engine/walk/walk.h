#pragma once
// Walking: a floor surface per kind of walker, obstacles that are cut out at run time, and agents that walk.

#include <string>
#include <vector>

#include "engine/base/math.h"
#include "engine/scene/component.h"

namespace engine {

// One walkable floor: a flat rectangle (x, z) with other floors' pieces joined by Rebuild.
class WalkSurface : public Component {
 public:
  int agentType = 0;             // which agents walk here
  float agentRadius = 0.3f;      // kept from the edges and obstacles
  Vec3 center{0, 0, 0};
  Vec2 size{10, 4};
  FIELDS(agentType, agentRadius, center, size)
  void Rebuild();
  void OnEnabled() override;
  void OnDisabled() override;
};

// Cut out of every surface while enabled; switched off, the ground is free again within the same frame.
class WalkObstacle : public Component {
 public:
  Vec3 center{0, 0, 0};
  Vec2 size{1, 1};               // x, z
  float radius = 0;              // above 0: round
  FIELDS(center, size, radius)
  void OnEnabled() override;
  void OnDisabled() override;
};

// Enabling, disabling and testing an agent every frame is cheap and moves nobody.
class WalkAgent : public Component {
 public:
  int agentType = 0;
  float speed = 3.5f, acceleration = 8, stoppingDistance = 0, radius = 0.5f, baseOffset = 0;
  bool avoidance = true;
  FIELDS(agentType, speed, acceleration, stoppingDistance, radius, baseOffset, avoidance)

  bool SetDestination(Vec3 target);  // the path is there at once; false when there is none
  Vec3 Destination() const;
  void Stop();                   // stands still, keeps its path
  void Resume();
  bool IsStopped() const;
  void ClearPath();
  bool HasPath() const;
  bool IsPathPending() const { return false; }
  float RemainingDistance() const;   // along the path; infinite without one
  Vec3 Velocity() const;
  bool Warp(Vec3 target);
  bool CanReach(Vec3 target) const;  // a complete path exists; a partial one ends at its reachable end
  bool IsOnFloor() const;
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  friend struct WalkWorld;
  struct State;
  std::shared_ptr<State> state_;
};

struct Walking {
  // The nearest walkable point within a distance; for a point on the floor exactly its own x and z.
  static bool Nearest(Vec3 target, float maxDistance, Vec3& found, int agentType = 0);
  static void RebuildAll();
};

}  // namespace engine
