/*
 * Fills the club's front page when it opens and empties it when it closes. OnEnabled listens for
 * changes of the club's availability and has ShowBanners start the pictures, which arrive later
 * through WhenLoaded. OnDisabled undoes both, so each opening begins afresh. The benefit texts are
 * a component of their own and are set once, on its first run.
 */
#include "kit/club/tabs/quillclub_tab.h"

#include "kit/club/data/subscription_data_config.h"
#include "kit/club/media/subscription_asset_loader.h"
#include "kit/club/media/subscription_assets.h"
#include "kit/club/subscription_root.h"
#include "kit/club/texts/subscription_localization.h"

namespace Quillon::Subscription::UI {

REGISTER_COMPONENT(QuillclubTab);
REGISTER_COMPONENT(QuillclubTabBenefits);

void QuillclubTab::OnEnabled() {
  const auto offer = [this](bool on) { engine::SetActive(subscribeGroup, on); };
  enabledChanged_ = SubscriptionDataConfig::SubscriptionEnabledChanged.Add(*this, offer);
  if (const auto& assets = Assets::SubscriptionAssets::QuillClubTab()) ShowBanners(*assets);
  // The handler hears of changes only, so the present state is applied by hand.
  offer(SubscriptionDataConfig::subscriptionEnabledOnPlatform());
}

void QuillclubTab::ShowBanners(const Assets::QuillClubTabAssets& assets) {
  const auto show = [this](const engine::Ref<ImageOrVideoContent>& place, const Assets::QuillClubTabVisualAsset& asset) {
    if (!asset.IsImage(true)) return place->Setup(false, asset.GetVideoLocalPath(true).string(), nullptr, "");
    // The link is read now and kept in the callback, which may run after the reference to the
    // asset has ended.
    WhenLoaded(asset, [place, link = asset.GetClickURL(true)](auto picture) { place->Setup(true, "", std::move(picture), link); });
  };
  show(topContent, assets.TopBanner());
  show(middleContent, assets.MidBanner());
  WhenLoaded(assets.BenefitsBanner(), [this, link = assets.BenefitsBanner().GetClickURL(true)](auto picture) {
    benefitsImage->Setup(std::move(picture), link, false);
  });
}

// Who has left the page meanwhile needs no picture.
void QuillclubTab::WhenLoaded(const Assets::QuillClubTabVisualAsset& asset, std::function<void(std::shared_ptr<engine::Texture>)> show) {
  // A late picture would otherwise fill a place that OnDisabled has already disposed of.
  Assets::SubscriptionAssetLoader::LoadTextureAsync(asset.GetVideoLocalPath(true),
                                                    [self = engine::Ref<QuillclubTab>(this), show = std::move(show)](auto picture) {
                                                      if (self && self->IsRunning()) show(std::move(picture));
                                                    });
}

void QuillclubTab::OnFrame() {
  // With the floor at 1.525, an upright screen of 1.33 shows the picture and one of 1.78 hides it.
  if (SubscriptionRoot::PortraitMode)
    benefitsImage->object().SetActive(SubscriptionRoot::ScreenAspectRatio() <= benefitsImageAppearAspectFloor);
}

void QuillclubTab::OnDisabled() {
  SubscriptionDataConfig::SubscriptionEnabledChanged.Remove(enabledChanged_);
  topContent->Dispose();
  middleContent->Dispose();
  benefitsImage->Dispose();
  // This check comes last, so that a page without a scroll view still gives its pictures back.
  if (!rootScrollRect || !rootScrollRect->content) return;
  rootScrollRect->StopMoving();
  rootScrollRect->content->Rectangle()->SetPosition({0, 0});
}

void QuillclubTabBenefits::OnFirstRun() {
  const std::string key = SubscriptionRoot::PortraitMode ? "quillclub_tab_benefit_portrait" : "quillclub_tab_benefit";
  constexpr std::size_t kTexts = 6;
  // Keys count from 1: the first point reads "quillclub_tab_benefit1". Points after the sixth take
  // the first text again.
  for (std::size_t i = 0; i < points.size(); ++i)
    if (points[i])
      points[i]->Setup(Localization::WithoutEscapes(
          Localization::SubscriptionLocalizationManager::GetUIValue(key + std::to_string(i < kTexts ? i + 1 : 1))));
}

}  // namespace Quillon::Subscription::UI
