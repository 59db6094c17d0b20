/*
 * Joins the QuillAds library to the game's ad service. Init hands over the settings, starts the
 * library and listens to its events: four kinds of ad that cover the game come from one table,
 * while the panel is handled apart. The library's answers name no ad, so lastAdData keeps the last
 * one requested of each type for the reports. The two kinds of video share one store in the
 * library, which is why EachOf marks both types when one of them changes.
 */
#include "kit/ads/adapters/quill_ads_wrapper.h"

#include "kit/ads/core/ad_services.h"
#include "kit/core/app_config.h"
#include "kit/core/console.h"
#include "kit/core/saved_data.h"
#include "kit/core/sdk_debug.h"

namespace Quillon::Ads {

using Utils::Debug::SDKDebug;

static void LogQuillAds(const std::string& text) { SDKDebug::Log(SDKDebug::ServiceName::QuillAds, "QuillAds: " + text); }

// Whatever covers the game.
struct QuillAdsWrapper::Format {
  const char *type, *word;
  void (*Load)();
  void (*Show)();
  void (*ShowCached)();
  // Completed is null for the plain interstitial, which has no such event; Listen skips null
  // entries.
  QuillAds::Event *loaded, *opened, *closed, *completed, *clicked, *noFill, *error, *cached;
};

const std::vector<QuillAdsWrapper::Format>& QuillAdsWrapper::Formats() {
  using Q = QuillAds;
  // Static, because the error handlers keep references to the rows for as long as they are
  // registered.
  static const std::vector<Format> formats = {
      {AdData::TYPE_INTERSTITIAL, "interstitial", Q::LoadInterstitial, Q::ShowInterstitial, Q::ShowCachedInterstitial,
       &Q::OnInterstitialLoaded, &Q::OnInterstitialOpened, &Q::OnInterstitialClosed, nullptr, &Q::OnInterstitialClicked,
       &Q::OnInterstitialNoFill, &Q::OnInterstitialError, &Q::OnInterstitialCached},
      {AdData::TYPE_INTERSTITIAL_VIDEO, "interstitial video", Q::LoadInterstitialVideo, Q::ShowInterstitialVideo,
       Q::ShowCachedInterstitialVideo, &Q::OnInterstitialVideoLoaded, &Q::OnInterstitialVideoOpened, &Q::OnInterstitialVideoClosed,
       &Q::OnInterstitialVideoCompleted, &Q::OnInterstitialVideoClicked, &Q::OnInterstitialVideoNoFill, &Q::OnInterstitialVideoError,
       &Q::OnInterstitialVideoCached},
      {AdData::TYPE_VIDEO, "video", Q::LoadRewardedVideo, Q::ShowRewardedVideo, Q::ShowCachedRewardedVideo, &Q::OnRewardedVideoLoaded,
       &Q::OnRewardedVideoOpened, &Q::OnRewardedVideoClosed, &Q::OnRewardedVideoCompleted, &Q::OnRewardedVideoClicked,
       &Q::OnRewardedVideoNoFill, &Q::OnRewardedVideoError, &Q::OnRewardedVideoCached},
      {AdData::TYPE_PLAYABLE, "playable", Q::LoadPlayable, Q::ShowPlayable, Q::ShowCachedPlayable, &Q::OnPlayableLoaded,
       &Q::OnPlayableOpened, &Q::OnPlayableClosed, &Q::OnPlayableCompleted, &Q::OnPlayableClicked, &Q::OnPlayableNoFill,
       &Q::OnPlayableError, &Q::OnPlayableCached}};
  return formats;
}
const QuillAdsWrapper::Format* QuillAdsWrapper::FindFormat(const std::string& type) {
  const auto at = std::ranges::find(Formats(), type, [](const Format& format) { return std::string(format.type); });
  // Null means that the type has no row, which is so for the panel too; LoadAd and ShowAd tell the
  // panel from unknown types themselves.
  return at != Formats().end() ? &*at : nullptr;
}

// --- its start ----------------------------------------------------------------------------------

static void PushSettings(const AppConfigSettings& settings) {
  using Q = QuillAds;
  // Either the test switch on the device or the one in the settings is enough to turn debug mode
  // on.
  Q::SetDebugMode(SDKDebug::IsServiceInTestMode(SDKDebug::ServiceName::QuillAds) || settings.quill_ads_debug_enabled);
  Q::SetCacheIdleTimeout(settings.quill_ads_cache_idle_timeout);
  Q::SetCacheFailedTimeout(settings.quill_ads_cache_failed_timeout);
  Q::SetCacheHandleTimeout(settings.quill_ads_cache_handle_timeout);
  Q::SetConnectionTimeout(settings.quill_ads_connection_timeout);
  Q::SetVastUrl(settings.quill_ads_vast_url);
  Q::SetCacheStaticLimit(settings.quill_ads_cache_static_limit);
  Q::SetCacheVideoLimit(settings.quill_ads_cache_video_limit);
  Q::SetCachePanelLimit(settings.quill_ads_cache_panel_limit);
  Q::SetCachedAdsQueueLimit(settings.quill_ads_queue_limit);
  Q::SetAutoCacheStaticState(settings.quill_ads_auto_cache_static_enabled);
  Q::SetAutoCacheVideoState(settings.quill_ads_auto_cache_video_enabled);
  Q::SetAutoCachePanelState(settings.quill_ads_auto_cache_panel_enabled);
  Q::SetCachedAdsQueueState(settings.quill_ads_queue_enabled);
  Q::SetInstallTrackingUrl(settings.quill_ads_install_tracking_url);
  Q::SetCloseableVideo(settings.quill_ads_closable_video_enabled);
  Q::InterstitialVideoDuration(settings.quill_ads_video_interstitial_duration);
  Q::SetSingularEnabled(settings.quill_ads_singular_enabled);
}
// How often one player sees the same thing.
static void PushCapping(const AppConfigSettings& settings) {
  using Q = QuillAds;
  // Everything here comes in threes, for campaign, creative and game: first the switches, then
  // whether the counting goes by ad type, then the limits. A new cap needs its setter in each
  // group that applies.
  Q::SetCampaignCappingState(settings.quill_ads_capping_campaign_capping_enabled);
  Q::SetCreativeCappingState(settings.quill_ads_capping_creative_capping_enabled);
  Q::SetGameCappingState(settings.quill_ads_capping_game_capping_enabled);
  Q::SetCampaignInRowCappingState(settings.quill_ads_campaigns_in_a_row_capping_enabled);
  Q::SetCreativeInRowCappingState(settings.quill_ads_capping_creative_in_a_row_capping_enabled);
  Q::SetGameInRowCappingState(settings.quill_ads_capping_game_in_a_row_capping_enabled);
  Q::SetCampaignMaxLoadsCappingState(settings.quill_ads_capping_max_campaigns_per_session_capping_enabled);
  Q::SetCreativeMaxLoadsCappingState(settings.quill_ads_capping_max_creatives_per_session_capping_enabled);
  Q::SetGameMaxLoadsCappingState(settings.quill_ads_capping_max_game_per_session_capping_enabled);
  Q::SetCampaignsCappedByAdType(settings.quill_ads_capping_campaigns_capped_by_ad_type);
  Q::SetCreativeCappedByAdType(settings.quill_ads_capping_creatives_capped_by_ad_type);
  Q::SetGamesCappedByAdType(settings.quill_ads_capping_games_by_ad_type);
  Q::SetCampaignsInRowLimit(settings.quill_ads_capping_limit_campaigns_in_a_row);
  Q::SetCreativeInRowLimit(settings.quill_ads_capping_limit_creatives_in_a_row);
  Q::SetGameInRowLimit(settings.quill_ads_capping_limit_games_in_row);
  Q::SetCappingPerCampaign(settings.quill_ads_capping_by_campaign_limit);
  Q::SetCappingPerCreative(settings.quill_ads_capping_by_creative_limit);
  Q::SetCappingPerGame(settings.quill_ads_capping_by_game_limit);
}

QuillAdsWrapper::QuillAdsWrapper() : AdService(SERVICE_QUILLADS) {
  // Registered as early as the constructor, so that native messages sent during Init reach the
  // log.
  QuillAds::OnLoggedNativeMessage.Add(
      *this, [](const QuillAdsEvent& event) { SDKDebug::Log(SDKDebug::ServiceName::QuillAds, "QuillAds (native): " + event.data); });
}

void QuillAdsWrapper::Init() {
  SDKDebug::InitDebugService(SDKDebug::ServiceName::QuillAds);
  // The bridge is set up first, then the settings go over, and only then does the library start,
  // so that it begins with its timeouts, limits and caps in place.
  QuillAds::instance->InitNativeBridge();
  PushSettings(*AppConfig::settings);
  PushCapping(*AppConfig::settings);
  QuillAds::Init();
  for (const Format& format : Formats()) Listen(format);
  ListenToPanel();
  QuillAds::OnConversionModelUpdate.Add(*this, [](const QuillAdsEvent&) {
    LogQuillAds("Conversion model updated");
    // Without a listener the model isn't even fetched, and if the library has none yet, nobody is
    // told.
    if (ConversionModelUpdatedEvent.IsEmpty()) return;
    if (const auto model = QuillAds::GetConversionModel()) ConversionModelUpdatedEvent(*model);
  });
  LogQuillAds("Initialization sucessful");
  AddDebugConsoleTab(5);
  state = STATE_ENABLED;
}

// Tries once a second until the console has set its AddTab. Starting with 5 it tries at 0, 1, 2, 3
// and 4 seconds; the call at 5 seconds gets 0 attempts and gives up.
void QuillAdsWrapper::AddDebugConsoleTab(int attempts) {
  if (attempts <= 0) return;
  if (Console::AddTab) return void(Console::AddTab("QuillAds", "console/quill-ads"));
  engine::Tweens::Call(*this, 1, [this, attempts] { AddDebugConsoleTab(attempts - 1); });
}

// --- loads and shows ----------------------------------------------------------------------------

// Both kinds of video come from one store of the library.
void QuillAdsWrapper::EachOf(const std::string& type, void (AdService::*mark)(const std::string*, const std::string&)) {
  // The mark is one of the service's setters, such as SetAdLoaded. An interstitial video marks the
  // video type first and then its own, while a playable marks only itself.
  const bool isVideo = type == AdData::TYPE_VIDEO || type == AdData::TYPE_INTERSTITIAL_VIDEO;
  (this->*mark)(nullptr, isVideo ? AdData::TYPE_VIDEO : type);
  if (isVideo) (this->*mark)(nullptr, AdData::TYPE_INTERSTITIAL_VIDEO);
}

bool QuillAdsWrapper::LoadAd(AdData& ad, const AdPreferences*) {
  if (ad.state != AdData::STATE_EMPTY) return false;
  // A new request replaces the earlier ad of the same type, so later answers are reported for the
  // newest one.
  lastAdData[ad.type] = ad;
  const Format* format = FindFormat(ad.type);
  // The panel is the one type without a row that may still be loaded.
  if (!format && ad.type != AdData::TYPE_PANEL) return false;
  LogQuillAds(std::string("Load ") + (format ? format->word : "panel") + " ad");
  ad.SetStartedLoading();
  // The load functions return nothing, so the comma makes the result true once the call has gone
  // through.
  return TryTo("QuillAds LoadAd", [&] { return format ? format->Load() : QuillAds::LoadPanel(), true; });
}

bool QuillAdsWrapper::ShowAd(AdData& ad) {
  AdService::ShowAd(ad);
  // True tells the caller that an ad now covers the game; the panel below returns false although
  // it is shown.
  if (const Format* format = FindFormat(ad.type)) return TryTo("QuillAds ShowAd", [&] { return Show(*format, ad), true; });
  if (ad.type != AdData::TYPE_PANEL) return false;
  LogQuillAds("Show panel ad");
  QuillAds::ShowPanel(true);
  return false;  // the game goes on beside it
}
void QuillAdsWrapper::Show(const Format& format, AdData& ad) {
  LogQuillAds(std::string("Show ") + format.word + " ad");
  state = STATE_SHOWING_AD;
  // An ad that isn't loaded but lies in the cache is shown from there, and its state stays as it
  // is. If it is both, the loaded one goes first.
  if (ad.state != AdData::STATE_LOADED && ad.is_ad_cached) return format.ShowCached();
  if (ad.type == AdData::TYPE_INTERSTITIAL) ad.SetEmpty();
  else EachOf(ad.type, &AdService::SetAdEmpty);
  format.Show();
}
void QuillAdsWrapper::HidePanelAd(bool show_animation) {
  LogQuillAds("Hide panel ad");
  QuillAds::HidePanel(show_animation);
}

// --- what the library answers -------------------------------------------------------------------

void QuillAdsWrapper::ReportLastLoad(const std::string& type, const std::optional<std::string>& fail_reason) {
  // Looked up with find, as indexing would add an empty entry. An answer for a type that was never
  // requested is dropped.
  if (const auto last = lastAdData.find(type); last != lastAdData.end()) ReportLoad(last->second.get(), fail_reason);
}

void QuillAdsWrapper::Fail(const Format& format, const std::string& message) {
  // A timeout doesn't end the show for the game, while other errors do, without success. Both are
  // reported as a failed load, with the message as the reason.
  if (message.find("TIMEOUT_ERROR") == message.npos) AdCompleted(false);
  ReportLastLoad(format.type, message);
}

void QuillAdsWrapper::Listen(const Format& format) {
  const auto on = [&](QuillAds::Event* event, const char* word, std::function<void(const std::string& data)> act) {
    // The wrapper logs first and then acts. Only the error event has its data added to the log
    // line, because there it holds the reason.
    if (event)
      event->Add(*this, [name = std::string("Event ") + format.word + " ad " + word, act = std::move(act),
                         saysWhy = event == format.error](const QuillAdsEvent& told) {
        LogQuillAds(saysWhy ? name + told.data : name);
        act(told.data);
      });
  };
  const std::string type = format.type;
  on(format.loaded, "loaded", [this, type](auto&) {
    // The state changes for both kinds of video, but only the type whose event came is tracked and
    // reported.
    EachOf(type, &AdService::SetAdLoaded);
    Track(EVENT_LOADED, type);
    ReportLastLoad(type);
  });
  on(format.opened, "opened", [this, type](auto&) {
    AdStarted();
    // Set afresh at each opening, so that the end of an earlier ad can't count for this one.
    // Except for the interstitial it stays false until the completed event, and closing before
    // that gives AdCompleted(false).
    completed = type == AdData::TYPE_INTERSTITIAL;  // it has no end that one could wait for
    Track(EVENT_SHOW, type, MakeImpression("QuillAds", type));
  });
  on(format.completed, "completed", [this](auto&) { completed = true; });
  on(format.clicked, "clicked", [this, type](auto&) { Track(EVENT_CLICK, type); });
  on(format.closed, "closed", [this, type](auto&) {
    AdCompleted(completed);
    Track(EVENT_FINISHED, type);
  });
  on(format.noFill, "no fill", [this, type](auto&) {
    // Back to empty, so that LoadAd accepts the ad again.
    SetAdEmpty(nullptr, type);
    ReportLastLoad(type, "nofill");
  });
  // Keeping a reference to the row is possible because the table is static; a row on the stack
  // would be gone by then.
  on(format.error, "error with message: ", [this, &format](const std::string& message) { Fail(format, message); });
  on(format.cached, "cached", [this, type](auto&) { EachOf(type, &AdService::SetAdCached); });
}

void QuillAdsWrapper::ListenToPanel() {
  // The panel doesn't interrupt the game, so none of its handlers calls AdStarted or AdCompleted.
  // They change the state, track and report, and the error's own message isn't passed on, only the
  // word "error".
  const auto on = [&](QuillAds::Event& event, const char* word, std::function<void()> act) {
    event.Add(*this, [word, act = std::move(act)](const QuillAdsEvent&) {
      LogQuillAds(std::string("Event panel ad ") + word);
      act();
    });
  };
  const std::string type = AdData::TYPE_PANEL;
  on(QuillAds::OnPanelLoaded, "loaded", [this, type] {
    SetAdLoaded(nullptr, type);
    Track(EVENT_LOADED, type);
    ReportLastLoad(type);
  });
  on(QuillAds::OnPanelShow, "show", [this, type] { Track(EVENT_SHOW, type, MakeImpression("QuillAds", type)); });
  on(QuillAds::OnPanelClick, "click", [this, type] { Track(EVENT_CLICK, type); });
  on(QuillAds::OnPanelNoFill, "no fill", [this, type] {
    SetAdEmpty(nullptr, type);
    ReportLastLoad(type, "nofill");
  });
  on(QuillAds::OnPanelError, "error", [this, type] { ReportLastLoad(type, "error"); });
}

// The variable exists only so that the registration runs while the statics are set up; the wrapper
// itself is made when the factory is called.
[[maybe_unused]] static const bool isKnown = AdServices::Register([] { return std::make_shared<QuillAdsWrapper>(); });

}  // namespace Quillon::Ads
