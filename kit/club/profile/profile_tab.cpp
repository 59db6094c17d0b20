/*
 * Fits the spacing of the profile tab to phone or tablet, ties its switches to the indicator
 * controllers, and opens the pages for privacy and terms. While the settings group is enabled, a
 * switch shows its controller's value and writes changes back to it; disabling cuts these ties.
 */
#include "kit/club/profile/profile_tab.h"

#include "kit/club/links/links.h"
#include "kit/club/subscription_root.h"
#include "kit/core/app_config.h"
#include "kit/core/indicators.h"

namespace Quillon::Subscription::UI {

REGISTER_COMPONENT(ProfileTab);
REGISTER_COMPONENT(ProfileTabSettingsGroup);
REGISTER_COMPONENT(TermsAndPrivacy)
    .Operation("OpenPrivacyPolicyLink", &TermsAndPrivacy::OpenPrivacyPolicyLink)
    .Operation("OpenTermsOfServiceLink", &TermsAndPrivacy::OpenTermsOfServiceLink);

void ProfileTab::OnEnabled() {
  if (!verticalLayout) return;
  // Reading the mode on enabling is enough: SubscriptionRoot changes it only while the club is
  // closed, and then makes its screens anew.
  const bool isTablet = SubscriptionRoot::TabletMode;
  verticalLayout->spacing = isTablet ? tabletSpacing : phoneSpacing;
  verticalLayout->topPadding = isTablet ? tabletTopPadding : phoneTopPadding;
}

// One table serves both enabling and disabling, so the same switches are tied and untied. A switch
// that isn't set is passed over.
template <class Do>
void ProfileTabSettingsGroup::EachSwitch(Do&& work) {
  using Indicators::IndicatorManager, Indicators::IndicatorType;
  const std::pair<ToggleButton*, IndicatorType> switches[] = {{notificationsToggle.get(), IndicatorType::Notifications},
                                                              {soundsToggle.get(), IndicatorType::Sounds},
                                                              {musicToggle.get(), IndicatorType::Music}};
  for (const auto& [toggle, type] : switches)
    if (toggle) work(*toggle, IndicatorManager::GetController(type));
}

void ProfileTabSettingsGroup::OnEnabled() {
  EachSwitch([this](ToggleButton& toggle, Indicators::IndicatorController& own) {
    // The value is set before the listener is added, so that showing it doesn't write it back to
    // the controller.
    toggle.SetValue(own.Value());
    // The controller is held by reference and must outlive the tie, which lasts until OnDisabled.
    toggle.OnValueChanged.Add(*this, [&own](bool on) { own.SetValue(on); });
  });
}
void ProfileTabSettingsGroup::OnDisabled() {
  EachSwitch([this](ToggleButton& toggle, Indicators::IndicatorController&) { toggle.OnValueChanged.RemoveAll(*this); });
}

void TermsAndPrivacy::OpenPrivacyPolicyLink() {
  const std::string own = AppConfig::settings ? AppConfig::settings->privacy_policy_link : "";
  LinkOpener::TryOpen(own.empty() ? "/privacy_policy/embeded" : own, false);
}
void TermsAndPrivacy::OpenTermsOfServiceLink() { LinkOpener::TryOpen("/terms", false); }

}  // namespace Quillon::Subscription::UI
