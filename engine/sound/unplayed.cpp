/*
 * Lists the sounds whose names turn up nowhere. It gathers words from the shipped .json files and
 * the running program, keeps the .rig files as raw text, and tries each clip's name and its family
 * against them, from the whole name down to names put together from parts. A sound is reported
 * when all these tests fail, so a chance match keeps it off the list.
 */
#include "engine/sound/unplayed.h"

#include <algorithm>
#include <filesystem>
#include <unordered_set>

#include "engine/base/files.h"
#include "engine/base/text.h"
#include "engine/sound/audio.h"

namespace engine {
namespace {

using Words = std::unordered_set<std::string>;

// Braces count, so that a pattern such as "VQ-{0}-growup" stays one word.
bool IsPartOfName(char c) {
  return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') || c == '-' || c == '_' || c == '{' || c == '}';
}

void Collect(const std::string& text, Words& words) {
  for (std::size_t at = 0; at < text.size(); ++at) {
    const std::size_t from = at;
    while (at < text.size() && IsPartOfName(text[at])) ++at;
    if (at - from >= 3 && at - from < 80) words.emplace(text, from, at - from);
  }
}

std::string EveryFile(const char* kind) {
  std::string all;
  std::error_code none;
  // The line break parts the files, so that no word is made of the end of one and the start of the
  // next.
  for (const auto& file : std::filesystem::recursive_directory_iterator(Files::Shipped(), none))
    if (file.path().extension() == kind) all += Files::Read(file.path()).value_or("") + '\n';
  return all;
}

// "VQ-bark-02" belongs to "VQ-bark".
std::string Family(const std::string& name) {
  // For "VQ-bark-02" this finds the second dash, and the 0 after it marks a variant. "VQ-bark-12"
  // keeps its number.
  const std::size_t last = name.find_last_not_of("0123456789");
  return last != name.npos && last + 1 < name.size() && name[last] == '-' && name[last + 1] == '0' ? name.substr(0, last) : name;
}

// "VQ-{0}-growup" plays VQ-dog-growup.
bool Fits(const std::string& pattern, const std::string& name) {
  const std::size_t open = pattern.find('{'), close = pattern.find('}');
  // A short pattern such as "VQ-{0}" would fit whatever begins with "VQ-".
  if (open == pattern.npos || close == pattern.npos || close < open || pattern.size() < 8) return false;
  const std::string before = pattern.substr(0, open), after = pattern.substr(close + 1);
  // Strictly longer, so the braces stand for at least one character and the two ends can't
  // overlap.
  return name.size() > before.size() + after.size() && name.starts_with(before) && name.ends_with(after);
}

// The compiler may write a long name in pieces into the instructions that copy it.
bool IsCopied(const std::string& name, const std::string& program) {
  return name.size() > 16 && program.find(name.substr(0, 16)) != program.npos && program.find(name.substr(name.size() - 8)) != program.npos;
}

bool IsNamed(const std::string& sound, const Words& words, const std::string& rigs, const std::vector<std::string>& patterns) {
  if (words.contains(sound) || words.contains(sound + "-0")) return true;  // the code may add a variant's number itself
  // "VQ-dog-" and an animation, "VQ-piano-" and a number, or an event of an animation with the theme that it belongs to.
  for (std::size_t dash = sound.find('-'); dash != sound.npos; dash = sound.find('-', dash + 1)) {
    const std::string rest = sound.substr(dash + 1);
    // Collect keeps a trailing dash, so "VQ-dog-" can be a word. "VQ-dog-bark" is tried as "VQ-"
    // with "dog-bark", then as "VQ-dog-" with "bark".
    if (!words.contains(sound.substr(0, dash + 1))) continue;
    if (words.contains(rest) || rigs.find(rest) != rigs.npos || rest.find_first_not_of("0123456789") == rest.npos) return true;
  }
  return std::any_of(patterns.begin(), patterns.end(), [&](const std::string& pattern) { return Fits(pattern, sound); });
}

}  // namespace

std::vector<std::string> UnplayedSounds() {
  Words words;
  Collect(EveryFile(".json"), words);
  const std::string program = Files::Read("/proc/self/exe").value_or("");
  Collect(program, words);
  const std::string rigs = EveryFile(".rig");  // whose names have no ends that could be seen
  std::vector<std::string> patterns, unplayed;
  std::copy_if(words.begin(), words.end(), std::back_inserter(patterns),
               [](const std::string& word) { return word.starts_with("VQ-") && word.find('{') != word.npos; });
  for (const std::string& name : AudioClip::Names()) {
    const std::string family = Family(name);
    // Looks at the last reported family alone, so a family comes once if its variants follow each
    // other in Names.
    if (!unplayed.empty() && unplayed.back() == family) continue;
    if (!words.contains(name) && rigs.find(family) == rigs.npos && !IsNamed(family, words, rigs, patterns) && !IsCopied(family, program))
      unplayed.push_back(family);
  }
  return unplayed;
}

}  // namespace engine
