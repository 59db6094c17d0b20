/*
 * Turns pointer events into a scale animation and a click, which calls the listeners before it
 * plays the sound.
 */
#include "kit/club/ui/widgets/basic_button.h"

#include "kit/club/texts/subscription_sounds.h"

namespace Quillon::Subscription::UI {

REGISTER_COMPONENT(BasicButton).Operation("Click", &BasicButton::Click);

void BasicButton::OnPointerDown(engine::PointerEvent&) {
  if (clickScaleAnimation && CanInteract()) clickScaleAnimation->SetClicked(true);
}
void BasicButton::OnPointerUp(engine::PointerEvent&) {
  // No CanInteract here: a button that is disabled while pressed must still come back up.
  if (clickScaleAnimation) clickScaleAnimation->SetClicked(false);
}
void BasicButton::OnPointerClick(engine::PointerEvent&) { Click(); }

void BasicButton::Click() {
  if (!CanInteract()) return;
  OnClick(*this);
  Assets::SubscriptionSoundManager::PlaySound(Assets::SubscriptionSound::ButtonClick);
}

}  // namespace Quillon::Subscription::UI
