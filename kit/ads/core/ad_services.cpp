/*
 * Runs the ads of the whole app from one Update in each frame, steered by state. After Init it
 * waits for the configuration, and for the privacy settings if they are asked for, then loads ads
 * while enabled and watches active_service during a show. When that service leaves
 * STATE_SHOWING_AD, EndShow takes over its result, starts the wait before the next forced ad and
 * calls whoever waited.
 */
#include "kit/ads/core/ad_services.h"

#include "engine/base/stages.h"
#include "kit/ads/core/in_game_ad_unit.h"
#include "kit/core/app_config.h"
#include "kit/core/privacy_settings.h"
#include "kit/core/quillon.h"
#include "kit/core/subscription_facade.h"
#include "kit/core/time_utils.h"

namespace Quillon {

constexpr double kLongestShow = 60;  // seconds

static std::vector<std::function<std::shared_ptr<AdService>()>>& Adapters() {
  // Made on first use, so Register works from static initialisers of other files, whatever their
  // order.
  static std::vector<std::function<std::shared_ptr<AdService>()>> adapters;
  return adapters;
}
bool AdServices::Register(std::function<std::shared_ptr<AdService>()> make) { return Adapters().push_back(std::move(make)), true; }

void AdServices::Init() {
  forced_ads_timeout = forced_location_branch_end_timeout = 0;
  next_ad_delay = 90, forced_location_delay = 600;
  for (const auto& make : Adapters()) unintialized_ad_services.push_back(make());
  // PrivacySettings::OnWaiting may have come before Init; that wait must not be overwritten.
  if (state != STATE_WAITING_FOR_PRIVACY_SETTINGS) state = STATE_LOADING_CONFIG;
}

void AdServices::Forget() {
  state = STATE_DISABLED;
  m_onAdFinishedCallback = nullptr;
  ad_locations.clear(), unique_ads.clear(), ad_services.clear(), unintialized_ad_services.clear();
  initBlockers.clear(), in_game_ad_units.clear(), reported.clear();
  ad_load_preferences.reset();
  panel_offset = {};
  adShowingStateTimer = 0;
  ad_completed = ad_services_initialized = false;
}

// --- each frame ---------------------------------------------------------------------------------

void AdServices::Update() {
  const double passed = Utils::TimeUtils::capped_unscaled_delta_time();
  forced_ads_timeout -= passed;
  forced_location_branch_end_timeout -= passed;
  HandleAudio();
  // Services go before the state is looked at, so a show that ends in their Update or in GuardShow
  // is closed in this same frame.
  if (state != STATE_DISABLED && state != STATE_LOADING_CONFIG)
    for (const auto& service : ad_services) service->Update();
  GuardShow(passed);

  const bool isConfigLoaded = AppConfig::state == AppConfig::STATE_LOADED;
  if (state == STATE_DISABLED) {
    // Answers whoever was still waiting when ads were switched off.
    InvokeAdFinishedCallback();
  } else if (state == STATE_LOADING_CONFIG) {
    if (isConfigLoaded && !IsAnyBlockerBlocking()) ReadAppConfig();
  } else if (state == STATE_WAITING_FOR_PRIVACY_SETTINGS) {
    if (!PrivacySettings::is_privacy_init_locked && !IsAnyBlockerBlocking() && isConfigLoaded &&
        PrivacySettings::is_privacy_settings_collected)
      ReadAppConfig();
  } else if (state == STATE_ENABLED) {
    PreloadAds(passed);
  } else if (!active_service || active_service->state != AdService::STATE_SHOWING_AD) {
    // The state changes only after the callback, so a ShowAd from inside it is refused; otherwise
    // EndShow would go on to clear the active_service of the new show.
    EndShow();
    state = STATE_ENABLED;
  }
}

// Nothing of the game is heard under an ad.
void AdServices::HandleAudio() {
  const float volume = active_service && active_service->state == AdService::STATE_SHOWING_AD ? 0 : 1;
  if (engine::AudioSource::MasterVolume() != volume) engine::AudioSource::SetMasterVolume(volume);
}

// An ad whose end nobody tells must not lock the player out, nor keep the game silent when ads are switched off under it.
void AdServices::GuardShow(double passed) {
  const bool isOpen = state == STATE_SHOWING_AD || (active_service && active_service->state == AdService::STATE_SHOWING_AD);
  // 0 means not started: the first frame of a show sets 60, the later ones count down. A show
  // still open after EndLostShow gets another 60.
  if (!isOpen) adShowingStateTimer = 0;
  else if (adShowingStateTimer <= 0) adShowingStateTimer = kLongestShow;
  else if ((adShowingStateTimer -= passed) <= 0 && active_service) active_service->EndLostShow();
}

void AdServices::PreloadAds(double passed) {
  for (const auto& ad : unique_ads) {
    // A loaded ad isn't counted down. For the others the time is a limit while loading and a wait
    // while empty: a load without an answer for 10 seconds becomes a failure, and a new ad, with 0
    // to wait, is loaded at once.
    if (ad->state == AdData::STATE_LOADED || (ad->preload_timeout -= passed) > 0) continue;
    if (ad->state == AdData::STATE_LOADING) ad->SetEmpty();
    else if (ad->CanLoadAd()) Load(*ad);
  }
}
void AdServices::Load(AdData& ad) {
  try {
    // The adapter has to call SetStartedLoading: if the ad stays empty with its time used up, it's
    // asked for again in the next frame.
    ad.ad_service->LoadAd(ad, ad_load_preferences ? &*ad_load_preferences : nullptr);
  } catch (const std::exception& error) {
    engine::Log::Error("Failed to load ad from ad service ID: " + ad.ad_service->title + " with error: " + error.what());
  }
}

void AdServices::EndShow() {
  if (active_service) ad_completed = active_service->ad_completed;
  // Any show that ends here puts off the forced ads, whether its own place was forced or not.
  ResetForcedAdTimeout();
  InvokeAdFinishedCallback();
  active_service = nullptr;
}
void AdServices::InvokeAdFinishedCallback() {
  // Emptied before the call, so that a callback runs once, even if it throws.
  const OnAdFinished callback = std::exchange(m_onAdFinishedCallback, nullptr);
  if (!callback) return;
  try {
    callback(ad_completed);
  } catch (...) {
    engine::LogException("whoever waited for an ad's end");
  }
}

bool AdServices::IsAnyBlockerBlocking() {
  return std::ranges::any_of(initBlockers, [](const auto& blocker) { return blocker && blocker->ShouldBlock(); });
}

// --- what goes to all services ------------------------------------------------------------------

void AdServices::OnApllicationPause(bool paused) {
  for (const auto& service : ad_services) service->OnApplicationPause(paused);
}
void AdServices::HidePanelAd(bool show_animation) {
  for (const auto& service : ad_services) service->HidePanelAd(show_animation);
}
void AdServices::HideBannerAd() {
  for (const auto& service : ad_services) service->HideBannerAd();
}

bool AdServices::RewardedAdsEnabled() {
  if (state == STATE_DISABLED || (AppConfig::settings && !AppConfig::settings->rewarded_ads_enabled)) return false;
  return !SubscriptionFacade::IsSubscriptionEnabled() || SubscriptionFacade::RewardedAdsEnabled();
}

void AdServices::AddInGameAdUnit(InGameAdUnit& unit) {
  if (std::ranges::find(in_game_ad_units, &unit) != in_game_ad_units.end()) return;
  in_game_ad_units.push_back(unit);
  OnAddInGameAdUnit(unit);
}
void AdServices::RemoveInGameAdUnit(InGameAdUnit& unit) {
  // The services hear of a removal only if the unit was on the list, just as adding it twice tells
  // them once.
  if (std::erase_if(in_game_ad_units, [&](const auto& one) { return one.WasSetTo(&unit); })) OnRemoveInGameAdUnit(unit);
}

// --- its place in the kit -----------------------------------------------------------------------

[[maybe_unused]] static const bool isPartOfTheKit = [] {
  // Runs while the program's statics are set up. It only hooks the class into the kit; the
  // services are made later, in Init.
  PrivacySettings::OnWaiting.Add(engine::Program(), [] { AdServices::state = AdServices::STATE_WAITING_FOR_PRIVACY_SETTINGS; });
  Quillon::isShowingAd.Answer(engine::Program(), [] { return AdServices::state == AdServices::STATE_SHOWING_AD; });
  return Quillon::AddService(
      {.order = 10, .Init = AdServices::Init, .Update = AdServices::Update, .OnPause = AdServices::OnApllicationPause});
}();
AT_MOMENT(Stop, AdServices::Forget);

}  // namespace Quillon
