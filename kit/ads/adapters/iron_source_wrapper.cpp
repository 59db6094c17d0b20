/*
 * Joins the mediation library to the game's ad service: requests go out by name through Call and
 * Has, and answers come back as named events through On. LoadAd and ShowAd begin a step, and the
 * event handlers finish it by changing the ad's state, reporting and tracking. Two answers may
 * come late. Earnings are matched to a show through impression_success_event_called, and a video's
 * reward is awaited in Update through completed and wait_for_reward.
 */
#include "kit/ads/adapters/iron_source_wrapper.h"

#include "engine/motion/tween.h"
#include "kit/ads/core/ad_services.h"
#include "kit/core/privacy_settings.h"
#include "kit/core/saved_data.h"

namespace Quillon {

// One row per kind of ad that covers the game, with the library's names for its calls. The member
// pointer says where the last requested ad is kept, so that LoadAd and ShowAd need no branch per
// kind.
struct IronSourceWrapper::Format {
  const char *type, *word, *isReady, *load, *show;
  engine::Ref<AdData> IronSourceWrapper::*lastLoad;
};
// Gives null for banners and unknown types. EmptyIfGone uses the result unchecked, so it may be
// called only with the two types in the table.
const IronSourceWrapper::Format* IronSourceWrapper::FindFormat(const std::string& type) {
  static const Format formats[] = {{AdData::TYPE_INTERSTITIAL, "interstitial", "isInterstitialReady", "loadInterstitial",
                                    "showInterstitial", &IronSourceWrapper::lastInterstitialLoad},
                                   {AdData::TYPE_VIDEO, "video", "isRewardedVideoAvailable", "loadRewardedVideo", "showRewardedVideo",
                                    &IronSourceWrapper::lastRewardedLoad}};
  for (const Format& format : formats)
    if (type == format.type) return &format;
  return nullptr;
}

// --- its start ----------------------------------------------------------------------------------

void IronSourceWrapper::SetData(const AppConfigAdNetwork& data) {
  AdService::SetData(data);
  APP_KEY = KeyOf(data.settings.key1, data.settings.key1_no_comp);
}

// A child never counts as consenting, whatever the stored consent says: a child with consent set
// still gives consents = false and so is_deviceid_optout = true. Init calls this before the
// library starts, so that the flags are there from its first request.
void IronSourceWrapper::PassPrivacy() {
  const bool isChild = !PrivacySettings::age_over_kids_protection_limit;
  const bool consents = !isChild && PrivacySettings::consent_to_collect_data;
  const auto set = [this](const char* key, bool on) { Call("setMetaData", {key, on ? "true" : "false"}); };
  Call("setConsent", {consents});
  set("do_not_sell", true);
  set("is_child_directed", isChild);
  set("is_deviceid_optout", !consents);
  for (const char* key : {"Google_Family_Self_Certified_SDKS", "AdMob_TFCD", "AdMob_TFUA"}) set(key, isChild);
  if (isChild) Call("setMetaData", {"AdMob_MaxContentRating", "MAX_AD_CONTENT_RATING_G"});
  for (const char* key : {"VelmorAds_coppa", "Vungle_coppa", "InMobi_AgeRestricted", "META_Mixed_Audience"}) set(key, isChild);
}
void IronSourceWrapper::UpdateUserSegment() {
  const engine::Json segment{{"isPaying", 1},
                             {"userCreationDate", static_cast<long long>(SavedData::first_launch_timestamp)},
                             {"newUser", SavedData::first_run ? "1" : "0"},
                             {"under3SessionsUser", SavedData::session_num < 4 ? "1" : "0"}};
  Call("setSegment", {segment.dump()});
}

void IronSourceWrapper::Init() {
  OpenLog();
  // Without a key nothing is registered and the state never becomes enabled, so SetData has to
  // come before this.
  if (APP_KEY.empty()) return;
  const bool isTested = Debug::IsServiceInTestMode(Debug::ServiceName::IronSourceMediation);
  if (isTested) Call("setMetaData", {"is_test_suite", "enable"});
  PassPrivacy();
  On("segmentReceived", [this](const Arguments& with) { Log("user's segment is '" + with.at(0) + "'"); });
  // The test suite opens only once the library says that it is ready, not right after the init
  // call.
  if (isTested) On("sdkInitializationCompleted", [this](const Arguments&) { Call("launchTestSuite"); });
  UpdateUserSegment();
  // All handlers are in place before init is called, so that an early answer isn't lost.
  ListenToInterstitials();
  ListenToVideos();
  ListenToBanners();
  ListenToImpressions();
  Listen();
  Call("init", {APP_KEY});
  Call("validateIntegration");
  Log("Initialized with app key: " + APP_KEY);
  state = STATE_ENABLED;
}

// --- loads and shows ----------------------------------------------------------------------------

bool IronSourceWrapper::LoadAd(AdData& ad, const AdPreferences* preferences) {
  // Only an empty ad is requested, so one that is loading or loaded isn't asked for twice.
  if (ad.state != AdData::STATE_EMPTY) return false;
  return TryTo("IronSource LoadAd", [&] {
    // A banner without preferences falls through to FindFormat, which has no row for it, and is
    // marked as failed.
    if (ad.type == AdData::TYPE_BANNER && preferences) return LoadBanner(ad, *preferences);
    const Format* format = FindFormat(ad.type);
    if (!format) return ad.SetFailedToLoad(), false;
    // The library may already hold an ad of this kind. Then no request goes out, and the ad counts
    // as loaded without waiting for an event.
    if (Has(format->isReady)) return ad.SetLoaded(), true;
    // The events don't say which ad they answer, so it is remembered here for ReportLoad, before
    // the call that may bring the answer.
    this->*format->lastLoad = ad;
    Log(std::string("Load ") + format->word + " ad");
    ad.SetStartedLoading();
    Call(format->load);
    return true;
  });
}
bool IronSourceWrapper::LoadBanner(AdData& ad, const AdPreferences& preferences) {
  static constexpr const char *kSizes[] = {"BANNER", "LARGE", "SMART"}, *kPositions[] = {"TOP", "BOTTOM"};
  Log("Load banner ad");
  ad.SetStartedLoading();
  // The enum values serve as indexes, so their order and range must match the arrays: size 0 gives
  // BANNER and size 2 gives SMART.
  Call("loadBanner", {kSizes[static_cast<int>(preferences.banner_size)], kPositions[static_cast<int>(preferences.banner_position)]});
  // Loading must not put the banner on the screen; displayBanner in ShowAd does that.
  Call("hideBanner");
  return true;
}
void IronSourceWrapper::HideBannerAd() {
  Log("Hide banner ad");
  Call("hideBanner");
}

bool IronSourceWrapper::ShowAd(AdData& ad) {
  AdService::ShowAd(ad);
  return TryTo("IronSource ShowAd", [&] {
    // A banner leaves before the state changes to showing, because the game goes on beside it.
    if (ad.type == AdData::TYPE_BANNER) return Log("Show banner ad"), Call("displayBanner"), true;
    const Format* format = FindFormat(ad.type);
    if (!format) return false;
    // The library has lost the ad meanwhile. Emptying it lets LoadAd ask again, as that accepts
    // nothing but empty ads.
    if (!Has(format->isReady)) return ad.SetEmpty(), false;
    last_shown_ad_type = ad.type;
    // Both flags may still be set from the ad before. A stale completed would give a reward for a
    // video that wasn't watched, and a stale impression flag would keep TrackAdShow silent.
    impression_success_event_called = completed = false;
    Log(std::string("Show ") + format->word + " ad");
    Call(format->show, {ad.ad_location->keyword.keyword});
    state = STATE_SHOWING_AD;
    return true;
  });
}

// The reward of a video may come a little later than its end.
void IronSourceWrapper::Update() {
  AdService::Update();
  if (!wait_for_reward) return;
  // With a limit of 3 the counter climbs from 0 to 4 in four updates, and the fifth gives up and
  // counts the video as unrewarded. A reward that arrives earlier ends the wait at the next
  // update.
  if (!completed && iteration_count <= WAIT_ITERATION_LIMIT) return void(++iteration_count);
  Log(engine::Format("Event video ad gave reward in update: {0}", completed));
  wait_for_reward = false;
  iteration_count = 0;
  // The closing of a video is finished here and not in its event, since only now is it known
  // whether there was a reward.
  AdCompleted(completed);
  Track(EVENT_FINISHED, AdData::TYPE_VIDEO, current_impression_data);
  SetAdEmpty(nullptr, AdData::TYPE_VIDEO);
}

// --- what the library tells ---------------------------------------------------------------------

// It keeps one store for all kinds: an ad that was shown may have cost another.
void IronSourceWrapper::EmptyIfGone(const std::string& type) {
  // Only an ad marked as loaded is emptied; one that is still loading keeps its state and waits
  // for its own event.
  if (!Has(FindFormat(type)->isReady) && GetAdState(nullptr, type) == AdData::STATE_LOADED) SetAdEmpty(nullptr, type);
}

void IronSourceWrapper::ListenToInterstitials() {
  // Being static, it can be used in the handlers below without a capture and outlives this call.
  static const std::string type = AdData::TYPE_INTERSTITIAL;
  On("interstitialReady", [this](const Arguments&) {
    Log("Event interstitial ad loaded");
    SetAdLoaded(nullptr, type);
    ReportLoad(lastInterstitialLoad.get());
    Track(EVENT_LOADED, type);
  });
  On("interstitialLoadFailed", [this](const Arguments& with) {
    Log("Event failed to load interstitial ad ");
    SetAdFailedToLoad(nullptr, type);
    ReportLoad(lastInterstitialLoad.get(), "failedToLoad_code_" + with.at(0));
  });
  On("interstitialOpened", [this](const Arguments&) {
    Log("Event interstitial ad opened");
    TrackAdShow(type);
  });
  On("interstitialShowSucceeded", [this](const Arguments&) { Log("Event interstitial ad shown successfully"); });
  On("interstitialShowFailed", [this](const Arguments&) {
    Log("Event failed to show interstitial ad");
    SetAdFailedToLoad(nullptr, type);
    // The show is over for the game too, without a success, so that it doesn't wait for a closing.
    AdCompleted(false);
  });
  On("interstitialClicked", [this](const Arguments&) {
    Log("Event interstitial ad clicked");
    Track(EVENT_CLICK, type, current_impression_data);
  });
  On("interstitialClosed", [this](const Arguments&) {
    Log("Event interstitial ad closed");
    AdCompleted(true);
    Track(EVENT_FINISHED, type, current_impression_data);
    SetAdEmpty(nullptr, type);
    // The interstitial may have used up what the video was counted on, so the other kind is
    // checked as well.
    EmptyIfGone(AdData::TYPE_VIDEO);
  });
}

void IronSourceWrapper::ListenToVideos() {
  static const std::string type = AdData::TYPE_VIDEO;
  // Either event name means that a video is there, so both get the same handler.
  for (const char* event : {"rewardedVideoReady", "rewardedVideoAvailable"})
    On(event, [this](const Arguments&) {
      Log("Event video ad loaded");
      SetAdLoaded(nullptr, type);
      Track(EVENT_LOADED, type);
      ReportLoad(lastRewardedLoad.get());
    });
  On("rewardedVideoUnavailable", [this](const Arguments&) {
    Log("Event video ad unavailable");
    ReportLoad(lastRewardedLoad.get(), "adUnavailable");
  });
  On("rewardedVideoLoadFailed", [this](const Arguments& with) {
    Log("Event video ad failed loading\nReason: " + (with.size() > 1 ? with[1] : ""));
    SetAdFailedToLoad(nullptr, type);
    ReportLoad(lastRewardedLoad.get(), "failedToLoad_code_" + with.at(0));
  });
  On("rewardedVideoOpened", [this](const Arguments&) {
    Log("Event video ad opened");
    TrackAdShow(type);
  });
  On("rewardedVideoClicked", [this](const Arguments&) {
    Log("Event video ad clicked");
    Track(EVENT_CLICK, type, current_impression_data);
  });
  On("rewardedVideoRewarded", [this](const Arguments&) {
    Log("Event video ad gave reward");
    // Only noted here; Update passes it on after the video has closed.
    completed = true;
  });
  On("rewardedVideoShowFailed", [this](const Arguments&) {
    Log("Event failed to show video ad");
    SetAdFailedToLoad(nullptr, type);
    AdCompleted(false);
  });
  On("rewardedVideoClosed", [this](const Arguments&) {
    Log("Event video ad closed");
    // The count starts afresh with each closed video, and Update decides from here on. A reward
    // that came before the closing is already in completed and is taken at the next update.
    iteration_count = 0;
    wait_for_reward = true;
    EmptyIfGone(AdData::TYPE_INTERSTITIAL);
  });
}

void IronSourceWrapper::ListenToBanners() {
  static const std::string type = AdData::TYPE_BANNER;
  On("bannerLoaded", [this](const Arguments&) {
    Log("Event banner ad loaded");
    SetAdLoaded(nullptr, type);
  });
  On("bannerLoadFailed", [this](const Arguments&) {
    Log("Event failed to load banner ad");
    SetAdFailedToLoad(nullptr, type);
  });
  On("bannerClicked", [this](const Arguments&) {
    Log("Event banner ad clicked");
    Track(EVENT_CLICK, type, current_impression_data);
  });
  On("bannerScreenPresented", [this](const Arguments&) { Log("Event banner ad shown"); });
  On("bannerScreenDismissed", [this](const Arguments&) { Log("Event banner ad closed"); });
  On("bannerLeftApplication", [this](const Arguments&) { Log("Event banner ad left application"); });
}

// --- impressions --------------------------------------------------------------------------------

struct IronSourceImpressionData {
  std::string auctionId, placement, adNetwork, instanceId, instanceName, adUnit;
  double revenue = 0;
  FIELDS(auctionId, placement, adNetwork, instanceId, instanceName, adUnit, revenue)

  ImpressionData ToImpression() const {
    // The fields read from the library hold no currency, so the revenue is labelled as USD here.
    return {.impression_id = auctionId,
            .ad_placement = placement,
            .ad_platform = "IronSource",
            .ad_source = adNetwork,
            .ad_unit_id = instanceId,
            .ad_unit_name = instanceName,
            .ad_format = adUnit,
            .currency = "USD",
            .value = revenue};
  }
};

void IronSourceWrapper::ListenToImpressions() {
  On("impressionDataReady", [this](const Arguments& with) {
    // Tells the timer of TrackAdShow that this show is tracked below, together with its earnings.
    impression_success_event_called = true;
    Log("ImpressionSuccessEvent: _impression_data=" + with.at(0));
    IronSourceImpressionData data;
    engine::FromJsonText(with.at(0), data);
    current_impression_data = data.ToImpression();
    // The type is taken from ShowAd's note, as the parsed data is not used to tell it.
    Track(EVENT_SHOW, last_shown_ad_type, current_impression_data);
  });
}

// Every ad that was shown is told once: with what it earned, if that arrives within a second.
void IronSourceWrapper::TrackAdShow(const std::string& type) {
  // If the data comes after 0.4 seconds, its handler tracks the show and this finds the flag set
  // and stays quiet. If nothing has come after one second, the show is tracked without a value.
  // The timer is unscaled so that a paused game doesn't hold it up.
  engine::Tweens::Call(*this, 1, [this, type] {
    if (impression_success_event_called) return;
    Log("tracking shown ad without additional impression data");
    Track(EVENT_SHOW, type);
  }).SetUnscaled();
}

// Runs while the program's statics are set up; the variable exists only for that. Each load call
// is paired with its failure event, whose first argument becomes the code in the report: "0" gives
// failedToLoad_code_0.
[[maybe_unused]] static const bool isMediating =
    AdServices::Register([] { return std::make_shared<IronSourceWrapper>(); }) &&
    SdkAdService::OfferNone(IronSourceWrapper::SDK, {{"loadInterstitial", {"interstitialLoadFailed", {"0", "no library"}}},
                                                     {"loadRewardedVideo", {"rewardedVideoLoadFailed", {"0", "no library"}}},
                                                     {"loadBanner", {"bannerLoadFailed", {"0", "no library"}}}});

}  // namespace Quillon
