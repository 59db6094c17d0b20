/*
 * Decides from the server's rules whether an event may go, and keeps the tally that limits how
 * often. Find gives the rule for a name, Check only reads it, and Count, called once Check has
 * succeeded, changes it: it lowers leftEvents and may switch the rule off for the run.
 * SetThrottlingParameters must first copy the common limits into the rules, or Count never
 * throttles.
 */
#include "kit/analytics/quill_pulse_config.h"

#include "kit/core/math_utils.h"
#include "kit/core/sdk_debug.h"

namespace Quillon::QuillPulsePackage {

std::string EventConfig::GetString(const std::string& key, const std::string& otherwise) const {
  const auto at = std::ranges::find(pr, key, &KeyValue::k);
  return at != pr.end() ? at->v : otherwise;
}
int EventConfig::GetInt(const std::string& key, int otherwise) const {
  // Text that yields no whole number, or one beyond the range of int, gives the fallback: "12"
  // becomes 12, "3000000000" doesn't fit.
  const auto number = engine::ParseWhole(GetString(key));
  return number && std::in_range<int>(*number) ? static_cast<int>(*number) : otherwise;
}
float EventConfig::GetFloat(const std::string& key, float otherwise) const {
  const std::string text = GetString(key);
  return text.empty() ? otherwise : MathUtils::ParseFloat(text, otherwise);
}
bool EventConfig::GetBool(const std::string& key) const {
  const std::string text = engine::ToLower(GetString(key));
  return text == "true" || text == "t" || text == "1";
}

SendResult EventConfig::Check(double share, std::size_t parameters) const {
  // Count clears `en` too when it throttles, so the second flag tells that case from an event the
  // server disabled.
  if (!en) return eventThrottlingReached ? SendResult::FailedThrottleLimitsReached : SendResult::FailedEventDisabled;
  // With p = 0.25, a player whose share is 0.3 is refused, and one at exactly 0.25 still sends.
  if (p < share) return SendResult::FailedEventPercentage;
  if (mts >= 0 && leftEvents.value_or(mts) <= 0) return SendResult::FailedEventTrackLimitsReached;
  if (mp >= 0 && parameters > static_cast<std::size_t>(mp)) return SendResult::FailedParameterCountExceeded;
  return SendResult::Success;
}

void EventConfig::Count(float when, double now) {
  if (mts >= 0) leftEvents = leftEvents.value_or(mts) - 1;
  if (!eventThrottlingEnabled) return;
  // With a window of 10 and a threshold of 3, reports at 1, 4 and 8 seconds ban the event at the
  // third, which itself still goes because Check came before. Had the third come at 12, the first
  // would have dropped out, leaving two.
  lastEvents.push_back(when);
  while (!lastEvents.empty() && lastEvents.front() + eventThrottlingWindow < now) lastEvents.pop_front();
  if (static_cast<int>(lastEvents.size()) < eventThrottlingThreshold) return;
  en = false;
  eventThrottlingReached = true;
  using Utils::Debug::SDKDebug;
  SDKDebug::Log(SDKDebug::ServiceName::QuillPulse,
                "EventConfig::UpdateThrottling(QuillPulseEvent) - " + ev + " is banned for this session!");
}

EventConfig* QuillPulseConfig::Find(const std::string& event) {
  // Default rules are searched first and win over a custom rule of the same name. defaultEvents
  // must hold a value, which IsValid ensures. The pointer leads into the list itself, so that
  // Count changes the stored rule.
  for (std::vector<EventConfig>* list : {&*defaultEvents, &customEvents})
    if (const auto at = std::ranges::find(*list, event, &EventConfig::ev); at != list->end()) return &*at;
  return nullptr;
}

void QuillPulseConfig::SetThrottlingParameters() {
  if (!eventThrottlingEnabled) return;
  for (std::vector<EventConfig>* list : {&*defaultEvents, &customEvents})
    for (EventConfig& rule : *list) {
      rule.eventThrottlingEnabled = true;
      rule.eventThrottlingWindow = eventThrottlingWindow;
      rule.eventThrottlingThreshold = eventThrottlingThreshold;
    }
}

}  // namespace Quillon::QuillPulsePackage
