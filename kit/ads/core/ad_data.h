#pragma once
// AdData: one ad that a network can load, and how its loading goes: ten seconds for a load, and after each failure a wait twice as long as
// the one before. Several places of the app may share one.

#include <string>

#include "engine/base/ref.h"

namespace Quillon {

class AdService;
struct AdLocation;
class InGameAdUnit;

class AdData : public engine::Tracked {
 public:
  static constexpr int STATE_EMPTY = 0, STATE_LOADING = 1, STATE_LOADED = 2;
  static constexpr int DEFAULT_TIMEOUT_LENGHT = 3;  // seconds
  static constexpr const char *TYPE_INTERSTITIAL = "interstitial", *TYPE_INTERSTITIAL_VIDEO = "interstitial_video", *TYPE_STATIC = "static",
                              *TYPE_VIDEO = "video",  // rewarded
                                  *TYPE_BANNER = "banner", *TYPE_MORE_APPS = "more_apps", *TYPE_PANEL = "panel",
                              *TYPE_PLAYABLE = "playable", *TYPE_IN_GAME = "in_game";

  AdData(int ad_network_id, std::string key, std::string key_no_comp, std::string type, AdLocation* ad_location);

  engine::Ref<AdLocation> ad_location;  // it was last bound to or shown for
  engine::Ref<AdService> ad_service;
  int ad_network_id;
  int state = STATE_EMPTY;
  bool is_ad_cached = false;     // the network keeps it ready: it can be shown in any state
  double preload_timeout = 0;    // seconds left to load, or to wait before the next load
  int load_time = 0;             // milliseconds that the last load took
  std::string key, key_no_comp;  // the second is for players over the age limit of children's protection
  std::string type;
  int max_attempts = -1;  // -1 = no limit
  int attempt = 0;        // failed ones; -1 after a load
  double load_start = 0;

  void SetAdService(AdService& service);
  void SetMaxAttempts();
  void SetStartedLoading();
  void SetLoaded();
  void SetCached() { is_ad_cached = true; }
  void SetEmpty();  // used, failed or too late
  void SetFailedToLoad() { SetEmpty(); }
  static int GetTimeoutLenght(int iteration);  // seconds
  bool CanLoadAd() const { return max_attempts < 0 || attempt < max_attempts; }
  bool IsReady() const { return state == STATE_LOADED || is_ad_cached; }
  void UpdateAdLocation(AdLocation* location) { ad_location = location; }

 private:
  int MillisecondsSinceStart() const;
};

struct AdPreferences {
  enum class BannerSize { SMALL = 0, LARGE = 1, SMART = 2 };
  enum class BannerPosition { TOP = 0, BOTTOM = 1 };
  BannerSize banner_size = BannerSize::SMALL;
  BannerPosition banner_position = BannerPosition::TOP;
};

struct AdShowParameters {
  engine::Ref<InGameAdUnit> in_game_ad_unit;
};

}  // namespace Quillon
