/*
 * Sends custom events to the engine's analytics service through native calls, each as a name and
 * its parameters in JSON text. TrackCustomEvent sets the service up through Start on its first
 * call, answering the consents it asks for, and then passes the event on.
 */
#include "kit/analytics/engine_analytics_wrapper.h"

#include "engine/base/native.h"
#include "kit/core/sdk_debug.h"

namespace Quillon {

using engine::AskNative, engine::Native;
using Utils::Debug::SDKDebug;

static void Log(const std::string& text) { SDKDebug::Log(SDKDebug::ServiceName::VelmorAnalytics, "[EngineAnalytics] " + text); }

bool EngineAnalyticsWrapper::IsInitialized() { return AskNative<std::string>(SERVICES, "state", "") == "Initialized"; }

// The one consent that the service may ask for is declined.
static bool Start() try {
  SDKDebug::InitDebugService(SDKDebug::ServiceName::VelmorAnalytics);
  if (!EngineAnalyticsWrapper::IsInitialized()) Native::Call(EngineAnalyticsWrapper::SERVICES, "initialize");
  const auto consents = engine::ParseJson(AskNative<std::string>(EngineAnalyticsWrapper::ANALYTICS, "checkForRequiredConsents", "[]"));
  std::string names;
  for (const engine::Json& consent : consents) {
    names += "\n" + consent.get<std::string>();
    if (consent == "PIPL") Native::Call(EngineAnalyticsWrapper::ANALYTICS, "provideOptInConsent", {std::string("PIPL"), false});
  }
  Log("Required Consents:" + names);
  Log("SDK Initialized");
  return true;
} catch (const std::exception& problem) {
  Log(problem.what());
  return true;  // a consent that cannot be checked holds nothing up
}

void EngineAnalyticsWrapper::TrackCustomEvent(const std::string& event_name, const engine::Json& parameters) {
  // The static runs Start once, on the first call, and later calls reuse its answer. It stands
  // above the name check, so an empty name sends nothing but still starts the service.
  static const bool isStarted = Start();
  if (!isStarted || event_name.empty()) return;
  Log("Tracking event: " + event_name + ", with parameters: " + parameters.dump(2));
  Native::Call(ANALYTICS, "recordEvent", {event_name, parameters.dump()});
}

}  // namespace Quillon
