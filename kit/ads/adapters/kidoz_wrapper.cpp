/*
 * Joins a children's ad network to the game's ad service for interstitials and rewarded videos.
 * One table row per kind holds the names of the calls, the prefix of the events and the place of
 * the last requested ad, so that the same code serves both. Init registers the handlers before it
 * starts the library, and their events then settle what LoadAd and ShowAd began. The flag
 * completed is set afresh at each impression and read at the closing.
 */
#include "kit/ads/adapters/kidoz_wrapper.h"

#include "kit/ads/core/ad_services.h"

namespace Quillon {

struct KidozWrapper::Format {
  const char *type, *word;
  std::string events;  // its events begin so
  const char *isLoaded, *load, *show;
  engine::Ref<AdData> KidozWrapper::*lastLoad;
};
// The table is static because the handlers keep references to its rows long after ListenTo has
// returned.
const std::vector<KidozWrapper::Format>& KidozWrapper::Formats() {
  static const std::vector<Format> formats = {{AdData::TYPE_INTERSTITIAL, "Interstitial ad", "interstitial", "getIsInterstitialLoaded",
                                               "loadInterstitialAd", "showInterstitial", &KidozWrapper::lastInterstitialLoad},
                                              {AdData::TYPE_VIDEO, "Rewarded video", "rewarded", "getIsRewardedLoaded", "loadRewardedAd",
                                               "showRewarded", &KidozWrapper::lastRewardedLoad}};
  return formats;
}
const KidozWrapper::Format* KidozWrapper::FindFormat(const std::string& type) {
  for (const Format& format : Formats())
    if (type == format.type) return &format;
  return nullptr;
}

void KidozWrapper::SetData(const AppConfigAdNetwork& data) {
  AdService::SetData(data);
  dev_id = KeyOf(data.settings.key1, data.settings.key1_no_comp);
  token = KeyOf(data.settings.key2, data.settings.key2_no_comp);
}
void KidozWrapper::Init() {
  OpenLog();
  // Both keys are needed. If one is missing, nothing is registered and the state never becomes
  // enabled.
  if (dev_id.empty() || token.empty()) return;
  for (const Format& format : Formats()) ListenTo(format);
  Listen();
  Call("init", {dev_id, token});
  Log("Init");
  state = STATE_ENABLED;
}

bool KidozWrapper::LoadAd(AdData& ad, const AdPreferences*) {
  const Format* format = FindFormat(ad.type);
  if (ad.state != AdData::STATE_EMPTY || !format) return false;
  return TryTo("Kidoz LoadAd", [&] {
    Log(ad.type == AdData::TYPE_VIDEO ? "Load video ad" : "Load interstitial ad");
    ad.SetStartedLoading();
    // Remembered before the call, since the events name only the kind and ReportLoad needs the ad
    // itself.
    this->*format->lastLoad = ad;
    Call(format->load, {false});  // and don't show it at once
    return true;
  });
}
bool KidozWrapper::ShowAd(AdData& ad) {
  AdService::ShowAd(ad);
  const Format* format = FindFormat(ad.type);
  if (!format) return false;
  return TryTo("Kidoz ShowAd", [&] {
    if (!Has(format->isLoaded)) return false;
    Log(ad.type == AdData::TYPE_VIDEO ? "Show video ad" : "Show interstitial ad");
    // Showing uses the ad up, so it is emptied here and can be requested again; the handler for
    // Closed doesn't touch its state.
    ad.SetEmpty();
    Call(format->show);
    state = STATE_SHOWING_AD;
    return true;
  });
}

void KidozWrapper::ListenTo(const Format& format) {
  const std::string type = format.type;
  const auto on = [&](const char* event, const std::string& text, std::function<void()> act) {
    // The prefix and the short name make the library's event: "rewarded" and "Loaded" give
    // "rewardedLoaded". An empty act, as for Shown, leaves just the log entry.
    On(format.events + event, [this, text, act = std::move(act)](const Arguments& with) {
      Log(text + (with.empty() ? "" : " " + with.front()));
      if (act) act();
    });
  };
  const std::string ad = type == AdData::TYPE_VIDEO ? "Rewarded video ad" : "Interstitial ad";  // once it is on the screen
  on("Loaded", std::string(format.word) + " loaded", [this, type, &format] {
    SetAdLoaded(nullptr, type);
    ReportLoad((this->*format.lastLoad).get());
    Track(EVENT_LOADED, type);
  });
  on("FailedToLoad", std::string(format.word) + " failed to load", [this, type, &format] {
    ReportLoad((this->*format.lastLoad).get(), "failedToLoad");
    SetAdFailedToLoad(nullptr, type);
  });
  on("FailedToShow", ad + " failed to show", [this, type] {
    SetAdFailedToLoad(nullptr, type);
    AdCompleted(false);
  });
  on("Impression", std::string(format.word) + " impression", [this, type] {
    AdStarted();
    // An interstitial counts as watched once it appears. A video starts at false, which also
    // clears the ad before it, and needs RewardReceived; closed earlier, it ends as
    // AdCompleted(false).
    completed = type == AdData::TYPE_INTERSTITIAL;
    Track(EVENT_SHOW, type, MakeImpression("Kidoz", type));
  });
  on("Shown", ad + " shown", {});
  on("RewardReceived", ad + " reward received", [this] { completed = true; });
  on("Closed", ad + " closed", [this, type] {
    AdCompleted(completed);
    Track(EVENT_FINISHED, type);
  });
}

// Registers a factory while the statics are set up. The pairs name the failure event for each load
// call; they carry no arguments, which the handlers allow for.
[[maybe_unused]] static const bool isForChildren =
    AdServices::Register([] { return std::make_shared<KidozWrapper>(); }) &&
    SdkAdService::OfferNone(KidozWrapper::SDK,
                            {{"loadInterstitialAd", {"interstitialFailedToLoad", {}}}, {"loadRewardedAd", {"rewardedFailedToLoad", {}}}});

}  // namespace Quillon
