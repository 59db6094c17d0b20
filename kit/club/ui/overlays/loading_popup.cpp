/*
 * Keeps one popup of each kind in Current, made when there is none and otherwise switched on and
 * off. For the loading popup, Open stores a condition and a time limit, OnFrame checks both, and
 * Disable lets the indicator fade before the popup itself goes.
 */
#include "kit/club/ui/overlays/loading_popup.h"

namespace Quillon::Subscription::Popups {

REGISTER_COMPONENT(LoadingPopup);
REGISTER_COMPONENT(BlockerPopup);

void LoadingPopup::Open(std::function<bool()> isLoaded, float maxLoadTime) {
  if (Current) Current->object().SetActive(true);
  else Current = Screens::Make<LoadingPopup>("Popups/LoadingPopup");
  if (!Current) return;
  Current->isLoaded_ = std::move(isLoaded);
  Current->maxLoadTime_ = maxLoadTime;
}

void LoadingPopup::Disable() {
  if (!Current || !Current->loadingIndicatorController || Current->loadingIndicatorController->IsDisabling()) return;
  Current->loadingIndicatorController->Disable([] {
    if (Current) Current->object().SetActive(false);
  });
}

void LoadingPopup::InstantDisable() {
  if (!Current) return;
  if (Current->loadingIndicatorController) Current->loadingIndicatorController->InstantDisable();
  Current->object().SetActive(false);
}

void LoadingPopup::OnEnabled() {
  SubscriptionPopup::OnEnabled();
  if (loadingIndicatorController) loadingIndicatorController->Enable();
  loadTime_ = 0;
}

void LoadingPopup::OnFrame() {
  loadTime_ += engine::Time::Delta();
  // Without a condition only the limit ends the wait. With a limit of 5, the frame that brings
  // loadTime_ to 5 goes on to Disable.
  if (!(isLoaded_ && isLoaded_()) && loadTime_ < maxLoadTime_) return;
  Disable();
  // The popup stays active during the fade, so OnFrame still runs; clearing the condition keeps it
  // from being asked again.
  isLoaded_ = {};
  loadTime_ = 0;
}

void LoadingPopup::OnDisabled() {
  SubscriptionPopup::OnDisabled();
  isLoaded_ = {};
  loadTime_ = 0;
}

void BlockerPopup::Open() {
  if (Current) Current->object().SetActive(true);
  else Current = Screens::Make<BlockerPopup>("Popups/BlockerPopup");
}
void BlockerPopup::Disable() {
  if (Current) Current->object().SetActive(false);
}

}  // namespace Quillon::Subscription::Popups
