#pragma once
// QuillClubTabAssets: what the club's own tab shows: three banners and a button. There is a layout for each way to hold the device, a banner
// for phones and for tablets, and each has a side for guests and one for members. SubscriptionAssets fetches the files.

#include <filesystem>
#include <memory>
#include <string>

#include "engine/base/fields.h"
#include "engine/draw/texture.h"

namespace Quillon::Subscription::Assets {

struct QuillClubTabVisualAsset {
  std::string default_asset, default_type, default_url;           // file, "image" or a video, where a tap leads
  std::string subscribed_asset, subscribed_type, subscribed_url;  // for members; an empty one is as for guests
  FIELDS(default_asset, default_type, default_url, subscribed_asset, subscribed_type, subscribed_url)

  bool IsLoading() const;
  bool IsImage(bool isSubscribed) const;
  std::shared_ptr<engine::Texture> GetImage(bool isSubscribed) const;  // a new one each time; none without a file
  std::filesystem::path GetVideoLocalPath(bool isSubscribed) const;
  const std::string& GetClickURL(bool isSubscribed) const { return isSubscribed && !subscribed_url.empty() ? subscribed_url : default_url; }

 private:
  bool HasOwnFor(bool isSubscribed) const { return isSubscribed && !subscribed_asset.empty(); }
};
struct QuillClubTabVisualAssetSizeType {
  QuillClubTabVisualAsset mobile, tablet;
  FIELDS(mobile, tablet)
};

struct QuillClubTabButtonAsset {
  std::string default_url, subscribed_url;
  FIELDS(default_url, subscribed_url)
  bool DefaultURLValid() const;
  bool SubscribedURLValid() const;
};

struct QuillClubTabOrientation {
  QuillClubTabVisualAssetSizeType top_banner, mid_banner, benefits_banner;
  QuillClubTabButtonAsset choose_all_games_button;
  FIELDS(top_banner, mid_banner, benefits_banner, choose_all_games_button)
};

struct QuillClubTabAssets {
  QuillClubTabOrientation landscape, portrait;
  FIELDS(landscape, portrait)

  // For this screen.
  const QuillClubTabOrientation& orientation() const;
  const QuillClubTabVisualAsset& TopBanner() const;
  const QuillClubTabVisualAsset& MidBanner() const;
  const QuillClubTabVisualAsset& BenefitsBanner() const;
  const QuillClubTabButtonAsset& ChooseAllGamesButton() const { return orientation().choose_all_games_button; }
  bool Loading() const;
};

}  // namespace Quillon::Subscription::Assets
