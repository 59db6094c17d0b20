#include "game/core/ground/walk_bounds_manager.h"

REGISTER_COMPONENT(WalkBoundsManager);

void WalkBoundsManager::SetToTutorialWalkingClampX() {
  const Vec3 corner(tutorialMaxX, 0, to->Position().z);
  to->SetPosition(corner);
  spawnTo->SetPosition(corner);
}

Vec3 WalkBoundsManager::RandomBetween(const Ref<Object>& a, const Ref<Object>& b, const Object& walker) {
  const Vec3 one = a->Position(), other = b->Position();
  const float x = Random::Range(one.x, other.x);
  return {x, walker.Position().y, Random::Range(one.z, other.z)};
}
