/*
 * Moves an ad between empty, loading and loaded, and sets preload_timeout, which
 * AdServices::PreloadAds counts down to tell when to give up or load again. SetStartedLoading has
 * to come first, since SetLoaded and SetEmpty measure load_time from its load_start. The failures
 * counted in attempt lengthen the wait, and a load clears them.
 */
#include "kit/ads/core/ad_data.h"

#include "kit/ads/core/ad_location.h"
#include "kit/ads/core/ad_service.h"
#include "kit/core/time_utils.h"

namespace Quillon {

constexpr double kLongestLoad = 10;  // seconds

AdData::AdData(int ad_network_id, std::string key, std::string key_no_comp, std::string type, AdLocation* ad_location)
    : ad_location(ad_location),
      ad_network_id(ad_network_id),
      key(std::move(key)),
      key_no_comp(std::move(key_no_comp)),
      type(std::move(type)) {}

void AdData::SetAdService(AdService& service) {
  ad_service = service;
  SetMaxAttempts();
}
void AdData::SetMaxAttempts() {
  // Needs ad_service, so SetAdService sets that first. A type not listed here keeps its
  // max_attempts, which starts at -1.
  if (type == TYPE_INTERSTITIAL) max_attempts = ad_service->max_interstitial_attempts;
  else if (type == TYPE_INTERSTITIAL_VIDEO) max_attempts = ad_service->max_interstitial_video_attempts;
  else if (type == TYPE_VIDEO) max_attempts = ad_service->max_rewarded_video_attempts;
  else if (type == TYPE_PANEL) max_attempts = ad_service->max_panel_attempts;
  else if (type == TYPE_BANNER) max_attempts = ad_service->max_banner_attempts;
  else if (type == TYPE_IN_GAME) max_attempts = ad_service->max_in_game_attempts;
}

int AdData::MillisecondsSinceStart() const { return static_cast<int>((Utils::TimeUtils::real_time() - load_start) * 1000); }
void AdData::SetStartedLoading() {
  state = STATE_LOADING;
  preload_timeout = kLongestLoad;
  load_start = Utils::TimeUtils::real_time();
}
void AdData::SetLoaded() {
  state = STATE_LOADED;
  attempt = -1;
  load_time = MillisecondsSinceStart();
}
void AdData::SetEmpty() {
  state = STATE_EMPTY;
  // An ad used after a load goes from -1 to 0 and waits 0 seconds; failures in a row wait 3, 6, 12
  // and so on.
  preload_timeout = GetTimeoutLenght(++attempt);
  load_time = MillisecondsSinceStart();
}
int AdData::GetTimeoutLenght(int iteration) {
  constexpr int kMostDoublings = 24;  // most of a year: it never comes to that
  return iteration <= 0 ? 0 : DEFAULT_TIMEOUT_LENGHT << std::min(iteration - 1, kMostDoublings);
}

}  // namespace Quillon
