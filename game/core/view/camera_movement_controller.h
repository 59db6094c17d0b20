#pragma once
// CameraMovementController: the player scrolls the view sideways with a finger. The camera follows the
// finger, glides on when it lifts, and stays between two bounds that depend on the screen's width. Static
// flags tell the whole game whether a drag is going on and whether dragging is allowed.

#include "game/core/mono_singleton.h"

class CameraMovementController : public MonoSingleton<CameraMovementController> {
 public:
  static constexpr float TIME_FOR_LONG_TOUCH = 0.4f, INERTIA_BEGIN_THRESHOLD = 0.01f;

  bool usedInRoom = true;
  float initMinX = -10, initMaxX = 10, tutorialMaxX = 10;
  float minZ = 10;  // depth at which the view's half width is measured
  float inertiaBeginThresh = 0.05f, inertiaForce = 40, speedDecreaseSpeed = 1.1f;
  float cameraSensitivityAndroid = 0.01f;  // world units per pixel
  float movementBeginThreshold = 5;        // pixels a frame
  FIELDS(usedInRoom, initMinX, initMaxX, tutorialMaxX, minZ, inertiaBeginThresh, inertiaForce, speedDecreaseSpeed, cameraSensitivityAndroid,
         movementBeginThreshold)

  static inline bool cameraListening = false, blockCanMoveChanges = false;
  static inline Question<bool()> tutorialRuns;  // whether the room's tutorial still bounds the view
  static void ChangeCanMoveState(bool state) {
    if (!blockCanMoveChanges) canMove = state;
  }
  static bool CanMove() { return canMove; }

  void OnCreated() override;
  void OnFrame() override;
  void UpdatePosition(Vec3 newPos);
  void UpdateHorizontalPosition(float xPos);
  void UpdateHorizontalPosition(float xPos, float duration, Ease ease = Ease::Linear, bool disableMovement = false);
  void ScrollToTheRightSideIn(float duration, Ease ease = Ease::Linear);
  void ScrollToTheLeftSideIn(float duration, Ease ease = Ease::Linear);  // always linear
  void SetCameraToLeftSide() { UpdateHorizontalPosition(minX_); }
  void StopCameraScroll();
  void StopMoving() { StopRoutines(); }
  void StopInertiaCoroutine();
  Vec3 GetCurrentPosition() const { return object().Position(); }
  float GetMinMaxDistance() const { return maxX_ - minX_; }
  float GetMaxMovementSize() const;
  std::pair<float, float> GetCameraXOutsideBounds() const;  // just beyond the screen's edges
  void SetMaxClamp(float clamp) { initMaxX = clamp; }
  void IncreaseXClamps();
  void DecreaseXClamps();
  void ChangeRaycasterLayers(engine::LayerMask layers);  // taps reach only these
  void ChangeRaycasterLayersToDefault();
  static bool NoActiveClicks() { return !engine::Pointer::IsDown(); }

 private:
  bool IsBlocked() const;
  float HalfWidth() const;
  void UpdateBounds();
  const engine::Touch* FingerThatDrags() const;
  void Follow(const engine::Touch& finger);
  void Release();
  Routine Glide(float speed);

  static inline bool canMove = true;
  Ref<Camera> cam_;
  engine::LayerMask defaultRaycasterLayers_;
  int finger_ = -1;  // that drags
  float timeSinceTouchDown_ = 0, minX_ = 0, maxX_ = 0;
  RoutineHandle glide_;
};

// Turns a screen point into a world point at a depth in front of the camera; every drag of an object or pet
// uses it.
class PerspectiveRaycaster : public MonoSingleton<PerspectiveRaycaster> {
 public:
  FIELDS()
  void OnCreated() override;
  Vec3 ScreenToWorldPosition(Vec2 screenPos, float distanceFromCamera);  // (0, 0, 0) when the ray misses

 private:
  Ref<Camera> cam_;
};
