/*
 * Keeps the agent types of the scene's walk surfaces, rebuilds those surfaces on request and looks
 * up places on them; NavMeshAutoRebake asks for a rebuild whenever it is enabled or disabled.
 */
#include "game/core/ground/nav_mesh_controller.h"

REGISTER_COMPONENT(NavMeshController).Operation("RebakeSurfaces", &NavMeshController::RebakeSurfaces);
REGISTER_COMPONENT(NavMeshAutoRebake);

void NavMeshController::OnCreated() {
  if (!Claim()) return;
  if (defaultSurface) defaultAgentID_ = defaultSurface->agentType;
  if (customSurface) customAgentID_ = customSurface->agentType;
}

void NavMeshController::RebakeSurfaces() {
  if (defaultSurface) defaultSurface->Rebuild();
  if (customSurface) customSurface->Rebuild();
}

std::pair<bool, Vec3> NavMeshController::FindPositionWithinNavmesh(Vec3 targetPos, float maxDistance) const {
  Vec3 found = targetPos;
  // Searches with the default agent type only, which stays 0 without a default surface.
  const bool any = engine::Walking::Nearest(targetPos, maxDistance, found, defaultAgentID_);
  return {any, found};
}

void NavMeshAutoRebake::Rebake() {
  if (NavMeshController::instance) NavMeshController::instance->RebakeSurfaces();
}
