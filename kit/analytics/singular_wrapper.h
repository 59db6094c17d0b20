#pragma once
// SingularWrapper: the way to the attribution library, in its form for children: it shares no data and knows that its users are young.
// The app's configuration holds its key; without one the library tracks nothing in this run.

#include <string>

#include "engine/engine.h"

namespace Quillon {

class SingularWrapper : public engine::Component {
 public:
  static constexpr const char* SDK = "SingularSDK";
  static constexpr long long SESSION_TIMEOUT = 43200;  // seconds
  static constexpr double FIRST_OPEN_TIMEOUT = 5;

  static bool IsInitialized() { return initialized; }
  static void Init(const std::string& key, const std::string& secret);
  static void TrackEvent(const std::string& name, const engine::Json& values = engine::Json::object());  // once started

  static void SetCustomUserId(const std::string& id);  // whose device it is, as the club's accounts know it
  static void UnsetCustomUserId();

  void OnCreated() override;
  void OnFrame() override;
  static void Forget() { initialized = first_open_tracked = false; }

 private:
  static inline engine::Ref<SingularWrapper> instance;
  static inline bool initialized = false, first_open_tracked = false;
  double first_open_timeout = FIRST_OPEN_TIMEOUT;
};

}  // namespace Quillon
