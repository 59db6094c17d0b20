#include "game/core/view/camera_movement_controller.h"

#include "game/core/branches.h"
#include "game/core/panels/panels_controller.h"
#include "game/core/session/game_manager.h"

REGISTER_COMPONENT(CameraMovementController);
REGISTER_COMPONENT(PerspectiveRaycaster);

namespace {

constexpr float kViewHeight = 1080;  // pixels count as those of a view of this height
constexpr float kTapCircle = 0.01f;  // of the view's height; the finger of a tap trembles within

struct Scrolling {
  const engine::Touch *first = nullptr, *last = nullptr;
} fingers;
unsigned strayed = 0;  // a bit for each finger that has left its circle

// A finger that taps or rests on the glass trembles, and one on a button or a list has that to do.
Scrolling FingersThatScroll(bool inRoom) {
  Scrolling found;
  for (const engine::Touch& touch : engine::Pointer::Touches()) {
    const engine::PointerEvent& event = engine::Pointer::Event(touch.id);
    const unsigned bit = 1u << (touch.id & 31);
    if (touch.began || touch.ended) strayed &= ~bit;
    else if (glm::distance(touch.position, event.pressPosition) > kTapCircle * engine::Screen::Size().y) strayed |= bit;
    if (!(strayed & bit) || (inRoom && event.target && !event.camera)) continue;
    if (!found.first) found.first = &touch;
    found.last = &touch;
  }
  return found;
}

}  // namespace

void CameraMovementController::OnCreated() {
  if (!Claim()) return;
  cam_ = Get<Camera>();
  if (!cam_) return engine::Log::Error("the drag camera needs a camera beside it", Name());
  defaultRaycasterLayers_ = cam_->touchLayers;
  UpdateBounds();
}

void CameraMovementController::OnFrame() {
  if (!cam_) return;
  UpdateBounds();
  if (IsBlocked()) {
    cameraListening = false;
    strayed = 0;
    return;
  }
  timeSinceTouchDown_ = engine::Pointer::IsDown() ? timeSinceTouchDown_ + Time::Delta() : 0;  // short taps must not add up
  fingers = FingersThatScroll(usedInRoom);
  if (fingers.first) Drag();
  else if (cameraListening) Release();
  UpdatePosition(object().Position());
  if (usedInRoom && tutorialRuns()) initMaxX = tutorialMaxX;
}

bool CameraMovementController::IsBlocked() const {
  if (!canMove || (PanelsController::instance && PanelsController::instance->AnyPanelEnabled())) return true;
  return usedInRoom && GameManager::instance->IsGamePaused();
}

float CameraMovementController::HalfWidth() const {
  return cam_ ? cam_->ViewportToWorld({0.5f, 0.5f}, minZ).x - cam_->ViewportToWorld({0, 0.5f}, minZ).x : 0;
}

void CameraMovementController::UpdateBounds() {
  const float half = HalfWidth();
  minX_ = initMinX + half;
  maxX_ = initMaxX - half;
}

// --- the finger ---------------------------------------------------------------------------------

// After a long touch a small movement is enough: a child that holds the view wants to move it, not to tap.
void CameraMovementController::Drag() {
  const float threshold = movementBeginThreshold / (timeSinceTouchDown_ >= TIME_FOR_LONG_TOUCH ? 5 : 1);
  const float scale = kViewHeight / engine::Screen::Size().y;  // a small window is as light to scroll as a large one
  const Vec2 moved = glm::abs(fingers.first->delta) * scale;
  if (moved.x <= threshold && moved.y <= threshold) return;
  cameraListening = true;
  StopRoutines();
  latestDelta_ = -fingers.last->delta * scale * cameraSensitivityAndroid;
  const Vec3 at = object().Position();
  object().SetPosition({Clamp(at.x + latestDelta_.x, minX_, maxX_), at.y, at.z});
}

void CameraMovementController::Release() {
  cameraListening = false;
  if (std::max(std::abs(latestDelta_.x), std::abs(latestDelta_.y)) > INERTIA_BEGIN_THRESHOLD) {
    StopRoutines();
    glide_ = StartRoutine(Glide(latestDelta_ * inertiaForce));
  }
  latestDelta_ = {0, 0};
}

// Slows down by the frame, not by the second: the frame rate is capped, and so the glide feels the same
// everywhere.
Routine CameraMovementController::Glide(Vec2 step) {
  while (std::abs(step.x) > inertiaBeginThresh) {
    step /= speedDecreaseSpeed;
    const Vec3 at = object().Position();
    object().SetPosition({Clamp(at.x + step.x * Time::Delta(), minX_, maxX_), at.y, at.z});
    co_await engine::EndOfFrame();
  }
}

// --- moved by others ----------------------------------------------------------------------------

void CameraMovementController::UpdatePosition(Vec3 newPos) {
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

float CameraMovementController::GetMaxMovementSize() const { return initMaxX - HalfWidth(); }
std::pair<float, float> CameraMovementController::GetCameraXOutsideBounds() const {
  if (!cam_) return {0, 0};
  return {cam_->ViewportToWorld({-0.2f, 0.5f}, minZ).x, cam_->ViewportToWorld({1.2f, 0.5f}, minZ).x};
}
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
  const float way = (object().Position().z + distanceFromCamera - ray.from.z) / ray.direction.z;
  return std::isfinite(way) && way >= 0 ? ray.from + ray.direction * way : Vec3(0, 0, 0);
}
