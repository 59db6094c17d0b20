#pragma once
// DataManager: the game's saved state, one small file per record.
//
// <persistent data>/Data/<record type>/<key>.data holds the record's JSON text as the only string of a binary object stream
// (17 bytes of header, the string with its length, an end mark), which earlier installs have written too. A file is replaced
// in one step, so a record is always whole, old or new. A record without a file comes from the defaults shipped with the game.
//
// A worker writes, as waiting for the disk would hold up the game. Until a record's text is in its file, also when a full disk refuses it, it
// is kept in memory, where it is found first: every scene reads what the one before has saved.

#include <optional>
#include <string>

#include "game/core/words.h"

class DataManager {
 public:
  template <class T>
  static void SaveData(const std::string& key, const T& record) {
    WriteText(std::string(engine::TypeName<T>()), key, engine::ToJsonText(record));
  }

  // None when there is neither a saved record nor a default. A damaged file is set aside under another name and logged.
  template <class T>
  static std::optional<T> LoadData(const std::string& key) {
    const std::string type(engine::TypeName<T>());
    std::optional<std::string> text = ReadText(type, key);
    T record;
    if (text && !text->empty() && !engine::FromJsonText(*text, record)) {
      SetAside(type, key, "its text is not a record");
      text.reset();
    }
    if (!text) {
      text = TryLoadDefault(type, key);
      if (text && !text->empty() && !engine::FromJsonText(*text, record)) text.reset();
    }
    if (!text || text->empty()) return std::nullopt;
    return record;
  }

  static std::optional<std::string> TryLoadDefault(const std::string& typeName, const std::string& key);
  template <class T>
  static int GetEntriesCount() {
    return CountEntries(std::string(engine::TypeName<T>()));
  }

  // Tries again what could not be written: whose owner is gone would not be saved again.
  static void WriteKept();
  // For moments after which the game may end without a word.
  static void WaitUntilWritten();

  // For tools that have put other records in place: what the game still remembers belongs to the old ones, so it writes nothing more
  // until the program has started anew.
  static void StopWriting();
  static bool IsWriting();

  // The byte layout, for whoever reads or writes such a file elsewhere.
  static std::string Wrap(std::string_view text);
  static std::optional<std::string> Unwrap(std::string_view bytes);  // none for anything but one whole string

 private:
  static void WriteText(const std::string& type, const std::string& key, const std::string& text);
  static std::optional<std::string> ReadText(const std::string& type, const std::string& key);  // none without a usable file
  static void SetAside(const std::string& type, const std::string& key, std::string_view why);
  static int CountEntries(const std::string& type);
};
