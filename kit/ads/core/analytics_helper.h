#pragma once
// AnalyticsHelper: tells of ads. Shows go to the trackers that the analytics packages registered, and every event to the address that the
// app's configuration names, if any.

#include <string>

#include "kit/ads/core/ad_location.h"
#include "kit/core/ad_tracking.h"

namespace Quillon {

struct AnalyticsHelper {
  static constexpr const char* TOTAL_ADS_SHOWED_SAVE_KEY = "total_ads_finished";

  static void IncreaseAdImpressionCounter();
  // Only shows at a place of the app count, and no panels.
  static void TrackAdImpressions(const std::string& ad_network, const std::string& event_type, const AdLocation* location,
                                 const std::string& ad_type, const ImpressionData* data, int trackers);
  static void AppendAdSourceParameterToURL(std::string& url, const ImpressionData* data);
  static std::string GetStartOfQueryParameter(const std::string& url);
};

struct StatsTracker {
  static void CallUrl(std::string url);  // nobody waits for the answer
};

}  // namespace Quillon
