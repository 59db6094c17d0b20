/*
 * Gates, colours and writes log messages, with one LogState shared by all callers. At start
 * LogWrapperManager reads the saved areas and hands them to Initialize; its own UpdateLoggerState
 * later saves a new choice and applies it at once. A formatted message asks the gate first, then
 * FormatString pairs arguments with colours, wraps their placeholders in tags and fills in the
 * values.
 */
#include "game/core/log.h"

#include <bitset>

using engine::FormatValue;
using engine::Preferences;

namespace {

struct LogState {
  // Closed from the start, so messages and errors sent before Initialize are dropped too.
  bool initialized = false, ignoreLogs = true;
  std::string defaultArea = "Default";
  std::vector<std::string> passThroughAreas;
  std::bitset<32> open;  // the same list by number: the gate is asked all the time

  // A name that is no LogArea stays in the list but opens nothing. Area values must stay below 32,
  // as std::bitset::set throws beyond its size.
  void SetAreas(const std::vector<std::string>& names) {
    passThroughAreas = names;
    open.reset();
    for (const std::string& name : names)
      if (auto area = EnumFromName<LogArea>(name)) open.set(static_cast<std::size_t>(*area));
  }
};
LogState& State() {
  // Built on first use, so that start-up code in other files can log without depending on the
  // order of static initialisation.
  static LogState state;
  return state;
}

// Pairs that leave FilterArgsPairs have an argument in each case; only the colour may be absent.
// FormatString relies on this when it dereferences arg.
struct ArgsPair {
  std::optional<FormatValue> arg;
  std::optional<Color> color;
};

// A colour next to an argument, before or after it, colours that argument.
std::vector<ArgsPair> FilterArgsPairs(const std::vector<Log::Argument>& args) {
  // For (name, orange, target) orange joins name, and target stays plain. For (orange, target) the
  // colour waits for target. Of two colours waiting together the later one wins, and a colour left
  // over at the end is dropped.
  std::vector<ArgsPair> pairs;
  ArgsPair current;
  for (const Log::Argument& one : args) {
    if (auto* color = std::get_if<Color>(&one)) {
      current.color = *color;
    } else {
      if (current.arg) pairs.push_back(std::exchange(current, {}));
      current.arg = std::get<FormatValue>(one);
    }
    if (current.arg && current.color) pairs.push_back(std::exchange(current, {}));
  }
  if (current.arg) pairs.push_back(current);
  return pairs;
}

void CheckArgumentCount(std::string_view format, std::size_t count) {
  // A placeholder used twice counts twice, so "{0} {0}" has room for two arguments. Too few
  // arguments pass here.
  const auto places = std::min(std::count(format.begin(), format.end(), '{'), std::count(format.begin(), format.end(), '}'));
  if (places < static_cast<std::ptrdiff_t>(count))
    throw std::invalid_argument(
        "There are more arguments provided than expected by the Input string format items (\"{0} {1}\" etc.)\n"
        "Input string: '" +
        std::string(format) + "'. Args count: " + std::to_string(count));
}

// Colours go to the placeholders in the order in which they stand in the text.
std::string AddColorTags(std::string format, const std::vector<ArgsPair>& pairs) {
  std::size_t from = 0;
  for (const ArgsPair& pair : pairs) {
    const std::size_t open = format.find('{', from), close = format.find('}', from);
    if (open == format.npos || close == format.npos || close < open)
      throw std::invalid_argument("Input string was not in a correct format.");
    // A pair without colour still uses up its placeholder, or the next colour would land one place
    // too early.
    from = close + 1;
    if (!pair.color) continue;
    const std::string wrapped = Log::WrapWithColorTag(format.substr(open, close - open + 1), *pair.color);
    format.replace(open, close - open + 1, wrapped);
    // Continues behind the closing tag; the wrapped text still holds its braces and would be found
    // again. "[{0}]" in orange becomes "[<color=#FFA600>{0}</color>]".
    from = open + wrapped.size();
  }
  return format;
}

}  // namespace

bool Log::IsOn() { return !State().ignoreLogs; }
bool Log::Passes(LogArea area) {
  const auto bit = static_cast<std::size_t>(area);
  // The size is checked first because test() throws on a bit that is out of range.
  return IsOn() && bit < State().open.size() && State().open.test(bit);
}

// Doesn't ask the gate itself: the callers have done so.
void Log::Write(const std::string& text, const Component* context) { engine::Log::Message(text, context ? context->Name() : ""); }
void Log::Message(const std::string& msg, Color color, const Component* context) {
  if (Passes(LogArea::Default)) Write(WrapWithColorTag(msg, color), context);
}
void Log::Message(const std::string& msg, LogArea area) {
  if (Passes(area)) Write(msg);
}
void Log::Message(const std::string& msg, Color color, LogArea area) {
  if (Passes(area)) Write(WrapWithColorTag(msg, color));
}
void Log::Error(const std::string& msg, const Component* context) {
  // Errors belong to no area, so the switch alone decides.
  if (IsOn()) engine::Log::Error(msg, context ? context->Name() : "");
}

void Log::Initialize(const std::vector<std::string>& passThroughAreas, const std::string& defaultArea, bool ignoreLogs) {
  if (std::exchange(State().initialized, true)) return;
  State().defaultArea = defaultArea;
  UpdateLoggerState(ignoreLogs, passThroughAreas);
}
void Log::UpdateLoggerState(bool ignoreLogs, const std::vector<std::string>& passThroughAreas) {
  State().ignoreLogs = ignoreLogs;
  State().SetAreas(passThroughAreas);
}

std::string Log::WrapWithColorTag(const std::string& msg, Color color) {
  static constexpr char digits[] = "0123456789ABCDEF";
  std::string tag = "<color=#";
  for (float part : {color.r, color.g, color.b}) {
    // Clamping keeps the byte within 0 to 255 and so both digits within the table. 0.65 gives
    // 165.75, rounded to 166, which is A6. Alpha has no part in the tag.
    const int byte = static_cast<int>(engine::RoundHalfEven(Clamp01(part) * 255));
    tag += digits[byte >> 4];
    tag += digits[byte & 15];
  }
  return tag + ">" + msg + "</color>";
}

std::string Log::FormatString(std::string_view format, const std::vector<Argument>& args) {
  try {
    const std::vector<ArgsPair> pairs = FilterArgsPairs(args);
    CheckArgumentCount(format, pairs.size());
    std::vector<FormatValue> values;
    for (const ArgsPair& pair : pairs) values.push_back(*pair.arg);
    // Tags go in before the values, so that a brace inside an argument's text isn't taken for a
    // placeholder.
    return engine::FormatList(AddColorTags(std::string(format), pairs), values);
  } catch (const std::exception& failure) {
    // Goes straight to the engine's log, so a bad format is reported even while logging is off.
    engine::Log::Error(std::string("Exception thrown while trying to use formatted log - please check if format is correct.\n") +
                       failure.what());
    return "String format with exception: " + std::string(format);
  }
}

void LogWrapperManager::InitializeLogDLL() {
  // On the first call GetIgnoreLogs still reads the default state and gives true, whatever the
  // preferences hold.
  Log::Initialize(ConvertAreaListToString(GetLogAreas()), EnumName(DEFAULT_AREA), GetIgnoreLogs());
}

std::vector<LogArea> LogWrapperManager::GetLogAreas() {
  std::vector<LogArea> areas;
  for (const std::string& piece : engine::Split(Preferences::GetText(PASS_THROUGH_AREAS_SAVE_KEY), ';', false)) {
    // Unknown names are reported and skipped, so a saved list outlives the removal of an area. If
    // none is left, the default area stands in.
    if (auto area = EnumFromName<LogArea>(piece)) areas.push_back(*area);
    else engine::Log::Message("Previously saved 'LogArea' enum value '" + piece + "' not found...");
  }
  return areas.empty() ? std::vector{DEFAULT_AREA} : areas;
}
std::vector<LogArea> LogWrapperManager::GetAllLogAreas() {
  std::vector<LogArea> areas;
  for (auto& [value, name] : engine::EnumEntries<LogArea>()) areas.push_back(static_cast<LogArea>(value));
  return areas;
}
std::vector<std::string> LogWrapperManager::ConvertAreaListToString(const std::vector<LogArea>& areas) {
  std::vector<std::string> names;
  for (LogArea area : areas) names.push_back(EnumName(area));
  return names;
}

// The stored switch is only what the console's tab shows: every launch begins with logging off.
bool LogWrapperManager::GetIgnoreLogs() { return !Log::IsOn(); }
// Only a stored 1 means off; UpdateLoggerState writes -1 for on.
bool LogWrapperManager::IsLoggingEnabled() { return Preferences::GetInt(IGNORE_LOGS_SAVE_KEY) != 1; }

void LogWrapperManager::UpdateLoggerState(bool ignoreLogs, const std::vector<LogArea>& areas) {
  const std::vector<std::string> names = ConvertAreaListToString(areas);
  std::string joined;
  // The same separator on which GetLogAreas splits; the two must change together.
  for (const std::string& name : names) joined += (joined.empty() ? "" : ";") + name;
  Preferences::Set(IGNORE_LOGS_SAVE_KEY, ignoreLogs ? 1 : -1);
  Preferences::Set(PASS_THROUGH_AREAS_SAVE_KEY, joined);
  Log::UpdateLoggerState(ignoreLogs, names);
}

AT_START(BeforeFirstScene, [] { LogWrapperManager::OnProjectLoad(); });
