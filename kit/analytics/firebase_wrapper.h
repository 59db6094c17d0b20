#pragma once
// FirebaseWrapper: the way to the app-analytics library. It is ready once the library says that it can work here and the app's
// configuration has arrived; events from before wait for that. Where the configuration switches collection off, they are dropped.

#include <string>
#include <vector>

#include "engine/engine.h"

namespace Quillon {

struct GoogleAnalytics {
  static bool CanSendEvent();  // whether players of this country may be counted
};

class FirebaseWrapper : public engine::Component {
 public:
  static constexpr const char *APP = "Firebase.FirebaseApp", *ANALYTICS = "Firebase.Analytics.FirebaseAnalytics";
  using Parameters = engine::Json;  // names with their texts and numbers, in order

  static bool IsInitialized() { return firebase_initialized; }
  static void LogEvent(const std::string& name, Parameters parameters = Parameters::object());
  static void TrackEvent(const std::string& category, const std::string& action, const std::string& label, double value);
  static void TrackGenericEvent(const std::string& name);  // dropped when it comes too early

  void OnCreated() override;
  void OnFirstRun() override;
  static void Forget();

 private:
  static constexpr std::size_t kMostWaiting = 100;
  engine::Routine WaitForConfig();
  static inline engine::Ref<FirebaseWrapper> instance;
  static inline bool analytics_enabled = false, firebase_initialized = false;
  static inline std::vector<std::pair<std::string, Parameters>> waiting;
};

}  // namespace Quillon
