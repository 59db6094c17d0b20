#pragma once
// CameraPositionHints: arrows at the screen's sides that point to something out of sight, and a way to take
// the camera there.

#include "game/core/mono_singleton.h"

class CameraPositionHints : public MonoSingleton<CameraPositionHints> {
 public:
  Ref<Object> leftArrow, rightArrow;
  std::vector<Ref<Object>> giftIcons;
  float cameraMoveDuration = 0.5f;
  float proximityArea = 3;  // world units from the camera within which no arrow is needed
  FIELDS(leftArrow, rightArrow, giftIcons, cameraMoveDuration, proximityArea)

  void OnFirstRun() override;
  void OnFrame() override;
  void ShowArrowHint(Vec3 target, bool showGiftIcon);
  void EnableHints() { hintEnabled_ = true; }
  void DisableHints();
  void HideArrows();
  void ShowGiftIcons();
  void HideGiftIcons();
  void MoveCameraToTarget();
  void MoveCameraToTarget(Vec3 target);

 private:
  void Show(bool right);
  Vec3 targetPos_{0, 0, 0};
  bool hintEnabled_ = false;
  int enableHintsTweenId_ = 0;
};
