#pragma once
// The log. Lines have a kind; whoever wants them listens to Log::onLine, on the main thread. Lines that a listener
// logs itself reach the terminal but no listener, so nobody can end up answering himself.

#include <string>
#include <string_view>

#include "engine/base/signal.h"

namespace engine {

enum class LogKind { Error, Warning, Message, Exception };
struct LogLine {
  LogKind kind;
  std::string text, place;  // place: file and field, object path, or empty
};

struct Log {
  static void Message(std::string_view text, std::string_view place = {});
  static void Warning(std::string_view text, std::string_view place = {});
  static void Error(std::string_view text, std::string_view place = {});
  static Signal<const LogLine&>& onLine;
  static void Write(LogLine line);
  static int ErrorCount();        // errors and exceptions since the start; headless runs and tests look at it
  static void SetQuiet(bool on);  // nothing on the terminal; listeners still get everything
};

}  // namespace engine
