// The console's tabs about ads: "Ads" has a row for each that can be loaded, "Stats" the timers and counters.

#include "kit/ads/core/ad_services.h"
#include "kit/core/ad_tracking.h"
#include "kit/core/app_config.h"
#include "kit/core/console.h"
#include "kit/core/privacy_settings.h"
#include "kit/core/saved_data.h"
#include "tools/console/debug_console.h"

namespace Quillon::Utils::Debug::Console {
namespace {

const engine::Color kGreen = engine::Color::FromHex("#9be28a"), kAmber = engine::Color::FromHex("#ffe58a"),
                    kCoral = engine::Color::FromHex("#ff9aa0");

// --- Ads ----------------------------------------------------------------------------------------

std::string last_ad_info;

// "" once there are ads to be shown.
std::string WhatIsMissing() {
  // A state not named here, such as STATE_LOADED, goes on to the ad services below.
  switch (AppConfig::state) {
    case AppConfig::STATE_LOADING: return "Loading AppConfig...";
    case AppConfig::STATE_FAILED: return "Failed to load AppConfig.";
    case AppConfig::STATE_DISABLED: return "AppConfig is disabled.";
  }
  if (AdServices::state == AdServices::STATE_DISABLED) return "Ad services are disabled.";
  // Relies on the order of the states: whatever lies below STATE_ENABLED counts as still loading.
  // That is why STATE_DISABLED is asked for first.
  return AdServices::state < AdServices::STATE_ENABLED ? "Loading ad services" : "";
}

std::string TitleOf(const AdData& ad) {
  const bool isLimited = ad.max_attempts >= 0;
  // A negative attempt counts as none made: with 3 allowed, attempt -1 leaves 3 and attempt 1
  // leaves 2.
  const int left = ad.max_attempts - std::max(ad.attempt, 0);
  // Stays like this only for an empty ad whose limited attempts are used up. An empty ad that may
  // still load shows its timeout, and one that is loading or loaded shows 0.00s.
  std::string next = "next session";
  if (ad.state != AdData::STATE_EMPTY) next = "0.00s";
  else if (!isLimited || left > 0) next = engine::Format("{0:0.##}s", ad.preload_timeout);
  // Without a limit both numbers read "unlimited". What `left` holds then means nothing: a maximum
  // of -1 after 2 attempts would give -3.
  const auto number = [&](int value) { return isLimited ? std::to_string(value) : "unlimited"; };
  return ad.ad_service->title + ", type: " + ad.type + ", max load attempts: " + number(ad.max_attempts) + ", loads left: " + number(left) +
         ", next load: " + next + ".";
}

// Past the draw among all ads for a place.
void ShowAd(AdData& ad) {
  // Needs an ad with a service. The button that calls this is allowed only while isThere holds.
  AdService& service = *ad.ad_service;
  // The active service and its location are noted only after the service has accepted the ad, so a
  // refusal leaves both as they were.
  if (ad.state != AdData::STATE_LOADED || !service.ShowAd(ad)) return;
  AdServices::active_service = service;
  service.location_showing = ad.ad_location;
}

void AddAd(Page& page, const engine::Ref<AdData>& ad) {
  const auto isThere = [ad] { return ad && ad->ad_service; };  // a new configuration brings others
  // Asks isThere first, so the service is never reached through an ad that has gone. The rows can
  // still be on the page for a while after that.
  const auto isOn = [=] { return isThere() && ad->ad_service->state == AdService::STATE_ENABLED; };
  page.Text([=] { return isThere() ? TitleOf(*ad) : ""; });
  // The first button shows the ad's state in word and colour and plays the ad when tapped. The
  // second turns the whole service on or off, so it changes every row whose ad belongs to the same
  // service.
  page.Buttons({{[=] {
                   static constexpr const char* kStates[] = {"Empty", "Loading", "Loaded"};
                   return kStates[ad ? ad->state : AdData::STATE_EMPTY];
                 },
                 [=] { ShowAd(*ad); }, isThere,
                 [=] {
                   const int state = ad ? ad->state : AdData::STATE_EMPTY;
                   return state == AdData::STATE_LOADED ? kGreen : state == AdData::STATE_LOADING ? kAmber : engine::Color();
                 }},
                {[=] { return isOn() ? "Disable" : "Enable"; },
                 [=] { ad->ad_service->state = isOn() ? AdService::STATE_DISABLED : AdService::STATE_ENABLED; }, isThere,
                 [=] { return isOn() ? engine::Color() : kCoral; }}});
}

void FillAds(Page& page) {
  // Rows are made anew when the obstacle, the last ad's text or the number of ads changes. A
  // change in a single ad needs no new rows, since its title and buttons are read in every frame.
  page.RefillWhen([] { return WhatIsMissing() + last_ad_info + std::to_string(AdServices::unique_ads.size()); });
  // Placed before the check for what is missing, so the last ad's result can be read even while
  // there are no ads to list.
  if (!last_ad_info.empty()) page.Text(last_ad_info);
  if (const std::string missing = WhatIsMissing(); !missing.empty()) return page.Text(missing);
  page.Text([] {
    return engine::Format("Age over kids protection limit: {0}\nConsent to collect data: {1}",
                          PrivacySettings::age_over_kids_protection_limit, PrivacySettings::consent_to_collect_data);
  });
  for (const auto& ad : AdServices::unique_ads)
    if (ad->ad_service && ad->ad_service->service_id != AdService::SERVICE_NO_FILL) AddAd(page, ad.get());
}

// Only stores the text. The page notices the difference through RefillWhen and puts it on top.
void UpdateLastAdInfo(const std::string& network, const std::string& type, bool reward_given) {
  last_ad_info = engine::Format("Last completed ad info:\nAd network: {0}\nAd type: {1}\nReward given: {2}\n", network, type, reward_given);
}

// --- Stats --------------------------------------------------------------------------------------

bool shortened_timers = false;

void SetInterstitialTimer() {
  shortened_timers = !shortened_timers;
  // The former values aren't kept anywhere here, so restoring means going back to the loading
  // state rather than writing them back.
  if (!shortened_timers) return void(AdServices::state = AdServices::STATE_LOADING_CONFIG);  // sets all up anew
  // Both delays become 1 and both timeouts 5, before the test ads are set up.
  AdServices::next_ad_delay = AdServices::forced_location_delay = 1;
  AdServices::forced_ads_timeout = AdServices::forced_location_branch_end_timeout = 5;
  AdServices::SetupTestAds();
}

void AddStat(Page& page, const std::string& title, std::function<std::string()> value) {
  page.Text([title, value = std::move(value)] {
    // `value` is called only when the configuration is loaded and the services are enabled. Until
    // then each row keeps its title and says that they aren't ready.
    const bool isReady = AppConfig::state == AppConfig::STATE_LOADED && AdServices::state >= AdServices::STATE_ENABLED;
    return title + ": " + (isReady ? value() : "AdServices Not Initialized");
  });
}
// Zero counts as ready, and so does a timer that has run below it.
std::string Seconds(double left) { return left > 0 ? engine::Format("{0:.##}", left) : "Ready To Show"; }

void FillStats(Page& page) {
  AddStat(page, "Forced Ads Timeout", [] { return Seconds(AdServices::forced_ads_timeout); });
  AddStat(page, "Forced Ads Branch End Timeout", [] { return Seconds(AdServices::forced_location_branch_end_timeout); });
  AddStat(page, "Interstitials Shown", [] { return std::to_string(AdsShown::interstitials_shown); });
  AddStat(page, "Interstitial Videos Shown", [] { return std::to_string(AdsShown::interstitial_videos_shown); });
  AddStat(page, "Rewarded Videos Shown", [] { return std::to_string(AdsShown::rewarded_videos_shown); });
  AddStat(page, "Total Ads Shown", [] { return std::to_string(AdsShown::total_shown); });
  // The label is a function, so it changes with the flag without a refill.
  page.Button([] { return shortened_timers ? "Restore Timers" : "Shorten Timers"; }, SetInterstitialTimer);
}

// The tabs are joined by &&, so "Stats" is added only if adding "Ads" returned true. The leading
// :: is needed because plain Console means the namespace around this code. The answer is bound to
// the console's instance, which must exist when `start` runs.
[[maybe_unused]] const bool areAdsKnown =
    DebugConsole::AddDefaultTab(
        {.order = 10,
         .name = "Ads",
         .fill = FillAds,
         .start = [] { ::Quillon::Console::UpdateLastAdInfo.Answer(*DebugConsole::instance, UpdateLastAdInfo); }}) &&
    DebugConsole::AddDefaultTab({.order = 40, .name = "Stats", .fill = FillStats});

}  // namespace
}  // namespace Quillon::Utils::Debug::Console
