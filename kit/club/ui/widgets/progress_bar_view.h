#pragma once
// ProgressBarView: a bar that fills from the left. RotateZ: something that turns for as long as it is seen.

#include "engine/engine.h"

namespace Quillon::Subscription::UI {

class ProgressBarView : public engine::Component {
 public:
  engine::Ref<engine::Image> backgroundImage, fillImage;
  FIELDS(backgroundImage, fillImage)
  void SetFillPercent(float percent);  // 0..1
};

class RotateZ : public engine::Component {
 public:
  engine::Ref<engine::Object> target;
  float anglesPerSecond = 1;  // degrees
  FIELDS(target, anglesPerSecond)
  void OnFrame() override;
};

}  // namespace Quillon::Subscription::UI
