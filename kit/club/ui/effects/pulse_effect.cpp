/*
 * Swells and shrinks an object by a chain of tweens, in which the end of one step starts the next.
 * animationID_ names the latest step, so one field is enough to see that a pulse is running and to
 * cancel it. Disabling either component ends its tween and puts the resting scale back at once.
 */
#include "kit/club/ui/effects/pulse_effect.h"

namespace Quillon::Subscription::UI {

REGISTER_COMPONENT(PulseEffect).Operation("DoPulseEffect", &PulseEffect::DoPulseEffect);
REGISTER_COMPONENT(LoopingPulseEffect)
    .Operation("DoLoopingPulseEffect", &LoopingPulseEffect::DoLoopingPulseEffect)
    .Operation("Stop", &LoopingPulseEffect::Stop);

// --- once ---------------------------------------------------------------------------------------

void PulseEffect::OnCreated() {
  // Rest is the scale that the object has at its creation; each pulse is reckoned from it.
  initialScale_ = object().LocalScale();
  loopingPulseEffect_ = Get<LoopingPulseEffect>();
}

void PulseEffect::DoPulseEffect() {
  if (!IsRunning() || Active()) return;
  // Both effects write the same scale, so the loop has to end first; the pulse doesn't start it
  // again.
  if (loopingPulseEffect_) loopingPulseEffect_->Cancel();
  // From a rest of 1 with the default offsets, x and y go to 1.05, to 0.95 and back to 1.
  ScaleTo(initialScale_ + maxScaleOffset, scaleUpTimer,
          [this] { ScaleTo(initialScale_ - minScaleOffset, scaleDownTimer, [this] { ScaleTo(initialScale_, resetScaleTimer, {}); }); });
}

void PulseEffect::ScaleTo(engine::Vec3 scale, float seconds, std::function<void()> then) {
  if (!IsRunning()) return;
  animationID_ = engine::Tweens::Scale(object(), scale, seconds)
                     .SetEase(engine::Ease::InOutQuad)
                     .SetUnscaled()
                     .For(*this)
                     .OnComplete(std::move(then))
                     .Id();
}

void PulseEffect::OnFrame() {
  if (const engine::Vec3 scale = object().LocalScale(); scale.z <= 0) object().SetLocalScale({scale.x, scale.y, 0.01f});
}
void PulseEffect::OnDisabled() {
  engine::Tweens::Cancel(animationID_);
  object().SetLocalScale(initialScale_);
}

// --- again and again ----------------------------------------------------------------------------

void LoopingPulseEffect::DoLoopingPulseEffect() {
  if (!IsRunning()) return;
  // Without this, a second call would set two loops going on one scale.
  Cancel();
  Loop();
}

void LoopingPulseEffect::Loop() {
  if (!IsRunning()) return;
  const auto scaleTo = [this](engine::Vec3 scale, float seconds, std::function<void()> then) {
    animationID_ = engine::Tweens::Scale(object(), scale, seconds)
                       .SetEase(engine::Ease::InOutSine)
                       .SetUnscaled()
                       .For(*this)
                       .OnComplete(std::move(then))
                       .Id();
  };
  // scaleTo is captured by value, since Loop has long returned when the first step completes.
  scaleTo(initialScale + maxScaleOffset, scaleUpTimer, [this, scaleTo] {
    if (IsRunning()) scaleTo(initialScale - minScaleOffset, scaleDownTimer, [this] { Loop(); });
  });
}

void LoopingPulseEffect::Stop() {
  Cancel();
  // The way back is kept under the same id, so Active holds until it ends and a new loop can
  // cancel it.
  animationID_ = engine::Tweens::Scale(object(), initialScale, scaleUpTimer).SetEase(engine::Ease::InOutSine).SetUnscaled().For(*this).Id();
}

// Starts nothing: a running loop reads these values when its next step begins.
void LoopingPulseEffect::Setup(engine::Vec3 maxOffset, engine::Vec3 minOffset, float upTime, float downTime, engine::Vec3 restScale) {
  maxScaleOffset = maxOffset, minScaleOffset = minOffset;
  scaleUpTimer = upTime, scaleDownTimer = downTime;
  initialScale = restScale;
}

void LoopingPulseEffect::OnDisabled() {
  Cancel();
  object().SetLocalScale(initialScale);
}

}  // namespace Quillon::Subscription::UI
