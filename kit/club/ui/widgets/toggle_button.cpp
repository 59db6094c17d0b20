/*
 * Keeps a knob's place and the colours in step with a boolean. Enabling measures both ends and
 * jumps to the current state; a change stores the value, tells the listeners, plays a sound and
 * then animates.
 */
#include "kit/club/ui/widgets/toggle_button.h"

#include "kit/club/texts/subscription_sounds.h"

namespace Quillon::Subscription::UI {

REGISTER_COMPONENT(ToggleButton)
    .Operation("SwitchValue", &ToggleButton::SwitchValue)
    .Operation("OnValueChange", &ToggleButton::OnValueChange);

void ToggleButton::OnEnabled() {
  if (!background || !knob) return;
  // Half the knob's width keeps it inside both ends: a background of 100 and a knob of 40 give 20
  // and 80.
  disabledX_ = knob->object().Rectangle()->Local().Size().x / 2;
  enabledX_ = background->object().Rectangle()->Local().Size().x - disabledX_;
  background->color = value ? enabledColorBackground : disabledColorBackground;
  knob->color = value ? enabledColorKnob : disabledColorKnob;
  const engine::Vec3 place = knob->object().LocalPosition();
  knob->object().SetLocalPosition({KnobPlace(), place.y, place.z});
}

void ToggleButton::OnPointerClick(engine::PointerEvent&) {
  if (CanInteract()) SwitchValue();
}

void ToggleButton::OnValueChange(bool on) {
  // Must come first, since KnobPlace and the colours below read it.
  value = on;
  OnValueChanged(on);
  Assets::SubscriptionSoundManager::PlaySound(Assets::SubscriptionSound::ButtonClick);
  if (!background || !knob) return;
  // Quick taps would otherwise leave two tweens pulling the knob to opposite sides.
  engine::Tweens::Cancel(knob->object());
  engine::Tweens::Cancel(background->object());
  engine::Tweens::MoveLocalX(knob->object(), KnobPlace(), animationDuration).SetUnscaled();
  engine::Tweens::Tint(knob->object(), value ? enabledColorKnob : disabledColorKnob, animationDuration).SetUnscaled();
  engine::Tweens::Tint(background->object(), value ? enabledColorBackground : disabledColorBackground, animationDuration).SetUnscaled();
}

}  // namespace Quillon::Subscription::UI
