#pragma once
// NavMeshController: the scene's walkable floors for the rest of the game: the nearest place to stand on, and
// a new look at the floors after pieces of them have moved.

#include "game/core/mono_singleton.h"

class NavMeshController : public MonoSingleton<NavMeshController> {
 public:
  Ref<engine::WalkSurface> defaultSurface, customSurface;  // one for each kind of walker; custom is optional
  FIELDS(defaultSurface, customSurface)

  void OnCreated() override;
  void RebakeSurfaces();
  int GetDefaultAgentID() const { return defaultAgentID_; }
  int GetCustomAgentID() const { return customAgentID_; }
  // The nearest place to stand on, or (false, targetPos) when there is none within the distance.
  std::pair<bool, Vec3> FindPositionWithinNavmesh(Vec3 targetPos, float maxDistance) const;

 private:
  int defaultAgentID_ = 0, customAgentID_ = 0;
};

// On something whose coming and going changes where one can walk.
// Only for pieces of floor: a WalkObstacle frees its ground by itself, and this looks at all floors anew.
class NavMeshAutoRebake : public Component {
 public:
  FIELDS()
  void OnEnabled() override { Rebake(); }
  void OnDisabled() override { Rebake(); }

 private:
  static void Rebake();
};
