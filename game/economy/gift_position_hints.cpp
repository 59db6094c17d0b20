/*
 * Keeps the places of the wrapped boxes and shows an arrow towards the nearest while none is in
 * view. Boxes add and remove their places, and the last removal switches the hints off. A tap
 * moves the camera and rests the arrows until it arrives.
 */
#include "game/economy/gift_position_hints.h"

#include "game/core/branches.h"
#include "game/core/panels/buttons_controller.h"
#include "game/core/save/saved_stats.h"
#include "game/core/session/scenes_management.h"
#include "game/core/stats.h"
#include "game/core/view/camera_movement_controller.h"

REGISTER_COMPONENT(GiftPositionHints).Operation("MoveCameraToTarget", &GiftPositionHints::MoveCameraToTarget);

namespace {

constexpr int kLessonEnds = 5;  // until then the lesson's own arrows lead through the dogs' room

bool LessonRuns() {
  return ScenesManagement::IsActiveScene(Scenes::DogRoom) && SavedStats::GetStat(Stats::TUTORIAL_PROGRESS) < kLessonEnds;
}

}  // namespace

void GiftPositionHints::OnFirstRun() {
  HideArrows();
  ButtonsController::countWrappedGifts.Answer(*this, [this] { return static_cast<int>(targetPositions_.size()); });
  // Scaled in place, so this may run only once. A 4:3 screen turns 6 into 4.5.
  if (const Camera* camera = Camera::Main()) proximityArea *= camera->Aspect() / 1.7777778f;
}

void GiftPositionHints::OnFrame() {
  if (!hintEnabled_ || !CameraMovementController::instance) return;
  if (ActiveBranch::IsAnyBranchActive() || LessonRuns()) return HideArrows();
  const Vec3 camera = CameraMovementController::instance->GetCurrentPosition();
  const Vec3* target = FindNearestTarget(camera);
  // At most one arrow shows; without a target both are hidden.
  SetActive(leftArrow, target && target->x <= camera.x);
  SetActive(rightArrow, target && target->x > camera.x);
}

bool GiftPositionHints::IsTargetNotWithinProximity(Vec3 camera, Vec3 target) const {
  // A box at height 2 and depth 5 counts as seen up to 6 + 1 + 2 = 9 away.
  return std::abs(target.x - camera.x) > proximityArea + 0.5f * target.y + 0.4f * target.z;
}

const Vec3* GiftPositionHints::FindNearestTarget(Vec3 camera) const {
  const Vec3* nearest = nullptr;
  for (const Vec3& target : targetPositions_) {
    // A single box in view ends the search, even if others are far off.
    if (!IsTargetNotWithinProximity(camera, target)) return nullptr;
    if (!nearest || std::abs(target.x - camera.x) < std::abs(nearest->x - camera.x)) nearest = &target;
  }
  // Points into targetPositions_, so it holds only until that list changes.
  return nearest;
}

void GiftPositionHints::AssignToArrowHint(Vec3 place) {
  targetPositions_.push_back(place);
  EnableHints();
}

void GiftPositionHints::RemoveFromArrowHint(Vec3 place) {
  const auto at = std::find(targetPositions_.begin(), targetPositions_.end(), place);
  if (at != targetPositions_.end()) targetPositions_.erase(at);
  if (!targetPositions_.empty()) return;
  // A delayed EnableHints would otherwise switch the hints on again with no places left.
  Tweens::Cancel(enableHintsTweenId_);
  HideArrows();
  hintEnabled_ = false;
}

void GiftPositionHints::HideArrows() {
  SetActive(leftArrow, false);
  SetActive(rightArrow, false);
}

void GiftPositionHints::MoveCameraToTarget() {
  CameraMovementController* camera = CameraMovementController::instance.get();
  const Vec3* target = camera ? FindNearestTarget(camera->GetCurrentPosition()) : nullptr;
  if (!target) return;
  camera->UpdateHorizontalPosition(target->x, cameraMoveDuration);
  // A second tap during the move still steers the camera but starts no second timer.
  if (!std::exchange(hintEnabled_, false)) return;
  HideArrows();
  enableHintsTweenId_ = Tweens::Call(*this, cameraMoveDuration, [this] { EnableHints(); }).Id();
}
