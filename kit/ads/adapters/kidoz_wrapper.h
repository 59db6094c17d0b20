#pragma once
// KidozWrapper: the adapter of an ad network for children.

#include "kit/ads/adapters/sdk_ad_service.h"

namespace Quillon {

class KidozWrapper : public SdkAdService {
 public:
  static constexpr const char* SDK = "KidozSDK.Kidoz";

  KidozWrapper() : SdkAdService(SERVICE_KIDOZ, SDK, Debug::ServiceName::Kidoz, "Kidoz: ") {}
  void SetData(const AppConfigAdNetwork& data) override;
  void Init() override;
  bool LoadAd(AdData& ad, const AdPreferences* preferences) override;
  bool ShowAd(AdData& ad) override;

 private:
  struct Format;
  static const std::vector<Format>& Formats();
  static const Format* FindFormat(const std::string& type);
  void ListenTo(const Format& format);

  bool completed = false;  // the ad on the screen was watched to its end
  std::string dev_id, token;
  engine::Ref<AdData> lastInterstitialLoad, lastRewardedLoad;
};

}  // namespace Quillon
