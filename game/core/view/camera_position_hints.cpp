/*
 * Compares the target's x with the camera's each frame and shows the arrow for that side, or none
 * when the target is near. hintEnabled_ switches this on and off. A move to the target switches it
 * off and leaves a delayed call to switch it on again, which DisableHints has to cancel.
 */
#include "game/core/view/camera_position_hints.h"

#include "game/core/branches.h"
#include "game/core/view/camera_movement_controller.h"

REGISTER_COMPONENT(CameraPositionHints)
    .Operation("DisableHints", &CameraPositionHints::DisableHints)
    .Operation("MoveCameraToTarget", [](CameraPositionHints& hints, const engine::Argument&) { hints.MoveCameraToTarget(); });

namespace {

float CameraX() {
  const auto& camera = CameraMovementController::instance;
  return camera ? camera->GetCurrentPosition().x : 0;
}

}  // namespace

void CameraPositionHints::OnFirstRun() {
  if (hintEnabled_) return;  // somebody was quicker and has something to show
  HideArrows();
  HideGiftIcons();
}

void CameraPositionHints::OnFrame() {
  if (!hintEnabled_) return;
  // Only hides them: hintEnabled_ stays, so the arrows return with the room.
  if (ActiveBranch::IsDressupBranchActive()) return HideArrows();  // the camera is not in the room
  // With the target at 8 and the camera at 2 the distance is 6, beyond a proximityArea of 3, so
  // the right arrow shows.
  const float distance = targetPos_.x - CameraX();
  if (std::abs(distance) <= proximityArea) HideArrows();
  else Show(distance > 0);
}

void CameraPositionHints::Show(bool right) {
  SetActive(right ? leftArrow : rightArrow, false);
  SetActive(right ? rightArrow : leftArrow, true);
}

void CameraPositionHints::ShowArrowHint(Vec3 target, bool showGiftIcon) {
  if (showGiftIcon) ShowGiftIcons();
  targetPos_ = target;
  Show(target.x > CameraX());
  hintEnabled_ = true;
}

void CameraPositionHints::DisableHints() {
  Tweens::Cancel(enableHintsTweenId_);
  HideArrows();
  hintEnabled_ = false;
}

void CameraPositionHints::HideArrows() {
  SetActive(leftArrow, false);
  SetActive(rightArrow, false);
}
void CameraPositionHints::ShowGiftIcons() {
  for (auto& icon : giftIcons) SetActive(icon, true);
}
void CameraPositionHints::HideGiftIcons() {
  for (auto& icon : giftIcons) SetActive(icon, false);
}

void CameraPositionHints::MoveCameraToTarget() {
  if (CameraMovementController::instance) CameraMovementController::instance->UpdateHorizontalPosition(targetPos_.x, cameraMoveDuration);
  // Without a hint there is none to bring back. A second call during the move also ends here, and
  // the first one's delayed call stays the only one.
  if (!hintEnabled_) return;
  HideArrows();
  hintEnabled_ = false;
  enableHintsTweenId_ = Tweens::Call(*this, cameraMoveDuration, [this] { EnableHints(); }).Id();
}

void CameraPositionHints::MoveCameraToTarget(Vec3 target) {
  targetPos_ = target;
  MoveCameraToTarget();
}
