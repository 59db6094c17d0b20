#pragma once
// EngineAnalyticsWrapper: the way to the engine's own analytics service, which starts when somebody first sends an event. Nobody in this game
// does.

#include <string>

#include "engine/base/json.h"

namespace Quillon {

struct EngineAnalyticsWrapper {
  static constexpr const char *SERVICES = "EngineServices", *ANALYTICS = "EngineAnalytics";
  static void TrackCustomEvent(const std::string& event_name, const engine::Json& parameters = engine::Json::object());
  static bool IsInitialized();
};

}  // namespace Quillon
