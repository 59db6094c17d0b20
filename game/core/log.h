#pragma once
// Log: the game's log. A message belongs to an area and passes only while logging is on and its area is in the pass-through
// list; the developer console switches that. At every launch logging is off. A closed gate costs no formatting.
//
//   Log::MessageFormat(LogArea::Movement, "[{0}] Walk to {1}", Name(), Colors::orange, target);
//
// A colour beside an argument colours that argument.

#include <string>
#include <variant>
#include <vector>

#include "game/core/words.h"

NAMED_ENUM(LogArea, Default = 0, PetActions = 1, Movement = 2, LevellingSystem = 3, Sounds = 4, QuillPulseEvents = 5, Aging = 6,
           FindBunnies = 7, JumperCollision = 8)

namespace Colors {
inline constexpr Color red{1, 0, 0, 1}, green{0, 1, 0, 1}, yellow{1, 0.92f, 0.016f, 1}, orange{1, 0.65f, 0, 1}, white{1, 1, 1, 1};
}

class Log {
 public:
  using Argument = std::variant<engine::FormatValue, Color>;

  static void Message(const std::string& msg) { Message(msg, LogArea::Default); }
  static void Message(const std::string& msg, Color color, const Component* context = nullptr);
  static void Message(const std::string& msg, LogArea area);
  static void Message(const std::string& msg, Color color, LogArea area);
  template <class... Args>
  static void MessageFormat(LogArea area, std::string_view format, const Args&... args) {
    if (Passes(area)) Write(FormatString(format, {AsArgument(args)...}));
  }
  static void Error(const std::string& msg, const Component* context = nullptr);
  template <class... Args>
  static void ErrorFormat(const Component* context, std::string_view format, const Args&... args) {
    if (IsOn()) Error(FormatString(format, {AsArgument(args)...}), context);
  }

  // Only the first call has an effect.
  static void Initialize(const std::vector<std::string>& passThroughAreas, const std::string& defaultArea, bool ignoreLogs);
  static void UpdateLoggerState(bool ignoreLogs, const std::vector<std::string>& passThroughAreas);
  static std::string WrapWithColorTag(const std::string& msg, Color color);
  // Never fails: a format that does not fit its arguments is reported and comes back inside an explanation.
  static std::string FormatString(std::string_view format, const std::vector<Argument>& args);

  static bool IsOn();
  static bool Passes(LogArea area);

 private:
  static void Write(const std::string& text, const Component* context = nullptr);
  static Argument AsArgument(Color color) { return color; }
  static Argument AsArgument(Vec3 v) { return engine::FormatValue(Format("({0:F3}, {1:F3}, {2:F3})", v.x, v.y, v.z)); }
  template <class T>
  static Argument AsArgument(const T& value) {
    if constexpr (engine::NamedEnum<T>) return engine::FormatValue(EnumName(value));
    else return engine::FormatValue(value);
  }
};

// The settings of the log, kept in the preferences.
class LogWrapperManager {
 public:
  static constexpr LogArea DEFAULT_AREA = LogArea::Default;
  static constexpr const char* IGNORE_LOGS_SAVE_KEY = "log_wrapper_ignore_logs";
  static constexpr const char* PASS_THROUGH_AREAS_SAVE_KEY = "log_wrapper_pass_through_areas";

  static void OnProjectLoad() { InitializeLogDLL(); }
  static void InitializeLogDLL();
  static std::vector<LogArea> GetLogAreas();
  static std::vector<LogArea> GetAllLogAreas();
  static std::vector<std::string> ConvertAreaListToString(const std::vector<LogArea>& areas);
  static bool GetIgnoreLogs();
  static bool IsLoggingEnabled();
  static void UpdateLoggerState(bool ignoreLogs, const std::vector<LogArea>& areas);
  static void EnableLogging() { UpdateLoggerState(false, GetAllLogAreas()); }
  static void DisableLogging() { UpdateLoggerState(true, {DEFAULT_AREA}); }
};
