/*
 * Loads and shows ads by placement number and turns the library's numbered events into ad states,
 * reports and analytics. Init needs the key that SetData picks, and sets one handler for each of
 * the two kinds; both lead to TakeEvent, where a load's outcome changes the ads and a show's steps
 * go on to TakeShown and TakeClosed. The state STATE_SHOWING_AD, set by ShowAd, and the flag
 * completed tie the steps of one show together.
 */
#include "kit/ads/adapters/super_awesome_wrapper.h"

#include "kit/ads/core/ad_services.h"
#include "kit/ads/core/analytics_helper.h"
#include "kit/core/app_config.h"

namespace Quillon {

// "Interstitial" and "Video" are parts of the library's names.
static const char* KindOf(const std::string& type) {
  // Null marks a type that the library has no part for; LoadAd and ShowAd give up on it before
  // they reach the library.
  return type == AdData::TYPE_INTERSTITIAL ? "Interstitial" : type == AdData::TYPE_VIDEO ? "Video" : nullptr;
}

void SuperAwesomeWrapper::SetData(const AppConfigAdNetwork& data) {
  AdService::SetData(data);
  app_key = KeyOf(data.settings.key1, data.settings.key1_no_comp);
}
void SuperAwesomeWrapper::Init() {
  OpenLog();
  Log("Init");
  // This is no exception, so StartService still lists the service, but it hears no events and its
  // state isn't set to enabled.
  if (app_key.empty()) return;
  Call("init", {true});
  for (const char* type : {AdData::TYPE_INTERSTITIAL, AdData::TYPE_VIDEO}) {
    Call("setConfigurationProduction", {KindOf(type)});
    Call("disableTestMode", {KindOf(type)});
    On(KindOf(type), [this, type = std::string(type)](const Arguments& with) {
      // An event number that can't be read becomes -1, which TakeEvent drops as out of range; an
      // unreadable placement becomes 0.
      TakeEvent(type, engine::ParseWhole(with.at(0)).value_or(0), static_cast<int>(engine::ParseWhole(with.at(1)).value_or(-1)));
    });
  }
  Call(AppConfig::settings->super_awesome_skipable_ads ? "enableCloseButtonWithWarning" : "disableCloseButton");
  Listen();
  state = STATE_ENABLED;
}

// --- loads and shows ----------------------------------------------------------------------------

std::vector<long long> SuperAwesomeWrapper::Placements(const AdData& ad) {
  std::vector<long long> placements;
  // A key "12;34" gives 12 and 34; a part that isn't a number gives 0 and keeps its place.
  for (const std::string& part : engine::Split(KeyOf(ad.key, ad.key_no_comp), ';'))
    placements.push_back(engine::ParseWhole(part).value_or(0));
  return placements;
}
long long SuperAwesomeWrapper::SelectKeyForLoad(const AdData& ad) const { return engine::Random::Pick(Placements(ad)); }
long long SuperAwesomeWrapper::SelectKeyForShow(const AdData& ad) {
  for (const long long placement : Placements(ad))
    if (Has("hasAdAvailable", {placement, KindOf(ad.type)})) return placement;
  return 0;
}

bool SuperAwesomeWrapper::LoadAd(AdData& ad, const AdPreferences*) {
  const char* kind = KindOf(ad.type);
  if (ad.state != AdData::STATE_EMPTY || !kind) return false;
  return TryTo("SuperAwesome: LoadAd", [&] {
    const long long placement = SelectKeyForLoad(ad);
    Log(std::string("Load ") + kind + " ad with key: " + std::to_string(placement));
    // Marked before the call, since an answer may come from within it, as the one from OfferNone
    // does.
    ad.SetStartedLoading();
    Call(ad.type == AdData::TYPE_VIDEO ? "loadVideo" : "loadInterstitial", {placement});
    return true;
  });
}
bool SuperAwesomeWrapper::ShowAd(AdData& ad) {
  AdService::ShowAd(ad);
  const char* kind = KindOf(ad.type);
  if (!kind) return false;
  return TryTo("SuperAwesome: ShowAd", [&] {
    const long long placement = SelectKeyForShow(ad);
    // Nothing is ready: the ad goes back to empty, the one state from which LoadAd accepts it
    // again.
    if (!Has("hasAdAvailable", {placement, kind})) return ad.SetEmpty(), false;
    Log(std::string("Show ") + kind + " ad with key: " + std::to_string(placement));
    Call("play", {placement, kind});
    // Without this state TakeEvent would drop the events that end the show.
    state = STATE_SHOWING_AD;
    return true;
  });
}

// --- what the library tells ---------------------------------------------------------------------

void SuperAwesomeWrapper::ReportPlacement(long long placement, const std::optional<std::string>& fail_reason) {
  const std::string number = std::to_string(placement);
  const auto at = std::ranges::find_if(ads, [&](const auto& ad) { return ad && ad->key.find(number) != std::string::npos; });
  if (at != ads.end()) ReportLoad(at->get(), fail_reason);
}

void SuperAwesomeWrapper::TakeEvent(const std::string& type, long long placement, int event) {
  static constexpr const char* kWords[] = {"loaded",         "empty",   "failed to load", "already loaded", "shown",
                                           "failed to show", "clicked", "ended",          "closed"};
  const bool endsAShow = event == adFailedToShow || event == adEnded || event == adClosed;
  // The range check also guards kWords, which is indexed by the event. An end that comes while no
  // show is running is dropped, so that AdCompleted isn't called for it.
  if (event < adLoaded || event > adClosed || (endsAShow && state != STATE_SHOWING_AD)) return;
  Log(std::string("Event ") + KindOf(type) + " ad " + kWords[event] + " with placement id: " + std::to_string(placement));
  if (event == adLoaded) TakeLoaded(type), ReportPlacement(placement);
  if (event == adEmpty || event == adFailedToLoad) {
    SetAdEmpty(nullptr, type);
    ReportPlacement(placement, event == adEmpty ? "nofill" : "failedToLoad");
  }
  if (event == adAlreadyLoaded) SetAdLoaded(nullptr, type);
  if (event == adShown) TakeShown(type);
  if (event == adFailedToShow) AdCompleted(false);
  if (event == adClicked) Track(EVENT_CLICK, type);
  // The end of a video doesn't finish the show: the flag waits for adClosed, where TakeClosed
  // hands it to AdCompleted.
  if (event == adEnded && type == AdData::TYPE_VIDEO) completed = true;
  if (event == adClosed) TakeClosed(type);
}

// Interstitials are told to the outside trackers when they have loaded, and to the kit's own analytics when they are shown.
void SuperAwesomeWrapper::TakeLoaded(const std::string& type) {
  SetAdLoaded(nullptr, type);
  Track(EVENT_LOADED, type);
  if (type != AdData::TYPE_INTERSTITIAL) return;
  const auto impression = MakeImpression("SuperAwesome", type);
  AnalyticsHelper::TrackAdImpressions(title, EVENT_SHOW, location_showing.get(), type, impression ? &*impression : nullptr,
                                      AdTrackers::firebase | AdTrackers::singular);
}
void SuperAwesomeWrapper::TakeShown(const std::string& type) {
  const bool isInterstitial = type == AdData::TYPE_INTERSTITIAL;
  const auto impression = MakeImpression("SuperAwesome", type);
  AdStarted();
  // An interstitial counts as watched as soon as it appears; a video starts with false, so closing
  // it before adEnded gives AdCompleted(false).
  completed = isInterstitial;
  Track(EVENT_SHOW, type, impression, !isInterstitial);
  if (isInterstitial)
    AnalyticsHelper::TrackAdImpressions(title, EVENT_SHOW, location_showing.get(), type, impression ? &*impression : nullptr,
                                        AdTrackers::quillpulse);
}
void SuperAwesomeWrapper::TakeClosed(const std::string& type) {
  AdCompleted(completed);
  Track(EVENT_FINISHED, type);
  SetAdEmpty(nullptr, type);
}

// Both loads answer with event 1, adEmpty: loadVideo for placement 55 reaches TakeEvent as video,
// 55, 1, and ReportPlacement gets "nofill".
[[maybe_unused]] static const bool isAwesome =
    AdServices::Register([] { return std::make_shared<SuperAwesomeWrapper>(); }) &&
    SdkAdService::OfferNone(SuperAwesomeWrapper::SDK, {{"loadInterstitial", {"Interstitial", {"1"}}}, {"loadVideo", {"Video", {"1"}}}});

}  // namespace Quillon
