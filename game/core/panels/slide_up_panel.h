#pragma once
// SlideUpPanel: a panel at the bottom that slides up when shown. While its list is being scrolled the camera stands still.

#include "game/core/panels/scroll_rect_extended.h"

class SlideUpPanel : public Component {
 public:
  Ref<ScrollRectExtended> scrollRect;
  float duration = 0.3f;
  FIELDS(scrollRect, duration)
  void OnCreated() override;
  void OnFrame() override;
  void OnDisabled() override { ReleaseCamera(); }  // hidden under the finger
  void Show();
  void Hide();
  void DisableCameraMovement();

 private:
  void ReleaseCamera();
  void SlideTo(float y, std::function<void()> then = {});
  float moveYPos_ = 0;
  int slideTweenId_ = 0;
  bool isUsingScrollRect_ = false;
};
