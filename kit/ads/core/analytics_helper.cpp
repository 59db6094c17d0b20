/*
 * Turns ad events into requests to the configured address and, for shows, into calls to the
 * registered trackers. TrackEvent is the entrance: it drops events it can't describe, raises the
 * saved counter, tells the trackers, builds the link and hands it to StatsTracker, which adds the
 * app's own parameters and sends it. Clicks and finished ads at a known place go to
 * QuillPulseListener as well.
 */
#include "kit/ads/core/analytics_helper.h"

#include "engine/net/address.h"
#include "engine/net/http.h"
#include "kit/ads/core/ad_service.h"
#include "kit/core/app_config.h"
#include "kit/core/kit_settings.h"
#include "kit/core/quill_pulse_listener.h"
#include "kit/core/saved_data.h"
#include "kit/core/sdk_debug.h"
#include "kit/core/system_utils.h"

namespace Quillon {

// --- an event -----------------------------------------------------------------------------------

static std::string TrackerLink(const AdService& service, const std::string& event, const AdLocation* location, const std::string& type,
                               const ImpressionData* data) {
  const auto text = [](const std::string& value) { return engine::PercentEncode(value); };
  std::string link = AppConfig::settings->ad_tracker_link;
  link += "?action=" + text(event) + "&ad_network=" + text(service.title) + "&ad_network_id=" + std::to_string(service.service_id) +
          "&ad_type=" + text(type);
  if (event == AdService::EVENT_SHOW) {
    // Shows of other types, such as panels, report a count of 0.
    const bool counts = type == AdData::TYPE_VIDEO || type == AdData::TYPE_INTERSTITIAL_VIDEO || type == AdData::TYPE_INTERSTITIAL;
    link += "&ad_count=" + std::to_string(counts ? AdsShown::total_shown : 0);
  }
  if (event == AdService::EVENT_SHOW || event == AdService::EVENT_CLICK || event == AdService::EVENT_FINISHED)
    AnalyticsHelper::AppendAdSourceParameterToURL(link, data);
  if (location)
    link += "&ad_id=" + std::to_string(location->ad_id) + "&ad_key=" + text(location->ad ? location->ad->key : "") +
            "&ad_location=" + text(location->keyword.keyword) + "&ad_campaign_id=" + std::to_string(location->campaign_id);
  return link;
}

void AdService::TrackEvent(const std::string& event_type, const AdLocation* location, const std::string& ad_type,
                           const ImpressionData* data, bool track_to_third_parties) {
  const auto& settings = AppConfig::settings;
  // TrackerLink reads the settings without asking, so nothing may pass here before they are
  // loaded.
  if (event_type.empty() || ad_type.empty() || title.empty() || !settings) return;
  if (event_type == EVENT_REQUEST && !settings->ad_requests_tracker_enabled) return;
  UpdateSessionAdStats(event_type, ad_type);
  // Raised before the trackers are told, since TrackAdImpressions reads the saved value: if 7 was
  // saved, they hear 8.
  AnalyticsHelper::IncreaseAdImpressionCounter();
  if (track_to_third_parties) AnalyticsHelper::TrackAdImpressions(title, event_type, location, ad_type, data, AdTrackers::ALL_TRACKERS);
  StatsTracker::CallUrl(TrackerLink(*this, event_type, location, ad_type, data));

  // The listener is told the keyword of the place, so events without a place end here.
  if (!location) return;
  const auto source = data ? std::optional(data->ad_source) : std::nullopt;
  if (event_type == EVENT_CLICK) QuillPulseListener::TrackAdClick(title, source, ad_type, location->keyword.keyword);
  if (event_type == EVENT_FINISHED) QuillPulseListener::TrackAdFinished(title, source, ad_type, location->keyword.keyword);
}

// --- trackers -----------------------------------------------------------------------------------

void AnalyticsHelper::IncreaseAdImpressionCounter() {
  SavedData::SetInt(TOTAL_ADS_SHOWED_SAVE_KEY, SavedData::GetInt(TOTAL_ADS_SHOWED_SAVE_KEY) + 1);
}

template <class Tracker, class Tell>
static void TellTrackers(int trackers, Tell&& tell) {
  // Each tracker interface has its own list, and the mask picks from it by shared bits: a mask of
  // 5 reaches trackers 1 and 4, not 2.
  for (const auto& tracker : RegisteredAdTrackers<Tracker>())
    if (tracker->GetTracker() & trackers) tell(*tracker);
}

void AnalyticsHelper::TrackAdImpressions(const std::string& ad_network, const std::string& event_type, const AdLocation* location,
                                         const std::string& ad_type, const ImpressionData* data, int trackers) {
  if (event_type != AdService::EVENT_SHOW || ad_type == AdData::TYPE_PANEL || !location) return;
  const std::string count = std::to_string(SavedData::GetInt(TOTAL_ADS_SHOWED_SAVE_KEY));
  try {
    TellTrackers<IOnTrackAdImpressionEvent>(
        trackers, [&](auto& tracker) { tracker.TrackAdImpressionEvent(ad_network, ad_type, count, location->keyword.keyword, data); });
    // Whole days since the first launch, rounded down: 200000 seconds give day 2. Without a first
    // launch time, or with a clock set back before it, the day event is left out, though the
    // impression has been told.
    const double seconds = engine::Time::WallSeconds() - SavedData::first_launch_timestamp;
    if (SavedData::first_launch_timestamp <= 0 || seconds < 0) return;
    TellTrackers<IOnTrackAdDayImpressionEvents>(trackers, [&](auto& tracker) {
      tracker.TrackAdDayImpressionEvents(static_cast<int>(seconds / 86400), ad_network, ad_type, count);
    });
  } catch (const std::exception&) {
    // An ad that nobody counted is no reason to disturb the game.
  }
}

// --- the address --------------------------------------------------------------------------------

void AnalyticsHelper::AppendAdSourceParameterToURL(std::string& url, const ImpressionData* data) {
  if (!data || url.empty()) return;
  url += GetStartOfQueryParameter(url) + "ad_source=" + (data->ad_source.empty() ? "unknown" : engine::PercentEncode(data->ad_source));
}
std::string AnalyticsHelper::GetStartOfQueryParameter(const std::string& url) {
  const auto query = url.find('?');
  // Text without a ? is either a bare address, which needs one, or a piece of a query, which goes
  // on with &. After a ? at the very end nothing is needed: "a?" gives an empty string, "a?b=1"
  // gives &.
  if (query == url.npos) return engine::IsWebAddress(url) ? "?" : "&";
  return query + 1 == url.size() ? "" : "&";
}

void StatsTracker::CallUrl(std::string url) {
  // An empty tracker link ends here too: TrackerLink then yields text that begins with ?action=,
  // which is no web address.
  if (!AppConfig::settings || !AppConfig::settings->ad_tracker_enabled || !engine::IsWebAddress(url)) return;
  const auto add = [&url](const std::string& name, const std::string& value) {
    // A parameter the caller has already set is kept. The names begin with &, so the address must
    // have its ? before this, as TrackerLink's does.
    if (url.find(name) == url.npos) url += name + engine::PercentEncode(value);
  };
  add("&platform=", AppConfig::platform_name);
  add("&bundle_id=", SystemUtils::GetBundleID());
  add("&app_version=", KitSettings::Get().app_version);
  // The lambda holds a copy of the address, as the answer may come after this call has returned.
  engine::Http::Send(engine::Program(), engine::HttpRequest::Get(url), [url](const engine::HttpAnswer& answer) {
    if (!answer.error.empty()) engine::Log::Message("Error while requesting url: " + url + " with error: " + answer.error);
  });
  using Utils::Debug::SDKDebug;
  SDKDebug::Log(SDKDebug::ServiceName::StatsTracker, "StatsTracker CallUrl (url: " + url + ")");
}

}  // namespace Quillon
