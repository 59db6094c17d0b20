#pragma once
// What the analytics server says about events: which may be sent, how often, by what share of the players, and where to. Field names are
// the keys of its answer.

#include <cstdint>
#include <deque>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/enum.h"
#include "engine/base/fields.h"

namespace Quillon::QuillPulsePackage {

NAMED_ENUM(SendResult, Success = 0, SuccessTrimmed = 1, FailedSessionTooLong = 2, FailedEventTypeDisabled = 3,
           FailedEventConfigDoesNotExist = 4, FailedEventDisabled = 5, FailedEventPercentage = 6, FailedEventTrackLimitsReached = 7,
           FailedThrottleLimitsReached = 8, FailedParameterCountExceeded = 9)

struct KeyValue {
  std::string k, v;
  FIELDS(k, v)
};

// The rule for one event. What stands below its fields belongs to this run.
struct EventConfig {
  std::string ev;   // the event's name
  bool en = false;  // it may be sent
  int mts = 0;      // most times in a run; negative = no limit
  int mp = 0;       // most parameters; negative = no limit
  double p = 0;     // share of the players who send it, 0..1
  std::vector<KeyValue> pr;
  FIELDS(ev, en, mts, mp, p, pr)

  std::string GetString(const std::string& key, const std::string& otherwise = "") const;
  int GetInt(const std::string& key, int otherwise) const;
  float GetFloat(const std::string& key, float otherwise) const;
  bool GetBool(const std::string& key) const;

  // Whether an event of this kind may go now, for a player with this share value. Asking doesn't count.
  SendResult Check(double share, std::size_t parameters) const;
  // One has gone, reported at `when`. Too many in a short time end it for this run.
  void Count(float when, double now);

  std::optional<int> leftEvents;  // none = not yet counted
  bool eventThrottlingEnabled = false, eventThrottlingReached = false;
  double eventThrottlingWindow = 0;  // seconds
  int eventThrottlingThreshold = 0;
  std::deque<float> lastEvents;  // when those within the window were reported
};

struct QuillPulseConfig {
  std::string country, trackingEndpoint;
  bool defaultEventsEnabled = false, customEventsEnabled = false;
  double maxSessionLength = 0;  // seconds
  std::string value_schema;     // goes along with every batch
  int platformId = 0;
  std::int64_t timestamp = 0;  // of the answer, in milliseconds
  bool eventThrottlingEnabled = false;
  int eventThrottlingWindow = 0, eventThrottlingThreshold = 0;
  std::optional<std::vector<EventConfig>> defaultEvents;  // without them it is no configuration
  std::vector<EventConfig> customEvents;
  FIELDS(country, trackingEndpoint, defaultEventsEnabled, customEventsEnabled, maxSessionLength, value_schema, platformId, timestamp,
         eventThrottlingEnabled, eventThrottlingWindow, eventThrottlingThreshold, defaultEvents, customEvents)

  bool IsValid() const { return defaultEvents && !trackingEndpoint.empty(); }
  EventConfig* Find(const std::string& event);
  void SetThrottlingParameters();  // of every rule, when throttling is on
};

}  // namespace Quillon::QuillPulsePackage
