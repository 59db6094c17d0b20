/*
 * Slides the button between its two places as SubscriptionRoot opens and closes, and opens the
 * club on a tap. One timer serves both directions, so a change halfway turns back from where the
 * button is.
 */
#include "kit/club/bars/menu_button.h"

#include "kit/club/subscription_root.h"
#include "kit/club/texts/subscription_sounds.h"

namespace Quillon::Subscription::UI {

REGISTER_COMPONENT(SubscriptionMenuButton);

void SubscriptionMenuButton::OnFrame() {
  const float end = SubscriptionRoot::IsOpen() ? animationTime : 0;
  // At rest nothing is written. An animationTime of 0 makes end 0 as well, so the division below
  // is not reached.
  if (!animate || !root || openCloseTimer_ == end) return;
  openCloseTimer_ = engine::MoveTowards(openCloseTimer_, end, engine::Time::UnscaledDelta());
  root->SetPosition(
      engine::Lerp(appearedAnchoredPos, disappearedAnchoredPos, engine::Eased(engine::Ease::InOutBack, openCloseTimer_ / animationTime)));
}

void SubscriptionMenuButton::OnPointerDown(engine::PointerEvent&) {
  if (clickScaleAnimation) clickScaleAnimation->SetClicked(true);
}
void SubscriptionMenuButton::OnPointerUp(engine::PointerEvent&) {
  if (clickScaleAnimation) clickScaleAnimation->SetClicked(false);
}
void SubscriptionMenuButton::OnPointerClick(engine::PointerEvent&) {
  if (SubscriptionRoot::IsOpen()) return;  // it is on its way out
  SubscriptionRoot::SetBackgroundOverlayEnabled(true);
  // Listeners hear of the tap before the club is told to open.
  OnClick(*this);
  Assets::SubscriptionSoundManager::PlaySound(Assets::SubscriptionSound::ButtonClick);
  SubscriptionRoot::Open(ContentTabType::None, SubscriptionButtonPlacement::intro, "rootButton");
}

}  // namespace Quillon::Subscription::UI
