/*
 * Moves the camera sideways and keeps it between two ends. Each frame OnFrame first works out
 * minX_ and maxX_ for the present view, then lets a dragging finger move the camera or turns a
 * lifted one into a glide, and clamps last. The bounds come first because the movers here clamp to
 * them. The static cameraListening is set by Follow and cleared by Release or a block, and taps on
 * the world read it. Apart from that, PerspectiveRaycaster intersects the ray through a screen
 * point with a plane of constant z.
 */
#include "game/core/view/camera_movement_controller.h"

#include "game/core/branches.h"
#include "game/core/fingers.h"
#include "game/core/panels/panels_controller.h"
#include "game/core/session/game_manager.h"
#include "game/core/view/glide.h"

REGISTER_COMPONENT(CameraMovementController);
REGISTER_COMPONENT(PerspectiveRaycaster);

namespace {

constexpr float kViewHeight = 1080;  // pixels count as those of a view of this height
constexpr float kTremble = 0.01f;    // of the view's height; who taps or rests on the glass trembles within

// A small window is as light to scroll as a large one.
float ViewPixels() { return kViewHeight / engine::Screen::Size().y; }

}  // namespace

void CameraMovementController::OnCreated() {
  if (!Claim()) return;
  cam_ = Get<Camera>();
  if (!cam_) return engine::Log::Error("the drag camera needs a camera beside it", Name());
  defaultRaycasterLayers_ = cam_->touchLayers;
  // Has to precede the clamp below: both bounds begin as 0, which would pull the camera to x = 0.
  UpdateBounds();
  UpdatePosition(object().Position());  // whatever the screen's shape, nothing beyond the ends shows behind the start screen
}

void CameraMovementController::OnFrame() {
  if (!cam_) return;
  UpdateBounds();
  // A block ends the drag without Release, so no new glide starts from it.
  if (IsBlocked()) {
    cameraListening = false;
    return;
  }
  timeSinceTouchDown_ = engine::Pointer::IsDown() ? timeSinceTouchDown_ + Time::Delta() : 0;  // short taps must not add up
  if (const engine::Touch* finger = FingerThatDrags()) Follow(*finger);
  else if (cameraListening && !Fingers::IsDown(finger_)) Release();
  // Clamps even when no finger moves, since the bounds shift with the window and with initMaxX.
  UpdatePosition(object().Position());
  if (usedInRoom && tutorialRuns()) initMaxX = tutorialMaxX;
}

bool CameraMovementController::IsBlocked() const {
  if (!canMove || (PanelsController::instance && PanelsController::instance->AnyPanelEnabled())) return true;
  return usedInRoom && GameManager::instance->IsGamePaused();
}

float CameraMovementController::HalfWidth() const {
  // World distance from the view's left edge to its middle at depth minZ. Without a camera it is
  // 0.
  return cam_ ? cam_->ViewportToWorld({0.5f, 0.5f}, minZ).x - cam_->ViewportToWorld({0, 0.5f}, minZ).x : 0;
}

void CameraMovementController::UpdateBounds() {
  // The ends limit what is seen, the bounds where the camera's centre may be. With ends -10 and 10
  // and a half width of 4 the camera stays within -6 and 6.
  const float half = HalfWidth();
  minX_ = initMinX + half;
  maxX_ = initMaxX - half;
}

// --- the finger ---------------------------------------------------------------------------------

// The one that moves, whoever rests on the glass beside it. One on a button or a list has that to do, and one that has just let go of a
// pet has done it. After a long touch a small movement is enough: a child that holds the view wants to move it, not to tap.
const engine::Touch* CameraMovementController::FingerThatDrags() const {
  // In real pixels: on a screen 540 high ViewPixels() is 2, so a threshold of 5 becomes 2.5, and
  // 0.5 after a long touch.
  const float threshold = movementBeginThreshold / (timeSinceTouchDown_ >= TIME_FOR_LONG_TOUCH ? 5 : 1) / ViewPixels();
  const engine::Touch* found = nullptr;
  for (const engine::Touch& touch : engine::Pointer::Touches()) {
    // A touch that has ended still counts if it was dragging, so that its last bit of movement
    // isn't lost.
    const bool isBusy = touch.ended && !(cameraListening && touch.id == finger_);
    if (isBusy || (usedInRoom && GameManager::instance->IsPointerOverUI(touch.id))) continue;
    const float moved = std::max(std::abs(touch.delta.x), std::abs(touch.delta.y));
    // The movement of this frame and the way of the whole touch must both be large enough. If
    // several fingers qualify, the last in the list wins.
    if (moved > threshold && engine::Pointer::Event(touch.id).way > kTremble) found = &touch;
  }
  return found;
}

void CameraMovementController::Follow(const engine::Touch& finger) {
  cameraListening = true;
  finger_ = finger.id;
  // A glide still running would push against the finger.
  StopRoutines();
  const Vec3 at = object().Position();
  // Minus, so that the world goes along with the finger: 10 pixels to the right on a screen 1080
  // high take the camera 0.1 to the left.
  object().SetPosition({Clamp(at.x - finger.delta.x * ViewPixels() * cameraSensitivityAndroid, minX_, maxX_), at.y, at.z});
}

void CameraMovementController::Release() {
  cameraListening = false;
  const engine::PointerEvent& finger = engine::Pointer::Event(finger_);
  // The speed becomes the way of one frame at sixty a second. On a screen 1080 high, -1200 gives
  // 0.2, and with an inertiaForce of 40 the glide starts at 8.
  const float latestDelta = -finger.speed.x / 60 * ViewPixels() * cameraSensitivityAndroid;
  if (finger.IsTap() || std::abs(latestDelta) <= INERTIA_BEGIN_THRESHOLD) return;
  StopRoutines();
  glide_ = StartRoutine(Glide(latestDelta * inertiaForce));
}

Routine CameraMovementController::Glide(float speed) {
  // Here inertiaBeginThresh is the speed at which the glide ends. GlideOn lowers `speed` by
  // reference and divides by the brake less 1, so speedDecreaseSpeed must be above 1.
  while (std::abs(speed) > inertiaBeginThresh) {
    const Vec3 at = object().Position();
    object().SetPosition({Clamp(at.x + GlideOn(speed, speedDecreaseSpeed, Time::Delta()), minX_, maxX_), at.y, at.z});
    co_await engine::EndOfFrame();
  }
}

// --- moved by others ----------------------------------------------------------------------------

void CameraMovementController::UpdatePosition(Vec3 newPos) {
  // OnFrame comes through here too, so its clamp also rests during both branches.
  // UpdateHorizontalPosition stops only for the wardrobe.
  if (ActiveBranch::IsDressupBranchActive() || ActiveBranch::IsBirthdaySequenceActive()) return;
  object().SetPosition({Clamp(newPos.x, minX_, maxX_), newPos.y, newPos.z});
}

void CameraMovementController::UpdateHorizontalPosition(float xPos) {
  if (ActiveBranch::IsDressupBranchActive()) return;
  const Vec3 at = object().Position();
  object().SetPosition({Clamp(xPos, minX_, maxX_), at.y, at.z});
}

void CameraMovementController::UpdateHorizontalPosition(float xPos, float duration, Ease ease, bool disableMovement) {
  if (disableMovement) ChangeCanMoveState(false);
  // Each step goes through the other overload and is clamped there: a target beyond the bounds
  // ends at the bound.
  Tweens::Value(object(), object().Position().x, xPos, duration, [this](float x) { UpdateHorizontalPosition(x); })
      .SetEase(ease)
      .OnComplete([disableMovement] {
        if (disableMovement) ChangeCanMoveState(true);
      });
}

void CameraMovementController::ScrollToTheRightSideIn(float duration, Ease ease) { UpdateHorizontalPosition(maxX_, duration, ease); }
void CameraMovementController::ScrollToTheLeftSideIn(float duration, Ease) { UpdateHorizontalPosition(minX_, duration); }

void CameraMovementController::StopCameraScroll() {
  Tweens::Cancel(object());
  StopRoutines();
}
void CameraMovementController::StopInertiaCoroutine() { glide_.Stop(); }

// Taken from initMaxX and not from maxX_, so that a change since the last UpdateBounds counts at
// once.
float CameraMovementController::GetMaxMovementSize() const { return initMaxX - HalfWidth(); }
std::pair<float, float> CameraMovementController::GetCameraXOutsideBounds() const {
  if (!cam_) return {0, 0};
  return {cam_->ViewportToWorld({-0.2f, 0.5f}, minZ).x, cam_->ViewportToWorld({1.2f, 0.5f}, minZ).x};
}
// Scales both ends about x = 0: -10 and 10 become -13 and 13. DecreaseXClamps undoes one such
// call.
void CameraMovementController::IncreaseXClamps() { initMinX *= 1.3f, initMaxX *= 1.3f; }
void CameraMovementController::DecreaseXClamps() { initMinX /= 1.3f, initMaxX /= 1.3f; }

void CameraMovementController::ChangeRaycasterLayers(engine::LayerMask layers) {
  if (cam_) cam_->touchLayers = layers;
}
void CameraMovementController::ChangeRaycasterLayersToDefault() { ChangeRaycasterLayers(defaultRaycasterLayers_); }

// --- screen to world ----------------------------------------------------------------------------

void PerspectiveRaycaster::OnCreated() {
  if (Claim()) cam_ = Get<Camera>();
}

Vec3 PerspectiveRaycaster::ScreenToWorldPosition(Vec2 screenPos, float distanceFromCamera) {
  if (!cam_) return {0, 0, 0};
  const engine::Ray ray = cam_->ScreenRay(screenPos);
  // How far along the ray the plane lies. With the camera at z = -10 and a distance of 10 the
  // plane is z = 0, and a ray from z = -10 with direction.z 0.5 needs 20.
  const float way = (object().Position().z + distanceFromCamera - ray.from.z) / ray.direction.z;
  // A ray parallel to the plane gives no finite way, a plane behind it a negative one.
  return std::isfinite(way) && way >= 0 ? ray.from + ray.direction * way : Vec3(0, 0, 0);
}
