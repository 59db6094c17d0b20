/*
 * Holds the registered services and gathered lines in memory for the length of the run, while the
 * test-mode switches pass through SavedData and so outlast it.
 */
#include "kit/core/sdk_debug.h"

#include "kit/core/saved_data.h"

namespace Quillon::Utils::Debug {

static constexpr std::size_t kMostLines = 2000;
static std::vector<SDKDebug::ServiceName> services;
static std::deque<SDKDebug::Line> lines;
static int lineCount = 0;

static std::string SwitchKey(SDKDebug::ServiceName service) { return "SDKDebugging_" + engine::EnumName(service) + "_enabled"; }

void SDKDebug::InitDebugService(ServiceName service) {
  // Stored before the signal goes out, so a listener that reads Services() already finds it.
  services.push_back(service);
  onServiceAdded(service);
}
bool SDKDebug::IsServiceInTestMode(ServiceName service) { return SavedData::GetInt(SwitchKey(service)) == 1; }
void SDKDebug::SetServiceInTestMode(ServiceName service, bool on) { SavedData::SetInt(SwitchKey(service), on); }

void SDKDebug::Log(ServiceName service, const std::string& message) {
  lines.push_front({service, message, engine::Time::WallSeconds()});
  ++lineCount;
  // lineCount keeps growing past the trim: after 2001 calls it says 2001, with 2000 lines held.
  if (lines.size() > kMostLines) lines.pop_back();
}

const std::vector<SDKDebug::ServiceName>& SDKDebug::Services() { return services; }
const std::deque<SDKDebug::Line>& SDKDebug::Lines() { return lines; }
int SDKDebug::LineCount() { return lineCount; }

}  // namespace Quillon::Utils::Debug
