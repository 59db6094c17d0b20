#include "kit/club/data/subscription_events_config.h"

#include <algorithm>

namespace Quillon::Subscription::Analytics {

static bool MayPass(const auto& rule, const std::string& event) { return rule.ev == event && rule.en && rule.mev > 0; }

bool SubscriptionParentEvent::CanSendSubEvent(const std::string& subEvent) {
  if (subEvent.empty()) return true;
  const auto rule = std::ranges::find_if(sev, [&](const SubscriptionEvent& one) { return MayPass(one, subEvent); });
  if (rule == sev.end()) return false;
  --rule->mev;
  return true;
}

bool SubscriptionEventsConfig::CanSendEvent(const std::string& event, const std::string& subEvent) {
  const auto rule = std::ranges::find_if(trackedEvents, [&](auto& one) { return MayPass(one, event) && one.CanSendSubEvent(subEvent); });
  if (rule == trackedEvents.end()) return false;
  --rule->mev;
  return true;
}

}  // namespace Quillon::Subscription::Analytics
