/*
 * Turns a press into a drag, and the drag into positions in the room. Press schedules the start of
 * the drag for when the press outlasts a tap; StartAtOnce and EndPress can bring it forward, and
 * FreeHand ends both states. During a drag FollowsFinger tells whether to move yet, Grip or HoldAt
 * sets the offsets, and FollowFinger works out the next position from them. The flag for a press
 * in progress is static, so one held thing speaks for all.
 */
#include "game/things/pickup_object.h"

#include "game/core/ground/z_depth_limit.h"
#include "game/core/utilities.h"
#include "game/core/view/camera_movement_controller.h"

void PickupObject::OnEnded() {
  // Only the thing that is held may do this: FreeHand clears the static flag and unlocks the
  // camera, which would undo a press on another thing.
  if (clicked_ || isDragging_) FreeHand();
}

// --- the press ----------------------------------------------------------------------------------

void PickupObject::Press(const PointerEvent& event, float longestTap) {
  finger_ = event.id;
  pressedAt_ = event.position;
  longestTap_ = longestTap;
  dragTweenId_ = Tweens::Call(*this, longestTap, [this] { ExecuteOnPointerDownActions(); }).Id();
  CameraMovementController::ChangeCanMoveState(false);
  if (CameraMovementController::instance) CameraMovementController::instance->StopInertiaCoroutine();
  anyObjectIsClicked = clicked_ = true;
}

void PickupObject::StartAtOnce() {
  if (!clicked_ || isDragging_) return;
  Tweens::Cancel(dragTweenId_);
  ExecuteOnPointerDownActions();
}

void PickupObject::ExecuteOnPointerDownActions() {
  lastPickedObject = this;
  isDragging_ = true;
  timeSinceHold_ = 0;
}

bool PickupObject::EndPress(const PointerEvent& event) {
  clicked_ = false;
  Tweens::Cancel(dragTweenId_);
  // On false only clicked_ has been reset here: the static flag and the camera lock stay until
  // somebody calls FreeHand.
  if (isDragging_) return false;
  if (event.IsTap(longestTap_)) {
    FreeHand();
    return true;
  }
  ExecuteOnPointerDownActions();  // a slow frame swallowed the drag: it still ends what was going on
  return false;
}

void PickupObject::FreeHand() {
  Tweens::Cancel(dragTweenId_);
  anyObjectIsClicked = clicked_ = isDragging_ = lifted_ = false;
  CameraMovementController::ChangeCanMoveState(true);
}

// --- carrying -----------------------------------------------------------------------------------

bool PickupObject::FollowsFinger() {
  timeSinceHold_ += Time::Delta();
  if (!dragInfoSO || (hasPickupThreshold && timeSinceHold_ <= holdThreshold)) return false;
  CameraMovementController::ChangeCanMoveState(false);
  return true;
}

float PickupObject::DepthOf(Vec2 finger) const {
  const SceneDragInfoSO& info = *dragInfoSO;
  const float width = engine::Screen::Size().x;
  return ExtensionMethods::Remap(finger.y, info.yRemap.x * width, info.yRemap.y * width, info.minZ, info.maxZ);
}
Vec3 PickupObject::PointBehind(Vec2 finger, Vec3 atDepthOf) {
  PerspectiveRaycaster* raycaster = PerspectiveRaycaster::instance.get();
  if (!raycaster) return atDepthOf;
  // The distance is measured along z from the raycaster to the given point, so the result lies at
  // that point's depth.
  return raycaster->ScreenToWorldPosition(finger, std::abs(atDepthOf.z - raycaster->object().Position().z));
}

void PickupObject::Grip(Vec3 at) {
  const auto* limits = ZDepthLimitController::instance.get();
  const float depth = DepthOf(pressedAt_);
  // With the finger at depth 6 and the thing at 8 this is 2, which FollowFinger adds again, so a
  // finger at rest doesn't shift it.
  zOffset_ = at.z - (limits ? Clamp(depth, limits->GetMinDepthAt(at), limits->GetMaxDepthAt(at)) : depth);
  clickOffset_ = at - PointBehind(pressedAt_, at);
  gripTime_ = Time::Now();
}

// The view looks down on the room: what is up there is seen where the floor is farther back.
void PickupObject::HoldAt(float height) {
  static const float kLean = std::tan(25 * engine::kDegrees);
  zOffset_ = -height / kLean;
  clickOffset_ = {0, 0, 0};
  // Counted from 0 the catch-up time is long over, so FollowFinger goes to the finger without
  // gliding.
  gripTime_ = 0;
}

Vec3 PickupObject::FollowFinger(Vec3 at) const {
  const SceneDragInfoSO& info = *dragInfoSO;
  const auto* limits = ZDepthLimitController::instance.get();
  const float nearest = limits ? std::max(limits->GetMinDepthAt(at), info.minZ) : info.minZ;
  const float farthest = limits ? std::min(limits->GetMaxDepthAt(at), info.maxZ) : info.maxZ;
  // The limits are shifted by zOffset_ so that the sum stays within them: for 2 to 10 and an
  // offset of -3 the depth is clamped to 5 to 13, which ends at 2 to 10.
  const Vec3 there(Clamp(FingerPoint(at).x + clickOffset_.x, MinX(at.z), MaxX(at.z)), at.y,
                   Clamp(DepthOf(Finger()), nearest - zOffset_, farthest - zOffset_) + zOffset_);
  return Lerp(at, there, Clamp01(static_cast<float>(Time::Now() - gripTime_) / CATCH_UP));
}

void PickupObject::ScrollAtEdge(Vec3 at, float margin, float fastest, float speed) const {
  CameraMovementController* scroll = CameraMovementController::instance.get();
  const Camera* camera = Camera::Main();
  if (!scroll || !camera) return;
  const Vec3 eye = scroll->GetCurrentPosition();
  const float left = camera->ViewportToWorld({margin, 0.5f}, at.z - eye.z).x;
  const float right = camera->ViewportToWorld({1 - margin, 0.5f}, at.z - eye.z).x;
  float way = 0;
  // The room's side can stop the thing before it reaches the margin, hence the second test. The
  // speed is at least 1: 0.4 past the margin gives 1, and 3 past it with fastest at 2 gives 2.
  if (at.x > right || at.x == MaxX(at.z)) way = Clamp(std::abs(right - at.x), 1.0f, fastest);
  else if (at.x < left || at.x == MinX(at.z)) way = -Clamp(std::abs(left - at.x), 1.0f, fastest);
  if (way != 0) scroll->UpdatePosition(eye + Vec3(way * speed * Time::Delta() * dragInfoSO->camAdjustmentSpeed, 0, 0));
}
