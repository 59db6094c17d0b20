/*
 * Puts a sum between a tap and its link: the right answer opens the link, and any of the three
 * outcomes closes the popup.
 */
#include "kit/club/links/leaving_popup.h"

#include "kit/club/links/links.h"

namespace Quillon::Subscription::Popups {

REGISTER_COMPONENT(LeavingPopup);

void LeavingPopup::Open(const std::string& link, bool forceOpenExternally) {
  auto* popup = SubscriptionPopup::Open<LeavingPopup>("LeavingPopup");
  if (!popup || !popup->gate || !popup->lock) return;
  // Captures a copy of the link, as the answer comes after the caller's string may be gone.
  popup->lock->onCorrectAnswer.Add(*popup, [link, forceOpenExternally] { LinkOpener::TryOpen(link, forceOpenExternally); });
  for (auto outcome : {&ParentalGateButtonLock::onCorrectAnswer, &ParentalGateButtonLock::onWrongAnswer, &ParentalGateButtonLock::onClose})
    ((*popup->lock).*outcome).Add(*popup, [popup] { popup->Close(); });
  popup->gate->Show(popup->lock.get());
}

}  // namespace Quillon::Subscription::Popups
