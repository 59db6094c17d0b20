#pragma once
// SavedData: the kit's store of small texts by key. Every kit package keeps its state here: the player's id, launch
// counters, the A/B assignment, privacy answers, switches.
//
// The store lives in memory and is written to saved_data.json about a second after a change and on quit, always through
// a file aside, so that a complete file exists at every moment. Each value is also kept in the preferences: a lost or
// damaged file is rebuilt from there. Main thread only; files are written by a worker, one save after the other.

#include <map>
#include <string>

#include "engine/base/signal.h"

namespace Quillon {

class SavedData {
 public:
  using Pairs = std::map<std::string, std::string>;

  // Opens the store and counts this launch. Only the first call acts, whoever makes it.
  static void Init();
  // For tools that have put other files in place: closes the store and opens it anew, as a launch would.
  static void Reload();

  static std::string GetString(const std::string& key, const std::string& default_val = {});
  static int GetInt(const std::string& key, int default_val = 0);
  static double GetDouble(const std::string& key, double default_val = 0);
  static void SetString(const std::string& key, const std::string& val);
  static void SetInt(const std::string& key, int val);
  static void SetDouble(const std::string& key, double val);
  // For texts that are JSON themselves; reads what older versions stored escaped.
  static std::string GetJSON(const std::string& key, const std::string& default_val = {});
  static void SetJSON(const std::string& key, const std::string& val);
  static bool HasKey(const std::string& key);  // opens the store when nobody has yet
  static void DeleteKey(const std::string& key);

  static bool Save();
  static bool Save(const Pairs& pairs);  // writes these instead, and takes the launch values from them
  static void Export(const std::string& sub_folder);
  static void Clear();  // the files, every preference, and what is in memory
  static void SetAutosaveTimeout(double seconds) { autosave_timeout = seconds; }
  static void SetAutosaveState(bool enabled) { autosave_enabled = enabled; }
  static void Update();  // each frame: play time, autosave

  // The values had to be found elsewhere than in the usual file: "data_path_changed", "file_parse_failed" or
  // "file_does_not_exist".
  static inline constinit engine::Signal<const std::string&> OnRecovered;

  static inline constinit engine::Signal<> OnReloaded;  // other values may be there now

  static inline std::string player_id;              // 3 digits and 13 characters of 0-9, A-Z
  static inline bool first_run = false;             // this launch made a new store
  static inline int session_num = 1;                // 1 for the first launch
  static inline double total_play_time = 0;         // seconds, over all launches
  static inline double first_launch_timestamp = 0;  // seconds since 1970, UTC
  static inline int first_launch_version_code = 0;
  static inline int last_launch_version_code = 0;  // of the launch before this one
  static inline bool initialized = false;

 private:
  static inline double autosave_timeout = 1;
  static inline bool autosave_enabled = true;
};

}  // namespace Quillon
