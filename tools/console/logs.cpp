/*
 * Gathers what the engine logs and what the services record, and hands it out as one text. The
 * engine's lines arrive through a subscription, while the services' records are fetched only when
 * TakeServiceLines is called. Both end up as numbered entries in Lines, and GetContentText uses
 * the numbers to put entries of several tabs into one order. Copying and saving share that text
 * and differ only in where it goes.
 */
#include "tools/console/logs.h"

#include "kit/ads/core/ad_services.h"
#include "kit/core/app_config.h"
#include "kit/core/file_wrapper.h"
#include "kit/core/sdk_debug.h"
#include "kit/core/system_utils.h"

namespace Quillon::Utils::Debug::Console {

// --- gathering ----------------------------------------------------------------------------------

void Logs::Start() {
  // Dropping the earlier subscription first keeps a second Start from recording each line twice.
  // It empties the tab as well.
  Stop();
  listening = engine::Log::onLine.Add(engine::Program(), HandleLog);
}
void Logs::Stop() {
  engine::Log::onLine.Remove(listening);
  lines = {};
}
AT_START(ProgramStart, Logs::Start);

static engine::Color ColorOf(engine::LogKind kind) {
  // Indexed by the value of LogKind, so the order here has to follow that enum.
  static constexpr const char* kColors[] = {"#c2203e", "#9a6200", "#54345c", "#c2203e"};
  return engine::Color::FromHex(kColors[static_cast<int>(kind)]);
}

void Logs::HandleLog(const engine::LogLine& line) {
  if (!logsActive) return;
  if (line.kind == engine::LogKind::Error || line.kind == engine::LogKind::Exception) {
    // Remembered so that a later warning can't turn the red mark yellow. ClearWarningIndicator
    // resets only this flag, not the colour in `warning`.
    has_errors = true;
    warning = engine::Color::FromHex("#f0353f");
  } else if (line.kind == engine::LogKind::Warning && !has_errors) {
    warning = engine::Color::FromHex("#ffeb04");
  }
  std::string text = WithoutColors(line.text) + "\n" + line.place + (line.place.empty() ? "" : "\n") + engine::Scenes::Active().Name() +
                     "\n" + TimeText(engine::Time::WallSeconds()) + "\n";
  // The raw line is compared, since the finished text holds the time and would differ with every
  // repeat. Find gives null once the entry has been pushed out by newer ones, and then the repeat
  // starts an entry of its own.
  LogEntry* last = line.text == lastDebugLog.text && line.place == lastDebugLog.place ? lines.Find(lastLogEntry) : nullptr;
  if (last) {
    ++last->counter;
    // The text is replaced too, so a counted entry shows the scene and time of its latest repeat.
    return lines.UpdateText(*last, std::move(text));
  }
  lastLogEntry = lines.AddLog(std::move(text), ColorOf(line.kind)).number;
  lastDebugLog = line;
}

LogEntry& Logs::Print(const std::string& text) { return lines.AddLog(text, ColorOf(engine::LogKind::Message)); }

// SDKDebug has the newest first.
void Logs::TakeServiceLines() {
  const auto& all = SDKDebug::Lines();
  // The count can run ahead of what is still kept, hence the smaller of the two. With 5 taken and
  // a count of 8, fresh is 3 and the loop takes 2, 1, 0: the oldest of the new ones first.
  const int fresh = std::min(SDKDebug::LineCount() - serviceLinesTaken, static_cast<int>(all.size()));
  serviceLinesTaken = SDKDebug::LineCount();
  for (int i = fresh - 1; i >= 0; --i) {
    const SDKDebug::Line& line = all[static_cast<std::size_t>(i)];
    services.AddLog(line.message + "\n" + TimeText(line.time) + "\n", ColorOf(engine::LogKind::Message)).service =
        static_cast<int>(line.service);
  }
}

// --- taking along -------------------------------------------------------------------------------

std::string Logs::GetContentText(bool ofServices) {
  std::vector<const LogEntry*> entries;
  const auto add = [&entries](const Lines& some) {
    for (const LogEntry& entry : some.All()) entries.push_back(&entry);
  };
  // The services' records are fetched first, so the text is up to date even if their tab was never
  // opened. Nothing is added to the lists after that, which keeps the gathered pointers valid.
  if (ofServices) TakeServiceLines(), add(services);
  else add(versions), add(lines);
  std::ranges::sort(entries, {}, &LogEntry::number);
  std::string text;
  for (const LogEntry* entry : entries) text += entry->full_text + "\n";
  return text;
}

std::string Logs::GetLogsText() {
  // The answers go through Print into `lines`, so they become part of the text gathered below and
  // also appear in the tab.
  const auto print = [](const char* name, bool on) { Print(engine::Format("AppConfig.settings.{0}: {1}", name, on)); };
  if (const auto& settings = AppConfig::settings) {
    print("ads_enabled", settings->ads_enabled);
    print("rewarded_ads_enabled", settings->rewarded_ads_enabled);
    print("interstitial_ads_enabled", settings->interstitial_ads_enabled);
  }
  Print(engine::Format("AdServices.state: {0}", static_cast<int>(AdServices::state)));
  return GetContentText(false);
}

void Logs::CopyLogs(bool ofServices) {
  engine::Platform::SetClipboard(ofServices ? GetContentText(true) : GetLogsText());
  engine::Log::Message("Logs were coppied");
}

void Logs::SaveLogs(bool ofServices) {
  // From "2024-06-04 17:05:09.250" this takes "17:05", so two saves within a minute get the same
  // name.
  const std::string name = "_" + SystemUtils::GetBundleID() + "_" + TimeText(engine::Time::WallSeconds()).substr(11, 5) +
                           (ofServices ? "_sdk_logs" : "_logs") + ".txt";
  const auto path = engine::Files::Persistent() / name;
  FileWrapper::WriteFileAsync(engine::Program(), path, ofServices ? GetContentText(true) : GetLogsText(), [path](FileTaskCode code) {
    if (code == FileTaskCode::Success) engine::Log::Message("Logs were saved in: " + path.string());
    else engine::Log::Error("Logs could not be saved in: " + path.string());
  });
}

}  // namespace Quillon::Utils::Debug::Console
