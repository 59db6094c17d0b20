#include "kit/club/tabs/quillclub_tab.h"

#include "kit/club/data/subscription_data_config.h"
#include "kit/club/media/subscription_assets.h"
#include "kit/club/subscription_root.h"
#include "kit/club/texts/subscription_localization.h"

namespace Quillon::Subscription::UI {

REGISTER_COMPONENT(QuillclubTab);
REGISTER_COMPONENT(QuillclubTabBenefits);

void QuillclubTab::OnEnabled() {
  const auto offer = [this](bool on) { engine::SetActive(subscribeGroup, on); };
  enabledChanged_ = SubscriptionDataConfig::SubscriptionEnabledChanged.Add(*this, offer);
  if (const auto& assets = Assets::SubscriptionAssets::QuillClubTab()) {
    topContent->texture = assets->TopBanner().GetImage(true);
    middleContent->texture = assets->MidBanner().GetImage(true);
    benefitsImage->texture = assets->BenefitsBanner().GetImage(true);
  }
  offer(SubscriptionDataConfig::subscriptionEnabledOnPlatform());
}

void QuillclubTab::OnFrame() {
  if (SubscriptionRoot::PortraitMode)
    benefitsImage->object().SetActive(SubscriptionRoot::ScreenAspectRatio() <= benefitsImageAppearAspectFloor);
}

void QuillclubTab::OnDisabled() {
  SubscriptionDataConfig::SubscriptionEnabledChanged.Remove(enabledChanged_);
  for (const auto& banner : {topContent, middleContent, benefitsImage}) banner->texture = nullptr;
  if (!rootScrollRect || !rootScrollRect->content) return;
  rootScrollRect->StopMoving();
  rootScrollRect->content->Rectangle()->SetPosition({0, 0});
}

void QuillclubTabBenefits::OnFirstRun() {
  const std::string key = SubscriptionRoot::PortraitMode ? "quillclub_tab_benefit_portrait" : "quillclub_tab_benefit";
  constexpr std::size_t kTexts = 6;
  for (std::size_t i = 0; i < points.size(); ++i)
    if (points[i])
      points[i]->Setup(Localization::WithoutEscapes(
          Localization::SubscriptionLocalizationManager::GetUIValue(key + std::to_string(i < kTexts ? i + 1 : 1))));
}

}  // namespace Quillon::Subscription::UI
