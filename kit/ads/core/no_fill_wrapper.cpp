/*
 * Refuses each ad it is asked to show and logs at most ten refusals per wrapper, with at least ten
 * seconds between two of them.
 */
#include "kit/ads/core/no_fill_wrapper.h"

namespace Quillon {

bool NoFillWrapper::ShowAd(AdData& ad) {
  const double now = engine::Time::Unscaled();
  if (now <= nextEventAvailableAt || eventsPerSession >= MAX_EVENTS_PER_SESSION) return false;
  engine::Log::Message("NoFillWrapper::ShowAd Tracking event No Fill for '" + ad.ad_location->keyword.keyword + "' location");
  nextEventAvailableAt = now + EVENT_TIMEOUT;
  ++eventsPerSession;
  return false;
}

}  // namespace Quillon
