#pragma once
// NoFillWrapper: stands behind all networks and never shows anything. When it is asked, nobody had an ad, and the log tells that now and
// then.

#include "kit/ads/core/ad_service.h"

namespace Quillon {

class NoFillWrapper : public AdService {
 public:
  static constexpr double EVENT_TIMEOUT = 10;  // seconds
  static constexpr int MAX_EVENTS_PER_SESSION = 10;

  NoFillWrapper() : AdService(SERVICE_NO_FILL) { state = STATE_ENABLED; }
  bool ShowAd(AdData& ad) override;

 private:
  double nextEventAvailableAt = 0;
  int eventsPerSession = 0;
};

}  // namespace Quillon
