/*
 * Keeps the books of one ad network: its ads, its limits and the ad being shown. ShowAd records
 * the ad and starts the countdown, Update runs it down, and AdCompleted goes back to
 * STATE_ENABLED, which is how AdServices::Update learns that the show is over. Neither ShowAd nor
 * AdStarted sets STATE_SHOWING_AD: an adapter has to, or the show counts as ended at the next
 * update.
 */
#include "kit/ads/core/ad_service.h"

#include "kit/ads/core/ad_services.h"
#include "kit/core/app_config.h"
#include "kit/core/console.h"
#include "kit/core/quill_pulse_listener.h"
#include "kit/core/time_utils.h"

namespace Quillon {

using Utils::TimeUtils;

AdService::AdService(int service_id) : service_id(service_id) {
  // The lambda calls the virtual method when the event comes, so an adapter's override runs
  // although it's the base that subscribes.
  AdServices::OnAddInGameAdUnit.Add(*this, [this](InGameAdUnit& unit) { OnAddInGameAdUnit(unit); });
  AdServices::OnRemoveInGameAdUnit.Add(*this, [this](InGameAdUnit& unit) { OnRemoveInGameAdUnit(unit); });
}

void AdService::SetData(const AppConfigAdNetwork& data) {
  // Has to come before AdData::SetAdService, which copies the limits to the ad. Until then they
  // are 0, and a new ad with its attempt of 0 isn't below that, so it wouldn't be loaded.
  title = data.title;
  max_interstitial_attempts = data.settings.max_interstitial_attempts;
  max_interstitial_video_attempts = data.settings.max_interstitial_video_attempts;
  max_rewarded_video_attempts = data.settings.max_rewarded_video_attempts;
  max_panel_attempts = data.settings.max_panel_attempts;
  max_banner_attempts = data.settings.max_banner_attempts;
  max_in_game_attempts = data.settings.max_in_game_attempts;
  test_mode = data.settings.test_mode > 0;
}

// --- its ads ------------------------------------------------------------------------------------

static bool IsMeant(const AdData* ad, const std::string* key, const std::string& type) {
  return ad && ad->type == type && (!key || ad->key == *key);
}
void AdService::EachAd(const std::string* key, const std::string& type, void (AdData::*change)()) {
  // Changes all ads that match, not just the first, and each counts a failure in its own attempt.
  for (const auto& ad : ads)
    if (IsMeant(ad.get(), key, type)) (*ad.*change)();
}
void AdService::SetAdLoaded(const std::string* key, const std::string& type) { EachAd(key, type, &AdData::SetLoaded); }
void AdService::SetAdCached(const std::string* key, const std::string& type) { EachAd(key, type, &AdData::SetCached); }
void AdService::SetAdEmpty(const std::string* key, const std::string& type) { EachAd(key, type, &AdData::SetEmpty); }

int AdService::GetAdState(const std::string* key, const std::string& type) const {
  for (const auto& ad : ads)
    if (IsMeant(ad.get(), key, type)) return ad->state;
  return -1;
}

// --- for adapters -------------------------------------------------------------------------------

bool AdService::TryTo(const char* what, const std::function<bool()>& act) {
  // An exception and a plain false look the same to the caller; only the log tells them apart.
  try {
    return act();
  } catch (const std::exception& error) {
    engine::Log::Error(std::string(what) + " exception: " + error.what());
    return false;
  }
}
void AdService::ReportLoad(const AdData* ad, const std::optional<std::string>& fail_reason) const {
  // Belongs after SetLoaded or SetEmpty, which set the load_time, state and attempt sent here;
  // after a success attempt is -1.
  if (ad) QuillPulseListener::TrackAdLoaded(ad->load_time, ad->state == AdData::STATE_LOADED, fail_reason, ad->attempt, title, ad->type);
}
std::optional<ImpressionData> AdService::MakeImpression(const std::string& platform, const std::string& ad_type) const {
  const auto rate = TryGetImpressionRate(ad_type);
  if (!rate) return std::nullopt;
  return ImpressionData{.ad_platform = platform, .ad_format = ad_type, .currency = "USD", .value = *rate};
}

// --- a show -------------------------------------------------------------------------------------

bool AdService::ShowAd(AdData& ad) {
  ad_failed_timeout = AD_FAILED_TIMEOUT_ANDROID;
  ad_showing = ad;
  ad_show_start = TimeUtils::real_time();
  // Kept apart from the ad, so that Track still names the right place if the ad is bound to
  // another one later.
  location_showing = ad.ad_location;
  return true;
}
void AdService::Update() {
  if (state != STATE_SHOWING_AD) return;
  ad_failed_timeout -= TimeUtils::capped_unscaled_delta_time();
  if (ad_failed_timeout <= 0) AdCompleted(true);
}
// Whoever has watched for long enough has earned the reward, whatever the network says.
void AdService::AdCompleted(bool completed) {
  // Real time, unlike the countdown in Update, also covers the time in which the ad holds up the
  // frames. With an ad_reward_time of 20, an ad closed after 25 seconds is completed even if the
  // argument is false; without settings only the argument counts.
  const double seconds = TimeUtils::real_time() - ad_show_start;
  state = STATE_ENABLED;
  ad_completed = completed || (AppConfig::settings && seconds > AppConfig::settings->ad_reward_time);
  if (!title.empty() && ad_showing && !ad_showing->type.empty()) Console::UpdateLastAdInfo(title, ad_showing->type, ad_completed);
}

void AdService::UpdateSessionAdStats(const std::string& event_type, const std::string& ad_type) {
  if (event_type != EVENT_SHOW) return;
  // Playable and in-game ads stay out of total_shown; types not listed, such as banners, aren't
  // counted at all.
  if (ad_type == AdData::TYPE_PLAYABLE) ++AdsShown::playables_shown;
  else if (ad_type == AdData::TYPE_IN_GAME) ++AdsShown::in_game_ads_shown;
  else if (ad_type == AdData::TYPE_INTERSTITIAL) ++AdsShown::interstitials_shown, ++AdsShown::total_shown;
  else if (ad_type == AdData::TYPE_INTERSTITIAL_VIDEO) ++AdsShown::interstitial_videos_shown, ++AdsShown::total_shown;
  else if (ad_type == AdData::TYPE_VIDEO) ++AdsShown::rewarded_videos_shown, ++AdsShown::total_shown;
}

std::optional<double> AdService::TryGetImpressionRate(const std::string& ad_type) const {
  using Rate = AppConfigAdImpressionRate;
  // In-game ads aren't in the table, so they have no rate and MakeImpression gives nothing for
  // them. A new type needs an entry here before its impressions carry a value.
  static const std::map<std::string, double Rate::*> rates = {{AdData::TYPE_INTERSTITIAL, &Rate::interstitial},
                                                              {AdData::TYPE_INTERSTITIAL_VIDEO, &Rate::interstitial_video},
                                                              {AdData::TYPE_STATIC, &Rate::static_},
                                                              {AdData::TYPE_VIDEO, &Rate::video},
                                                              {AdData::TYPE_BANNER, &Rate::banner},
                                                              {AdData::TYPE_MORE_APPS, &Rate::more_apps},
                                                              {AdData::TYPE_PANEL, &Rate::panel},
                                                              {AdData::TYPE_PLAYABLE, &Rate::playable}};
  const auto at = rates.find(ad_type);
  if (!ad_impression_rate || at == rates.end()) return std::nullopt;
  return *ad_impression_rate.*at->second;
}

}  // namespace Quillon
