#pragma once
// IronSourceWrapper: the adapter of a mediation library, which asks many networks for one ad. It tells what an impression earned shortly
// after the ad has opened, and of a reward shortly after the ad has closed; both are waited for.

#include "kit/ads/adapters/sdk_ad_service.h"

namespace Quillon {

class IronSourceWrapper : public SdkAdService {
 public:
  static constexpr const char* SDK = "IronSource";
  static constexpr int WAIT_ITERATION_LIMIT = 3;  // frames

  IronSourceWrapper() : SdkAdService(SERVICE_IRONSOURCE, SDK, Debug::ServiceName::IronSourceMediation, "IronSource Mediation: ") {}
  void SetData(const AppConfigAdNetwork& data) override;
  void OnApplicationPause(bool paused) override { Call("onApplicationPause", {paused}); }
  void Init() override;
  bool LoadAd(AdData& ad, const AdPreferences* preferences) override;
  void HideBannerAd() override;
  bool ShowAd(AdData& ad) override;
  void Update() override;

 private:
  struct Format;  // what covers the game: interstitials and rewarded videos
  static const Format* FindFormat(const std::string& type);
  void PassPrivacy();
  void UpdateUserSegment();
  void ListenToInterstitials();
  void ListenToVideos();
  void ListenToBanners();
  void ListenToImpressions();
  bool LoadBanner(AdData& ad, const AdPreferences& preferences);
  void TrackAdShow(const std::string& type);
  void EmptyIfGone(const std::string& type);

  std::string APP_KEY, last_shown_ad_type;
  bool completed = false, wait_for_reward = false, impression_success_event_called = false;
  int iteration_count = 0;
  std::optional<ImpressionData> current_impression_data;
  engine::Ref<AdData> lastInterstitialLoad, lastRewardedLoad;
};

}  // namespace Quillon
