#pragma once
// Logs: what the program has logged, from its start on and whether or not the console is open.

#include "tools/console/lines.h"

namespace Quillon::Utils::Debug::Console {

class Logs {
 public:
  static inline Lines lines, versions, services;       // the tabs "Logs", "Versions" and "SDK Debugging Logs"
  static inline bool logsActive = true;                // paused, what comes is lost
  static inline std::optional<engine::Color> warning;  // something went wrong: red for errors, yellow for less

  static LogEntry& Print(const std::string& text);  // an answer to whoever uses the console
  static void ChangePauseState() { logsActive = !logsActive; }
  static void ClearWarningIndicator() { has_errors = false; }
  // The whole texts of all lines: the services' own records, or everything else.
  static std::string GetContentText(bool ofServices);
  static void CopyLogs(bool ofServices);
  static void SaveLogs(bool ofServices);  // into the data folder

  static void Start();  // listens from now on
  static void Stop();   // nobody will ever look
  static void TakeServiceLines();

 private:
  static void HandleLog(const engine::LogLine& line);
  static std::string GetLogsText();
  static inline bool has_errors = false;
  static inline engine::LogLine lastDebugLog;
  static inline int lastLogEntry = 0;
  static inline engine::Subscription listening = 0;
  static inline int serviceLinesTaken = 0;
};

}  // namespace Quillon::Utils::Debug::Console
