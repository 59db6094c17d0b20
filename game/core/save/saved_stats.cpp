/*
 * Keeps the process's numbers and texts in two shared tables and converts them to and from the
 * lists of a saved record. A record just read fills the tables through InitializeStats; from then
 * on the getters and setters touch the tables alone. The record's own lists are therefore out of
 * date until ReadDictionaryToKeyValue or ReadDictionary rebuilds them.
 */
#include "game/core/save/saved_stats.h"

namespace {

struct Tables {
  OrderedTable<int> numbers;
  OrderedTable<std::string> texts;
  bool filled = false;
};
// Built at the first call, so it doesn't matter which source file's static objects ask first.
Tables& All() {
  static Tables tables;
  return tables;
}

// A damaged list pair may be of unequal length: what has no partner is left out.
template <class V>
void FillFromLists(OrderedTable<V>& table, const std::vector<std::string>& names, const std::vector<V>& values) {
  for (std::size_t i = 0; i < std::min(names.size(), values.size()); ++i) table.Set(names[i], values[i]);
}

}  // namespace

int SavedStats::GetStat(const std::string& key, int otherwise) {
  const int* value = All().numbers.Find(key);
  return value ? *value : otherwise;
}
void SavedStats::SetStat(const std::string& key, int value) { All().numbers.Set(key, value); }

std::string SavedStats::GetStringStat(const std::string& key, const std::string& otherwise) {
  if (const std::string* value = All().texts.Find(key)) return *value;
  // Storing the default means that the first caller's default wins: a later call with another one
  // gets the stored text.
  All().texts.Set(key, otherwise);
  return otherwise;
}
void SavedStats::SetStringStat(const std::string& key, const std::string& value) { All().texts.Set(key, value); }

OrderedTable<int>& SavedStats::GetStats() { return All().numbers; }
OrderedTable<std::string>& SavedStats::GetStringStats() { return All().texts; }

void SavedStats::InitializeStats() {
  Tables& all = All();
  // The flag is set before anything is filled, so a second record changes nothing, even if it
  // differs.
  if (std::exchange(all.filled, true)) return;
  // Numbers and texts choose their source separately: the parallel lists count only where the pair
  // list is empty. A key that occurs twice keeps its first place and its last value.
  if (intData.empty()) FillFromLists(all.numbers, statNames, statOccurrences);
  for (auto& pair : intData) all.numbers.Set(pair.k, pair.v);
  if (stringData.empty()) FillFromLists(all.texts, stringStatNames, stringStatOccurrences);
  for (auto& pair : stringData) all.texts.Set(pair.k, pair.v);
}

void SavedStats::ReadDictionaryToKeyValue() {
  stringData.clear();
  for (auto& [key, value] : All().texts.Entries()) stringData.push_back({key, value});
  intData.clear();
  for (auto& [key, value] : All().numbers.Entries()) intData.push_back({key, value});
}

void SavedStats::ReadDictionary() {
  statNames.clear(), statOccurrences.clear(), stringStatNames.clear(), stringStatOccurrences.clear();
  for (auto& [key, value] : All().numbers.Entries()) statNames.push_back(key), statOccurrences.push_back(value);
  for (auto& [key, value] : All().texts.Entries()) stringStatNames.push_back(key), stringStatOccurrences.push_back(value);
}
