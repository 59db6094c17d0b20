#pragma once
// Which of the club's events the app-analytics service may get, and how often in a run of the program.

#include <string>
#include <vector>

#include "engine/base/fields.h"

namespace Quillon::Subscription::Analytics {

struct SubscriptionEvent {
  std::string ev;
  int mev = 0;  // how often it may still be sent
  bool en = false;
  FIELDS(ev, mev, en)
};

struct SubscriptionParentEvent {
  std::string ev;
  int mev = 0;
  bool en = false;
  std::vector<SubscriptionEvent> sev;
  FIELDS(ev, mev, en, sev)
  bool CanSendSubEvent(const std::string& subEvent);  // true counts as sent
};

struct SubscriptionEventsConfig {
  std::vector<SubscriptionParentEvent> trackedEvents;
  FIELDS(trackedEvents)
  bool CanSendEvent(const std::string& event, const std::string& subEvent);  // true counts as sent
};

}  // namespace Quillon::Subscription::Analytics
