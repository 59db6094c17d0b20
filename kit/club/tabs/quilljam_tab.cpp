/*
 * Chooses between the web page and the "soon" view on opening, and fits the latter's layout to the
 * screen on every frame.
 */
#include "kit/club/tabs/quilljam_tab.h"

#include "kit/club/data/subscription_data_config.h"
#include "kit/club/subscription_root.h"
#include "kit/core/browser/in_app_browser.h"

namespace Quillon::Subscription::UI {

REGISTER_COMPONENT(QuilljamTab);

void QuilljamTab::OnEnabled() {
  const bool isThere = SubscriptionDataConfig::settings && SubscriptionDataConfig::settings->quilljam_enabled &&
                       IABrowser::QuillInAppBrowser::HasSubview();
  engine::SetActive(uiWebView, isThere);
  engine::SetActive(comingSoonView, !isThere);
}

void QuilljamTab::OnFrame() {
  const float gaps = rootVerticalLayout->spacing.y * static_cast<float>(rootVerticalLayout->object().ChildCount() - 1);
  // With a holder of 1500, a top group of 500 and three children spaced by 20, 960 remain. A
  // holder of 1200 would leave 660, which is raised to 800.
  const float height = std::max(holder->Local().Size().y - topGroupRoot->Local().Size().y - gaps, infoGroupMinHeight);
  if (infoGroupRoot->size.y != height) infoGroupRoot->SetSize({infoGroupRoot->size.x, height});
  engine::SetActive(bottomComingSoonImage, SubscriptionRoot::ScreenAspectRatio() <= bottomImageAppearAspectFloor);
}

}  // namespace Quillon::Subscription::UI
