/*
 * Keeps the capped list of entries behind the console's text tabs: a new text and a changed one
 * both go through UpdateText, which cuts it to length and raises the version by which a change can
 * be noticed.
 */
#include "tools/console/lines.h"

namespace Quillon::Utils::Debug::Console {

std::string TimeText(double wallSeconds) {
  const auto seconds = static_cast<std::time_t>(std::floor(wallSeconds));
  const int milliseconds = static_cast<int>((wallSeconds - std::floor(wallSeconds)) * 1000);
  std::tm local{};
  localtime_r(&seconds, &local);
  return engine::Format("{0:0000}-{1:00}-{2:00} {3:00}:{4:00}:{5:00}.{6:000}", local.tm_year + 1900, local.tm_mon + 1, local.tm_mday,
                        local.tm_hour, local.tm_min, local.tm_sec, milliseconds);
}

std::string WithoutColors(std::string text) {
  for (const std::string_view tag : {"<color=", "</color>"})
    for (std::size_t at = 0, end; (at = text.find(tag, at)) != text.npos && (end = text.find('>', at)) != text.npos;)
      text.erase(at, end + 1 - at);
  return text;
}

// Cut between characters, not within one.
static void Cut(std::string& text, std::size_t most) {
  // text[most] is the first byte to go. If it continues a UTF-8 character, the cut moves back to
  // that character's first byte: with a two-byte letter at 99 and 100, a cut at 100 becomes one at
  // 99.
  if (text.size() <= most) return;
  while (most > 0 && (text[most] & 0xc0) == 0x80) --most;
  text.resize(most);
}

std::string LogEntry::ShortText() const {
  static constexpr std::size_t kLongest = 100;
  const std::size_t end = full_text.find('\n');
  // A text that begins with a line break is taken whole, as its first line would be empty.
  std::string text = end == std::string::npos || end == 0 ? full_text : full_text.substr(0, end);
  if (text.size() < kLongest || has_tags) return text;
  Cut(text, kLongest);
  return text + "...";
}

// The count is shared by all Lines, so numbers also give the order between tabs.
LogEntry& Lines::AddLog(std::string text, engine::Color color) {
  static int count = 0;
  LogEntry& entry = entries.emplace_back(LogEntry{.number = ++count, .color = color});
  UpdateText(entry, std::move(text));
  if (entries.size() > limit) entries.pop_front();
  return entries.back();
}
void Lines::UpdateText(LogEntry& entry, std::string text) {
  Cut(text, kLongestText);
  entry.full_text = std::move(text);
  Changed();
}
LogEntry* Lines::Find(int number) {
  const auto found = std::ranges::find(entries, number, &LogEntry::number);
  return found == entries.end() ? nullptr : &*found;
}

}  // namespace Quillon::Utils::Debug::Console
