#pragma once
// QuillPulseEvent: one analytics event, and its form on the way to the server: a flat record in which every value is a text.

#include <functional>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "kit/analytics/quill_pulse_config.h"
#include "kit/core/quill_tools.h"

namespace Quillon::QuillPulsePackage {

enum class EventType { defaultEvent = 0, customEvent = 1 };  // the package's own, or the game's

// In the order in which they are written. One without a value is left out there, but counts as a parameter.
using Parameters = std::vector<std::pair<std::string, std::optional<std::string>>>;
using SendResultAction = std::function<void(SendResult)>;

// What all records of a run have in common.
struct RunData {
  std::string installTimeStamp;  // milliseconds
  std::int64_t userID = 0;
  std::string sessionNumber, appID;
  int appVersionCode = 0;
  std::string country;
  int platform = 0, majorVersion = 0, minorVersion = 0;
  InstallRefererData installSource;
  std::optional<std::string> deviceID;
  std::optional<int> abTestId, abTestVariantId;
  std::int64_t timestamp = 0;  // of the moment at which the package's clock began, in milliseconds
};

struct QuillPulseEvent {
  std::string eventName;
  std::optional<Parameters> eventParameters;
  EventType eventType = EventType::defaultEvent;
  SendResultAction sendResultAction;
  bool isTrimmed = false;          // something was too long
  float realtimeSinceStartup = 0;  // when it was reported, on the package's clock

  std::string ToJson(const RunData& run) const;
  void InvokeResultAction(SendResult result) const;
};

// What is posted: records, already written, in their order.
std::string QuillPulseBatch(const std::string& value_schema, const std::vector<std::string>& records);

}  // namespace Quillon::QuillPulsePackage
