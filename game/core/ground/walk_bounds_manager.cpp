/*
 * Picks random places inside rectangles given by two corners, narrowed along x to what the camera
 * is near, and pulls in the right edge during the tutorial.
 */
#include "game/core/ground/walk_bounds_manager.h"

REGISTER_COMPONENT(WalkBoundsManager);

void WalkBoundsManager::SetToTutorialWalkingClampX() {
  // Only the first call saves the corners; a second one would save the tutorial's edge as the
  // original.
  if (!endsAfterTutorial_) endsAfterTutorial_ = {to->Position(), spawnTo->Position()};
  const Vec3 corner(tutorialMaxX, 0, to->Position().z);
  to->SetPosition(corner);
  spawnTo->SetPosition(corner);
}
void WalkBoundsManager::EndTutorialWalkingClampX() {
  if (!endsAfterTutorial_) return;
  to->SetPosition(endsAfterTutorial_->first);
  spawnTo->SetPosition(endsAfterTutorial_->second);
  endsAfterTutorial_.reset();
}

// A view beyond the rectangle means the end of it that is nearest.
std::pair<float, float> WalkBoundsManager::NearPlayer(float oneX, float otherX) const {
  const float least = std::min(oneX, otherX), most = std::max(oneX, otherX);
  const Camera* camera = Camera::Main();
  if (viewReach <= 0 || !camera || most - least <= 2 * viewReach) return {least, most};
  // From 0 to 40 with a reach of 5 and the camera at 38, the middle becomes 35 and the part 30 to
  // 40. The width check above keeps the clamp's limits in order.
  const float middle = Clamp(camera->object().Position().x, least + viewReach, most - viewReach);
  return {middle - viewReach, middle + viewReach};
}

Vec3 WalkBoundsManager::RandomBetween(const Ref<Object>& a, const Ref<Object>& b, const Object& walker) const {
  const Vec3 one = a->Position(), other = b->Position();
  const auto [left, right] = NearPlayer(one.x, other.x);
  const float x = Random::Range(left, right);
  return {x, walker.Position().y, Random::Range(one.z, other.z)};
}
