#pragma once
// SuperAwesomeWrapper: the adapter of an ad network for children that knows its ads by numbers. An ad's key lists one or more, with ";"
// between: any of them is loaded, and the first that is there is shown.

#include "kit/ads/adapters/sdk_ad_service.h"

namespace Quillon {

class SuperAwesomeWrapper : public SdkAdService {
 public:
  static constexpr const char* SDK = "tv.superawesome.sdk.publisher.AwesomeAds";
  enum SAEvent {
    adLoaded = 0,
    adEmpty = 1,
    adFailedToLoad = 2,
    adAlreadyLoaded = 3,
    adShown = 4,
    adFailedToShow = 5,
    adClicked = 6,
    adEnded = 7,
    adClosed = 8
  };

  SuperAwesomeWrapper() : SdkAdService(SERVICE_SUPER_AWESOME, SDK, Debug::ServiceName::SuperAwesome, "SuperAwesome: ") {}
  void SetData(const AppConfigAdNetwork& data) override;
  void Init() override;
  bool LoadAd(AdData& ad, const AdPreferences* preferences) override;
  bool ShowAd(AdData& ad) override;

 private:
  static std::vector<long long> Placements(const AdData& ad);
  long long SelectKeyForLoad(const AdData& ad) const;
  long long SelectKeyForShow(const AdData& ad);
  void TakeEvent(const std::string& type, long long placement, int event);
  void TakeLoaded(const std::string& type);
  void TakeShown(const std::string& type);
  void TakeClosed(const std::string& type);
  void ReportPlacement(long long placement, const std::optional<std::string>& fail_reason = {});

  bool completed = false;  // the ad on the screen was watched to its end
  std::string app_key;     // without one there are no ads
};

}  // namespace Quillon
