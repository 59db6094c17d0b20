#pragma once
// BounceUpAnimation: a badge that hops now and then, so that one notices it.

#include "engine/engine.h"

namespace Quillon::Subscription::UI {

class BounceUpAnimation : public engine::Component {
 public:
  engine::Curve upCurve{{{0, 0, 0, 2}, {1, 1, 0, 0}}}, downCurve{{{0, 0, 0, 0}, {1, 1, 2, 0}}};
  float upTime = 1, downTime = 1;
  engine::Vec3 upPosition{0, 0, 0}, downPosition{0, 0, 0};
  float cooldown = 7, initialDelay = 0;
  FIELDS(upCurve, upTime, upPosition, downCurve, downTime, downPosition, cooldown, initialDelay)
  void OnEnabled() override;
  void OnDisabled() override { engine::Tweens::Cancel(animationID_); }

 private:
  void BounceAfter(float seconds);
  void Bounce();
  int animationID_ = 0;
};

}  // namespace Quillon::Subscription::UI
