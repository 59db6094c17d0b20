#pragma once
// Lines: what the console's text tabs show. Only the newest are kept, whether somebody looks or not: a game that logs without end plays on.

#include <deque>
#include <string>

#include "engine/engine.h"

namespace Quillon::Utils::Debug::Console {

std::string TimeText(double wallSeconds);     // local: "2024-06-04 17:05:09.250"
std::string WithoutColors(std::string text);  // without the tags that colour it

struct LogEntry {
  int number = 0;  // counts the lines of all tabs
  std::string full_text;
  engine::Color color;
  int counter = 1;                // so often it came in a row
  int service = -1;               // whose record it is; -1 = no service's
  bool has_tags = false;          // colours stand in the text
  bool show_full = false;         // somebody has tapped it
  std::string ShortText() const;  // the first line, or its beginning
};

class Lines {
 public:
  static constexpr std::size_t rows_limit = 50;
  static constexpr std::size_t kLongestText = 20000;

  LogEntry& AddLog(std::string text, engine::Color color = {});
  void UpdateText(LogEntry& entry, std::string text);
  LogEntry* Find(int number);
  const std::deque<LogEntry>& All() const { return entries; }  // oldest first
  int Version() const { return version; }                      // another one after every change
  void Changed() { ++version; }
  std::size_t limit = rows_limit;

 private:
  std::deque<LogEntry> entries;
  int version = 0;
};

}  // namespace Quillon::Utils::Debug::Console
