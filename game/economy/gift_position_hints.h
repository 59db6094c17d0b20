#pragma once
// GiftPositionHints: arrows at the screen's sides that point to the nearest gift box while none is in sight. A tap on one takes the
// view there.

#include <vector>

#include "game/core/mono_singleton.h"

class GiftPositionHints : public MonoSingleton<GiftPositionHints> {
 public:
  Ref<Object> leftArrow, rightArrow;
  float cameraMoveDuration = 0.5f;
  float proximityArea = 6;  // half the width of the view, on a 16:9 screen
  FIELDS(leftArrow, rightArrow, cameraMoveDuration, proximityArea)

  void OnFirstRun() override;
  void OnFrame() override;

  void AssignToArrowHint(Vec3 place);
  void RemoveFromArrowHint(Vec3 place);
  void EnableHints() { hintEnabled_ = true; }
  void HideArrows();
  void MoveCameraToTarget();  // bound to the arrows

  // What lies deeper in the room or higher is seen from farther away.
  bool IsTargetNotWithinProximity(Vec3 camera, Vec3 target) const;

 private:
  const Vec3* FindNearestTarget(Vec3 camera) const;  // none when one of them is in view
  std::vector<Vec3> targetPositions_;
  bool hintEnabled_ = false;
  int enableHintsTweenId_ = 0;
};
