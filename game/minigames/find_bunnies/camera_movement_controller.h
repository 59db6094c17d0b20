#pragma once
// CameraMovementController: the view onto the fair, which is wider than the screen. One drags it sideways or holds an arrow at its edge;
// it glides on a little, stays within the level, and fits windows of any shape. When a level begins it travels there from the one before;
// when somebody needs a hint it goes and looks for a bunny.

#include "game/core/mono_singleton.h"

namespace FindBunnies {

class Bunny;

class CameraMovementController : public MonoSingleton<CameraMovementController> {
 public:
  static constexpr float TIME_FOR_LONG_TOUCH = 0.4f, INERTIA_BEGIN_THRESHOLD = 0.01f, MOVEMENT_BEGIN_THRESHOLD = 5, ORTHO_OFFSET = 4.5f,
                         SMALLEST_SIZE = 4.8f, TAPPED_ARROW_SPEED = 30;

  float screenViewWidth = 9.6f;  // half the width to show, in units
  float backgroundWidthPadding = 0, inertiaBeginThresh = 0.1f, inertiaForce = 60, scrollSpeed = 8, speedDecreaseSpeed = 1.1f;
  Ref<Object> leftArrow, rightArrow;
  FIELDS(screenViewWidth, backgroundWidthPadding, inertiaBeginThresh, inertiaForce, scrollSpeed, speedDecreaseSpeed, leftArrow, rightArrow)

  void OnFirstRun() override;
  void OnFrame() override;

  void MoveCameraToBunny(const Bunny& bunny);
  void ScrollToTheLeft(bool value) { HoldArrow(scrollToTheLeft_, value, -1); }
  void ScrollToTheRight(bool value) { HoldArrow(scrollToTheRight_, value, 1); }
  void StopMoving() { glide_.Stop(); }
  bool GetBlockInput() const { return blockInput_; }

  float RestSize() const;  // of the view, when it doesn't travel
  float MinX() const { return minX_; }
  float MaxX() const { return maxX_; }

 private:
  float GetAdjustedOrthographicSize(float offset) const;
  float HalfWidth() const;  // of the view
  void Clamp();
  void MoveBy(float way);
  void ShowArrows(bool left, bool right);
  void UpdateRange();
  void Scroll();
  void HoldArrow(bool& arrow, bool isHeld, float direction);
  const engine::Touch* FingerThatDrags() const;
  void Follow(const engine::Touch& finger);
  void Release();
  float UnitsPerPixel() const { return 2 * cam_->size / engine::Screen::Size().y; }
  Routine Glide(float speed);
  Routine TravelHere();

  Ref<Camera> cam_;
  float centre_ = 0, minX_ = 0, maxX_ = 0;
  float timeSinceTouchDown_ = 0;
  bool blockInput_ = false, scrollToTheLeft_ = false, scrollToTheRight_ = false;
  bool cameraListening_ = false;  // a finger drags
  int finger_ = -1;               // this one
  RoutineHandle glide_;
};

// A button that acts for as long as a finger is on it.
class HeldButton : public Component {
 public:
  Signal<bool> onHeld;
  FIELDS(onHeld)
  void OnPointerDown(PointerEvent&) override { onHeld(true); }
  void OnPointerUp(PointerEvent&) override { onHeld(false); }
  void OnDisabled() override { onHeld(false); }
};

}  // namespace FindBunnies
