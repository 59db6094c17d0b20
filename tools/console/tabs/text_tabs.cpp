// The console's tabs of lines: the log, the versions of all packages, and what the kit's services tell about themselves.

#include "kit/core/package_version.h"
#include "kit/core/sdk_debug.h"
#include "tools/console/content_text.h"
#include "tools/console/debug_console.h"
#include "tools/console/logs.h"

namespace Quillon::Utils::Debug::Console {
namespace {

void FillLogs(Page& page) {
  // The label is a function because it changes with the state: a press turns "Pause Logs" into
  // "Continue Logs" and back.
  page.Buttons({{[] { return Logs::logsActive ? "Pause Logs" : "Continue Logs"; }, Logs::ChangePauseState},
                {"Clear Warning",
                 [] {
                   // The warning is cleared in two places: in Logs, whose flag the tab's .warning
                   // reads, and on the console itself.
                   Logs::ClearWarningIndicator();
                   DebugConsole::instance->console->ClearWarning();
                 }},
                {"Copy Logs", [] { Logs::CopyLogs(false); }},
                {"Save Logs", [] { Logs::SaveLogs(false); }}});
  page.Get<ContentText>()->Show(Logs::lines);
}

// Adding the lines is kept apart from FillVersions, so filling the page again doesn't list the
// packages twice.
void ListVersions() {
  // Set before the loop, so that it already holds for the lines added there.
  Logs::versions.limit = 200;
  for (const PackageVersion& version : PackageVersions::All()) Logs::versions.AddLog(version.ToString(), engine::Color::FromHex("#54345c"));
}
void FillVersions(Page& page) { page.Get<ContentText>()->Show(Logs::versions); }

void FillServiceLogs(Page& page) {
  page.Buttons({{"Copy Logs", [] { Logs::CopyLogs(true); }}, {"Save Logs", [] { Logs::SaveLogs(true); }}});
  page.EveryFrame(Logs::TakeServiceLines);
  // An entry passes while its service is in test mode. The entry keeps the service as a number,
  // hence the cast back.
  page.Get<ContentText>()->Show(Logs::services, [](const LogEntry& entry) {
    return SDKDebug::IsServiceInTestMode(static_cast<SDKDebug::ServiceName>(entry.service));
  });
}

// One switch for each time a service has registered. It also puts the service into test mode.
void FillServices(Page& page) {
  // The number of registrations serves as the mark of change: when "2" becomes "3", the page is
  // filled again and gets the third switch.
  page.RefillWhen([] { return std::to_string(SDKDebug::Services().size()); });
  // The setter also reports a change of the service lines: no line was added, but the filter in
  // FillServiceLogs now answers differently for those already there.
  for (const SDKDebug::ServiceName service : SDKDebug::Services())
    page.Switch(
        engine::EnumName(service), [service] { return SDKDebug::IsServiceInTestMode(service); },
        [service](bool on) { SDKDebug::SetServiceInTestMode(service, on), Logs::services.Changed(); });
}

// The chain stops at the first tab that isn't accepted, and those after it are then not added.
[[maybe_unused]] const bool areKnown =
    DebugConsole::AddDefaultTab(
        {.order = 20, .name = "Versions", .fill = FillVersions, .pageTemplate = "console/lines", .start = ListVersions}) &&
    DebugConsole::AddDefaultTab(
        {.order = 30, .name = "Logs", .fill = FillLogs, .pageTemplate = "console/lines", .warning = [] { return Logs::warning; }}) &&
    DebugConsole::AddDefaultTab({.order = 50, .name = "SDK Debugging", .fill = FillServices}) &&
    DebugConsole::AddDefaultTab({.order = 60, .name = "SDK Debugging Logs", .fill = FillServiceLogs, .pageTemplate = "console/lines"});

}  // namespace
}  // namespace Quillon::Utils::Debug::Console
