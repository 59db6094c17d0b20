/*
 * Scales the target towards clickedScale while isClicked_ holds and back afterwards, in time that
 * ignores the game's time scale.
 */
#include "kit/club/ui/effects/click_scale_animation.h"

namespace Quillon::Subscription::UI {

REGISTER_COMPONENT(ClickScaleAnimation).Operation("SetClicked", &ClickScaleAnimation::SetClicked);

void ClickScaleAnimation::OnEnabled() {
  if (!target) target = object();
  target->SetLocalScale({1, 1, 1});
}

void ClickScaleAnimation::OnFrame() {
  const float before = clickTimer_, step = engine::Time::UnscaledDelta();
  // One timer runs both ways, so a release halfway returns from the scale reached.
  clickTimer_ = engine::Clamp(before + (isClicked_ ? step : -step), 0.0f, clickTime);
  // At rest nothing is written. With a clickTime of 0 the resting timer also returns here, before
  // the division.
  if (clickTimer_ == before || !target) return;
  const float part = engine::Eased(engine::Ease::InOutQuart, clickTimer_ / clickTime);
  target->SetLocalScale(engine::Lerp(engine::Vec3(1), clickedScale, part));
}

}  // namespace Quillon::Subscription::UI
