#pragma once
// QuillPulseEventsManager: the game's single entry to analytics. It is there whenever game code has something to report;
// no scene has to hold it.
//
//   QuillPulseEventsManager::SendCustomEvent("Player Behavior", "Progress", "Pets", "dog_hatched", PlayTime());

#include <string>

#include "engine/base/signal.h"

class QuillPulseEventsManager {
 public:
  struct Event {
    const std::string &eventName, &category, &subCategory, &statName;
    int value;
  };
  // `value` is -1 where there is nothing to measure. A run that has sent more than 450 events reports that once.
  static void SendCustomEvent(const std::string& eventName, const std::string& category, const std::string& subCategory,
                              const std::string& statName, int value);
  // Raised before an event is handed on; the game writes its log line here.
  static inline constinit engine::Signal<const Event&> onSending;

 private:
  static void CheckEventCounter();
  static inline int sessionEventsCounter = 0;
  static inline bool sessionEventsHitMaximum = false;
};
