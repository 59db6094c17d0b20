#pragma once
// AdService: base of the adapters, one for each ad network. It holds what the ad services read of every network, and gives the adapters
// their common work: telling how loads went, beginning and ending a show, counting and reporting.
//
// A show that hasn't ended after five seconds of frames counts as watched: on a phone the ad stops the frames while it is open.

#include <functional>
#include <string>
#include <vector>

#include "kit/ads/core/ad_location.h"
#include "kit/core/ad_tracking.h"
#include "kit/core/app_config_data.h"

namespace Quillon {

class AdService : public engine::Tracked {
 public:
  static constexpr int STATE_DISABLED = 0, STATE_ENABLED = 1, STATE_SHOWING_AD = 2;
  // As in the app's configuration.
  enum Network {
    SERVICE_CHARTBOOST = 1,
    SERVICE_INMOBI = 2,
    SERVICE_SUPER_AWESOME = 3,
    SERVICE_KIDOZ = 4,
    SERVICE_AD_MOB = 5,
    SERVICE_APP_LOVIN = 6,
    SERVICE_IRONSOURCE = 7,
    SERVICE_QUILLADS = 17,  // the maker's own
    SERVICE_NO_FILL = 28,
    SERVICE_TEST_ADS = 100
  };
  static constexpr const char *EVENT_INITIALIZED = "initialized", *EVENT_REQUEST = "request", *EVENT_LOADED = "load", *EVENT_SHOW = "show",
                              *EVENT_CLICK = "click", *EVENT_FINISHED = "finished";
  static constexpr float AD_FAILED_TIMEOUT_ANDROID = 5;  // seconds

  explicit AdService(int service_id);

  int state = STATE_DISABLED;
  std::string title;
  const int service_id;
  std::vector<engine::Ref<AdData>> ads;
  engine::Ref<AdLocation> location_showing;
  engine::Ref<AdData> ad_showing;
  bool ad_started = false;    // it really opened
  bool ad_completed = false;  // how the last show ended
  float ad_failed_timeout = AD_FAILED_TIMEOUT_ANDROID;
  // -1 = no limit
  int max_interstitial_attempts = 0, max_interstitial_video_attempts = 0, max_rewarded_video_attempts = 0, max_panel_attempts = 0,
      max_banner_attempts = 0, max_in_game_attempts = 0;
  bool test_mode = false;
  double ad_show_start = 0;
  std::optional<AppConfigAdImpressionRate> ad_impression_rate;

  virtual void SetData(const AppConfigAdNetwork& data);
  virtual void LogSDKVersions() {}
  virtual void OnApplicationPause(bool paused) {}
  virtual std::vector<std::string> GetVersions() { return {}; }
  virtual void Init() {}
  virtual bool LoadAd(AdData& ad, const AdPreferences* preferences) { return true; }
  virtual void HidePanelAd(bool show_animation) {}
  virtual void HideBannerAd() {}
  virtual bool ShowAd(AdData& ad);
  virtual bool ShowInGameAd(AdData& ad, const AdShowParameters& parameters) { return ShowAd(ad), true; }
  virtual void OnAddInGameAdUnit(InGameAdUnit& unit) {}
  virtual void OnRemoveInGameAdUnit(InGameAdUnit& unit) {}
  virtual void Update();
  virtual void EndLostShow() { AdCompleted(false); }  // nobody has told the end of an ad for far too long

  // Of all this service's ads of one type, or only those with the key.
  void SetAdLoaded(const std::string* key, const std::string& type);
  void SetAdCached(const std::string* key, const std::string& type);
  void SetAdEmpty(const std::string* key, const std::string& type);
  void SetAdFailedToLoad(const std::string* key, const std::string& type) { SetAdEmpty(key, type); }
  int GetAdState(const std::string* key, const std::string& type) const;  // of the first; -1 = there is none

  void AdStarted() { ad_started = true; }
  void AdCompleted(bool completed);
  bool CanShowAd(const AdData&) const { return state == STATE_ENABLED; }
  static void UpdateSessionAdStats(const std::string& event_type, const std::string& ad_type);
  void SetAdImpressionRate(std::optional<AppConfigAdImpressionRate> rate) { ad_impression_rate = std::move(rate); }
  std::optional<double> TryGetImpressionRate(const std::string& ad_type) const;

  // Everything that happens to an ad is told here.
  void TrackEvent(const std::string& event_type, const AdLocation* location, const std::string& ad_type,
                  const ImpressionData* data = nullptr, bool track_to_third_parties = true);

 protected:
  // The game goes on when a network's library fails.
  static bool TryTo(const char* what, const std::function<bool()>& act);
  void ReportLoad(const AdData* ad, const std::optional<std::string>& fail_reason = {}) const;
  std::optional<ImpressionData> MakeImpression(const std::string& platform, const std::string& ad_type) const;  // when its worth is known
  // Something happened to the ad that was shown last.
  void Track(const char* event, const std::string& type, const std::optional<ImpressionData>& data = {}, bool toThirdParties = true) {
    TrackEvent(event, location_showing.get(), type, data ? &*data : nullptr, toThirdParties);
  }

 private:
  void EachAd(const std::string* key, const std::string& type, void (AdData::*change)());
};

}  // namespace Quillon
