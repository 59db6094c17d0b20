/*
 * Moves the camera sideways over a level: by arrows, by dragging, or by a glide that fades out.
 * OnFrame fits size, range and position before it listens to arrows and fingers. The player's
 * moves go through MoveBy, which clamps to minX_ and maxX_. TravelHere and MoveCameraToBunny use
 * tweens instead and set blockInput_, which keeps OnFrame from interfering and ends a running
 * glide.
 */
#include "game/minigames/find_bunnies/camera_movement_controller.h"

#include "game/core/fingers.h"
#include "game/core/session/game_manager.h"
#include "game/core/view/glide.h"
#include "game/minigames/find_bunnies/level_manager.h"

namespace FindBunnies {

REGISTER_COMPONENT(CameraMovementController)
    .Operation("ScrollToTheLeft", &CameraMovementController::ScrollToTheLeft)
    .Operation("ScrollToTheRight", &CameraMovementController::ScrollToTheRight)
    .Operation("StopMoving", &CameraMovementController::StopMoving);
REGISTER_COMPONENT(HeldButton);

// --- what it sees ---------------------------------------------------------------------------------

float CameraMovementController::GetAdjustedOrthographicSize(float offset) const {
  // An orthographic size is half the height, so screenViewWidth acts as half the width: 8 at an
  // aspect of 2 gives 4.
  return std::max(SMALLEST_SIZE, (screenViewWidth + offset) / cam_->Aspect());
}
// Upright windows show less of the width instead of what lies above and below the picture.
float CameraMovementController::RestSize() const {
  // A window that would need a size of 16 gets only 5 from a mask 10 high.
  return std::min(GetAdjustedOrthographicSize(0), LevelManager::instance->GetCurrentLevel().maskScale.y / 2);
}
float CameraMovementController::HalfWidth() const { return cam_->size * cam_->Aspect(); }

void CameraMovementController::UpdateRange() {
  // With a background width of 10, a padding of 1 and a half view of 4, the camera may go 7 to
  // either side of centre_.
  const float reach = LevelManager::instance->GetBackgroundWidth() + backgroundWidthPadding - HalfWidth();
  minX_ = centre_ - std::max(0.0f, reach);  // a view wider than the level stays in its middle
  maxX_ = centre_ + std::max(0.0f, reach);
}
void CameraMovementController::Clamp() { MoveBy(0); }
void CameraMovementController::MoveBy(float way) {
  const Vec3 at = object().Position();
  object().SetPosition({engine::Clamp(at.x + way, minX_, maxX_), at.y, at.z});
}

void CameraMovementController::OnFirstRun() {
  cam_ = Get<Camera>();
  const LevelManager& manager = *LevelManager::instance;
  centre_ = manager.GetCameraPosX();
  cam_->size = RestSize();
  object().SetPosition({centre_, object().Position().y, object().Position().z});
  if (manager.GetCurrentLevelIndex() > 0) StartRoutine(TravelHere());
}

// The window onto the fair wanders on from the level before.
Routine CameraMovementController::TravelHere() {
  LevelManager& manager = *LevelManager::instance;
  const Level& level = manager.GetCurrentLevel();
  const bool zooms = manager.GetCurrentLevelIndex() >= LevelManager::LEVELS_OFFSET;
  // The whole journey takes 0.3 + 1 + 2 + 1 = 4.3 seconds with the zoom, and 2.32 without.
  const float zoomTime = zooms ? 1 : 0.01f;
  blockInput_ = true;
  manager.SetHintButtonInteractable(false);
  co_await Seconds(0.3f);
  Tweens::CameraSize(*cam_, zooms ? GetAdjustedOrthographicSize(ORTHO_OFFSET) : RestSize(), zoomTime).SetEase(Ease::OutQuad);
  co_await Seconds(zoomTime);
  Tweens::Scale(*manager.maskBackground, level.maskScale, 2).SetEase(Ease::OutQuad);
  Tweens::Move(*manager.maskBackground, level.maskPos, 2).SetEase(Ease::OutQuad);
  const float from = object().Position().x;
  Tweens::Value(*this, from, level.maskPos.x, 2, [this](float x) {
    object().SetPosition({x, object().Position().y, object().Position().z});
  }).SetEase(Ease::OutQuad);
  co_await Seconds(2);
  Tweens::CameraSize(*cam_, RestSize(), zoomTime).SetEase(Ease::OutQuad);
  co_await Seconds(zoomTime);
  // Must be set before the block falls, or the next frame would clamp the view around the old
  // centre.
  centre_ = manager.GetCameraPosX();
  blockInput_ = false;
  manager.SetHintButtonInteractable(true);
}

void CameraMovementController::MoveCameraToBunny(const Bunny& bunny) {
  glide_.Stop();
  blockInput_ = true;
  UpdateRange();
  const Vec3 at = object().Position();
  // The goal is clamped beforehand, so OnFrame doesn't pull the view back when it takes over
  // again.
  Tweens::Move(object(), {engine::Clamp(bunny.object().Position().x, minX_, maxX_), at.y, at.z}, 1.5f)
      .SetEase(Ease::OutQuad)
      .OnComplete([this] { blockInput_ = false; });
}

// --- every frame ----------------------------------------------------------------------------------

void CameraMovementController::ShowArrows(bool left, bool right) {
  if (leftArrow) leftArrow->SetActive(left);
  if (rightArrow) rightArrow->SetActive(right);
  // A hidden arrow loses its held state as well, so scrolling stops near the edge and letting go
  // later starts no glide.
  scrollToTheLeft_ &= left;
  scrollToTheRight_ &= right;
}

void CameraMovementController::OnFrame() {
  if (LevelManager::instance->IsGamePaused() || blockInput_) {
    // A drag cut short by a pause or a journey must not turn into a glide afterwards.
    cameraListening_ = false;
    return ShowArrows(false, false);
  }
  // The range depends on the size and the clamp on the range, so these three keep their order.
  // Done each frame, they follow a window that changes its shape.
  cam_->size = RestSize();
  UpdateRange();
  Clamp();
  const float x = object().Position().x, nearly = 0.01f;
  // An arrow vanishes one padding before the end of the range; dragging can still go on into that
  // rest.
  ShowArrows(x > minX_ + backgroundWidthPadding + nearly, x < maxX_ - backgroundWidthPadding - nearly);
  Scroll();
  timeSinceTouchDown_ = engine::Pointer::IsDown() ? timeSinceTouchDown_ + Time::Delta() : 0;
  if (const engine::Touch* finger = FingerThatDrags()) Follow(*finger);
  else if (cameraListening_ && !Fingers::IsDown(finger_)) Release();
}

void CameraMovementController::Scroll() {
  if (!scrollToTheLeft_ && !scrollToTheRight_) return;
  glide_.Stop();
  MoveBy((scrollToTheLeft_ ? -scrollSpeed : scrollSpeed) * Time::Delta());
}

// A view that stopped at once would hardly have moved for somebody who only taps: that takes one a quarter of the screen on.
void CameraMovementController::HoldArrow(bool& arrow, bool isHeld, float direction) {
  // Goes on only when a held arrow is let go. The exchange comes first, so the flag stays right
  // even while input is blocked.
  if (!std::exchange(arrow, isHeld) || isHeld || blockInput_ || LevelManager::instance->IsGamePaused()) return;
  glide_.Stop();
  glide_ = StartRoutine(Glide(direction * (timeSinceTouchDown_ < TIME_FOR_LONG_TOUCH ? TAPPED_ARROW_SPEED : scrollSpeed)));
}

// The one that moves, unless it is on a button. Its way counts from where it went down, or a slow one would never move anything.
const engine::Touch* CameraMovementController::FingerThatDrags() const {
  // After a long touch one pixel is enough, which is 0.001 in a window 1000 high; before that the
  // threshold applies.
  const float least = (timeSinceTouchDown_ >= TIME_FOR_LONG_TOUCH ? 1 : MOVEMENT_BEGIN_THRESHOLD) / engine::Screen::Size().y;
  const engine::Touch* found = nullptr;
  for (const engine::Touch& touch : engine::Pointer::Touches()) {
    const bool moves = touch.delta.x != 0 && engine::Pointer::Event(touch.id).way > least;
    // If several fingers qualify, the last in the list wins.
    if (moves && !GameManager::instance->IsPointerOverUI(touch.id)) found = &touch;
  }
  return found;
}

void CameraMovementController::Follow(const engine::Touch& finger) {
  cameraListening_ = true;
  finger_ = finger.id;
  glide_.Stop();
  // The camera goes against the finger, so that the picture goes with it.
  MoveBy(-finger.delta.x * UnitsPerPixel());
}

void CameraMovementController::Release() {
  cameraListening_ = false;
  const PointerEvent& finger = engine::Pointer::Event(finger_);
  // Speed per second becomes the step of one frame at 60 a second: 600 pixels give 10, then turned
  // into units.
  const float latestStep = -finger.speed.x / 60 * UnitsPerPixel();
  if (finger.IsTap() || std::abs(latestStep) <= INERTIA_BEGIN_THRESHOLD) return;
  glide_.Stop();
  glide_ = StartRoutine(Glide(latestStep * inertiaForce));
}

Routine CameraMovementController::Glide(float speed) {
  // At the edge MoveBy holds the view still while the speed runs out.
  while (std::abs(speed) > inertiaBeginThresh && !blockInput_) {
    MoveBy(GlideOn(speed, speedDecreaseSpeed, Time::Delta()));
    co_await engine::EndOfFrame();
  }
}

}  // namespace FindBunnies
