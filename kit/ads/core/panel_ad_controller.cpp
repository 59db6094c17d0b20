/*
 * Shows the start panel once the configuration is loaded, promo ads are enabled and CanShowAd
 * agrees. OnFrame repeats Show while the state is waiting; Hide ends both the panel and the
 * waiting.
 */
#include "kit/ads/core/panel_ad_controller.h"

#include "kit/ads/core/ad_services.h"
#include "kit/core/sdk_debug.h"
#include "kit/core/subscription_facade.h"

using Quillon::AdLocation, Quillon::AdServices, Quillon::SubscriptionFacade, Quillon::Utils::Debug::SDKDebug;

void PanelAdController::OnFirstRun() {
  if (autoShow && state == STATE_DISABLED) {
    // Set first, since Show returns without touching the state while the configuration is missing
    // or promo ads are off, and OnFrame repeats it only when waiting.
    state = STATE_WAITING;
    Show();
  }
  printLogs = SDKDebug::IsServiceInTestMode(SDKDebug::ServiceName::QuillAds);
}
void PanelAdController::OnFrame() {
  if (state == STATE_WAITING) Show();
}
void PanelAdController::OnEnded() {
  if (autoClose) Hide();
}

void PanelAdController::Show() {
  if (!SubscriptionFacade::ConfigIsLoaded() || !SubscriptionFacade::PromoAdsEnabled()) return;
  if (printLogs) engine::Log::Message("PanelAdController.Show");
  if (state == STATE_SHOWING) return;
  const bool canShow = AdServices::CanShowAd(AdLocation::KEYWORD_START_PANEL, true);
  if (canShow) AdServices::ShowAd(AdLocation::KEYWORD_START_PANEL);
  state = canShow ? STATE_SHOWING : STATE_WAITING;
}
void PanelAdController::Hide() {
  if (printLogs) engine::Log::Message("PanelAdController.Hide");
  AdServices::HidePanelAd(animationOnClose);
  state = STATE_DISABLED;
}

REGISTER_COMPONENT(PanelAdController).Operation("Show", &PanelAdController::Show).Operation("Hide", &PanelAdController::Hide);
