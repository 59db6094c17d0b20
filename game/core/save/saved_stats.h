#pragma once
// SavedStats: the game's global key-value store. Every part of the game keeps its counters, progress markers and one-time flags
// here under a text key: whole numbers in one table, texts in another. Both live for the whole process and are saved together
// as the record "Saved_Stats". DataHandler fills them before anything else of the game reads a stat.

#include <string>
#include <vector>

#include "game/core/words.h"

// A table that keeps the order in which its keys came; records are written in that order.
template <class V>
class OrderedTable {
 public:
  V* Find(const std::string& key) {
    auto at = places_.find(key);
    return at == places_.end() ? nullptr : &entries_[at->second].second;
  }
  void Set(const std::string& key, V value) {
    if (V* known = Find(key)) *known = std::move(value);
    else places_.emplace(key, entries_.size()), entries_.emplace_back(key, std::move(value));
  }
  const std::vector<std::pair<std::string, V>>& Entries() const { return entries_; }

 private:
  std::vector<std::pair<std::string, V>> entries_;
  std::unordered_map<std::string, std::size_t> places_;
};

// A record: its name and all names in it are data, as players have them in their files.
class SavedStats {
 public:
  struct StringStatsPairs {
    std::string k, v;
    FIELDS(k, v)
  };
  struct IntStatsPairs {
    std::string k;
    int v = 0;
    FIELDS(k, v)
  };

  static int GetStat(const std::string& key, int otherwise = 0);
  static void SetStat(const std::string& key, int value);
  // An absent key is added with the default, which is saved from then on.
  static std::string GetStringStat(const std::string& key, const std::string& otherwise);
  static void SetStringStat(const std::string& key, const std::string& value);
  static OrderedTable<int>& GetStats();
  static OrderedTable<std::string>& GetStringStats();

  // Fills the tables from this record; only the first call of the process does.
  void InitializeStats();
  // Rebuild the saved lists from the tables: the pairs, or the parallel lists of older records.
  void ReadDictionaryToKeyValue();
  void ReadDictionary();

  std::vector<StringStatsPairs> stringData;
  std::vector<IntStatsPairs> intData;
  std::vector<std::string> statNames;
  std::vector<int> statOccurrences;
  std::vector<std::string> stringStatNames, stringStatOccurrences;
  FIELDS(stringData, intData, statNames, statOccurrences, stringStatNames, stringStatOccurrences)
};
