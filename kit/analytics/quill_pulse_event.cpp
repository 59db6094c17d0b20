/*
 * Turns an event and the data of its run into JSON text, and joins such texts into the body of a
 * post. ToJson writes one record; QuillPulseBatch puts finished records in unchanged, so each must
 * already be complete JSON.
 */
#include "kit/analytics/quill_pulse_event.h"

namespace Quillon::QuillPulsePackage {

using engine::Json;

static Json ToObject(const Parameters& parameters) {
  // Starts as an object, so that an empty list gives {} and not null. If a key occurs twice, the
  // later value stays.
  Json object = Json::object();
  for (const auto& [key, value] : parameters)
    if (value) object[key] = *value;
  return object;
}

std::string QuillPulseEvent::ToJson(const RunData& run) const {
  Json record = Json::object();
  const auto put = [&record](const char* key, const std::optional<std::string>& value) {
    if (value) record[key] = *value;
  };
  const auto number = [](const std::optional<int>& value) { return value ? std::optional(std::to_string(*value)) : std::nullopt; };
  // The event's seconds are added to the clock's beginning: 1700000000000 and 2.5 s give
  // "1700000002500".
  put("t", std::to_string(run.timestamp + static_cast<std::int64_t>(realtimeSinceStartup * 1000.0)));
  put("it", run.installTimeStamp);
  put("uid", std::to_string(run.userID));
  put("sn", run.sessionNumber);
  put("aid", run.appID);
  put("av", number(run.appVersionCode));
  put("ev", eventName);
  put("c", run.country);
  put("p", number(run.platform));
  put("did", run.deviceID);
  put("qpmaj", number(run.majorVersion));
  put("qpmin", number(run.minorVersion));
  put("istn", run.installSource.name);
  put("istm", run.installSource.medium);
  put("ists", run.installSource.source);
  put("abid", number(run.abTestId));
  put("abv", number(run.abTestVariantId));
  if (eventParameters) record["ep"] = ToObject(*eventParameters);
  record["up"] = {{"m", "sp"}};
  // Bytes that aren't valid UTF-8 are replaced; the default handling would throw, and names and
  // parameters can hold any text.
  return record.dump(-1, ' ', false, Json::error_handler_t::replace);
}

void QuillPulseEvent::InvokeResultAction(SendResult result) const {
  // Only a success is changed by trimming; a refusal keeps its own reason.
  if (sendResultAction) sendResultAction(result == SendResult::Success && isTrimmed ? SendResult::SuccessTrimmed : result);
}

std::string QuillPulseBatch(const std::string& value_schema, const std::vector<std::string>& records) {
  std::string batch = "{";
  if (!value_schema.empty()) batch += "\"value_schema\": \"" + value_schema + "\",";  // it comes ready for this
  batch += "\"records\": [";
  // The first record is known by its address, not its text, so equal records still get their
  // commas: [{"value":A},{"value":A}].
  for (const std::string& record : records) batch += (&record == &records.front() ? "{\"value\":" : ",{\"value\":") + record + "}";
  return batch + "]}";
}

}  // namespace Quillon::QuillPulsePackage
