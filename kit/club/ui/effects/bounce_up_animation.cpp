/*
 * Runs an endless chain of tweens: wait, up, down, wait again. Each step starts the next when it
 * completes, and animationID_ holds the step under way, so that OnDisabled can cancel it.
 */
#include "kit/club/ui/effects/bounce_up_animation.h"

namespace Quillon::Subscription::UI {

REGISTER_COMPONENT(BounceUpAnimation);

void BounceUpAnimation::OnEnabled() {
  if (!object().Rectangle()) return;
  object().Rectangle()->SetPosition(downPosition);
  BounceAfter(initialDelay);
}

void BounceUpAnimation::BounceAfter(float seconds) {
  animationID_ = engine::Tweens::Call(*this, seconds, [this] { Bounce(); }).SetUnscaled().Id();
}

void BounceUpAnimation::Bounce() {
  if (!IsRunning()) return;
  const auto moveTo = [this](engine::Vec3 place, float seconds, const engine::Curve& curve, std::function<void()> then) {
    animationID_ =
        engine::Tweens::MoveAnchored(object(), place, seconds).SetEase(curve).SetUnscaled().For(*this).OnComplete(std::move(then)).Id();
  };
  engine::Tweens::Cancel(animationID_);
  // The callback carries its own copy of moveTo, as the local one is gone by then.
  moveTo(upPosition, upTime, upCurve, [this, moveTo] { moveTo(downPosition, downTime, downCurve, [this] { BounceAfter(cooldown); }); });
}

}  // namespace Quillon::Subscription::UI
