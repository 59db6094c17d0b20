/*
 * Gives the tab's web page its link once, then shows it while the tab is open and no popup covers
 * it. Each popup that opens hides the page and gets a handler that brings it back.
 */
#include "kit/club/tabs/quilljam_native_controller.h"

#include "kit/club/club_host.h"
#include "kit/club/subscription_root.h"
#include "kit/club/ui/subscription_popup.h"
#include "kit/core/app_config.h"
#include "kit/core/browser/web_view.h"

namespace Quillon::Subscription {

REGISTER_COMPONENT(QuillJamNativeController);

void QuillJamNativeController::OnCreated() {
  IABrowser::UIWebView* page = webView ? webView->Get<IABrowser::UIWebView>() : nullptr;
  if (!page) return engine::Log::Warning("The QuillJam tab has no web page", Name());
  // Without an app configuration the country stays empty, and the link is set all the same.
  page->SetLink(ClubHost::Url("/quilljam/android?app_id=94&country=" + (AppConfig::info ? AppConfig::info->country : "") +
                              "&orientation=" + (SubscriptionRoot::PortraitMode ? "portrait" : "landscape")));
}

void QuillJamNativeController::OnEnabled() {
  engine::SetActive(webView, true);
  popupOpened_ = Popups::SubscriptionPopup::OnAnyPopupOpened.Add(*this, [this](Popups::SubscriptionPopup& popup) {
    engine::SetActive(webView, false);
    // The tab may have been left before the popup closes; the page then stays hidden.
    popup.OnClosed.Add(*this, [this] { engine::SetActive(webView, IsRunning()); });
  });
}
void QuillJamNativeController::OnDisabled() {
  Popups::SubscriptionPopup::OnAnyPopupOpened.Remove(popupOpened_);
  engine::SetActive(webView, false);
}

}  // namespace Quillon::Subscription
