#include "kit/club/media/quillclub_tab_assets.h"

#include "engine/net/address.h"
#include "kit/club/media/subscription_asset_loader.h"
#include "kit/club/media/subscription_assets.h"
#include "kit/club/subscription_root.h"

namespace Quillon::Subscription::Assets {

bool QuillClubTabVisualAsset::IsLoading() const {
  return SubscriptionAssetLoader::IsLoading(default_asset) || SubscriptionAssetLoader::IsLoading(subscribed_asset);
}
bool QuillClubTabVisualAsset::IsImage(bool isSubscribed) const {
  return (HasOwnFor(isSubscribed) ? subscribed_type : default_type) == "image";
}
std::filesystem::path QuillClubTabVisualAsset::GetVideoLocalPath(bool isSubscribed) const {
  return SubscriptionAssets::GetHighestVersionFilePath(HasOwnFor(isSubscribed) ? subscribed_asset : default_asset,
                                                       SubscriptionAssets::QuillclubPath());
}
std::shared_ptr<engine::Texture> QuillClubTabVisualAsset::GetImage(bool isSubscribed) const {
  return SubscriptionAssetLoader::LoadTexture(GetVideoLocalPath(isSubscribed));
}

bool QuillClubTabButtonAsset::DefaultURLValid() const { return engine::IsWebAddress(default_url); }
bool QuillClubTabButtonAsset::SubscribedURLValid() const { return engine::IsWebAddress(subscribed_url); }

static const QuillClubTabVisualAsset& ForScreen(const QuillClubTabVisualAssetSizeType& sizes) {
  return SubscriptionRoot::TabletMode ? sizes.tablet : sizes.mobile;
}
const QuillClubTabOrientation& QuillClubTabAssets::orientation() const { return SubscriptionRoot::PortraitMode ? portrait : landscape; }
const QuillClubTabVisualAsset& QuillClubTabAssets::TopBanner() const { return ForScreen(orientation().top_banner); }
const QuillClubTabVisualAsset& QuillClubTabAssets::MidBanner() const { return ForScreen(orientation().mid_banner); }
const QuillClubTabVisualAsset& QuillClubTabAssets::BenefitsBanner() const { return ForScreen(orientation().benefits_banner); }
bool QuillClubTabAssets::Loading() const { return TopBanner().IsLoading() || MidBanner().IsLoading() || BenefitsBanner().IsLoading(); }

}  // namespace Quillon::Subscription::Assets
