/*
 * Keeps the player's values as pairs of text in memory, with a file written in the background and
 * a mirror in the platform's preferences. The first access opens the store, which either starts a
 * new player or continues the old one, from the mirror if the file is lost. Setters change memory
 * and mirror at once; the file follows with Save or, after a delay, through Update. The launch
 * values, such as session number and play time, live in static fields and enter the pairs with
 * each save.
 */
#include "kit/core/saved_data.h"

#include "engine/base/stages.h"
#include "kit/core/kit_settings.h"
#include "kit/core/math_utils.h"
#include "kit/core/store_file.h"
#include "kit/core/system_utils.h"
#include "kit/core/time_utils.h"

namespace Quillon {
namespace {

using engine::Preferences;

constexpr const char* DATA_PATH_KEY = "android_persistentDataPath";  // preferences that belong to the store itself
constexpr const char* HAS_BACKUP_KEY = "PlayerPref_has_backup";
constexpr int ERROR_LIMIT = 5;

SavedData::Pairs pairs;
bool hasModifications = false;
bool isCleared = false;  // since the store was opened: nothing is written any more, so that the next launch is a first one
double timeSinceFirstModification = 0;
int errorCounter = 0;

void SavedDataErrorReport(const std::string& message) {
  engine::Log::Error(message);
  const std::string& host = KitSettings::Get().event_endpoint;
  // Five reports are sent for each opening of the store and the sixth is held back; Open sets the
  // counter to 0 again. Without a host nothing is sent or counted, but the message has been
  // logged.
  if (host.empty() || ++errorCounter > ERROR_LIMIT) return;
  engine::Http::Send(
      engine::Program(),
      engine::HttpRequest::Get(host + "/v3/insert/temp_event?title=test&bundle_id=" + engine::PercentEncode(SystemUtils::GetBundleID()) +
                               "&param1=saved_data_error_v2&param2=error_message&event_data=" + engine::PercentEncode(message)));
}

// The pairs are captured as a copy, so later changes don't reach a write under way. A problem goes
// back to the main thread, where the error counter is used.
void WriteInBackground(const std::filesystem::path& folder, const SavedData::Pairs& what) {
  engine::Tasks::RunInLine("saved data", [folder, what] {
    const std::string problem = StoreFile::Write(folder, StoreFile::ToText(what));
    if (!problem.empty()) engine::Tasks::OnMainThread([problem] { SavedDataErrorReport(problem); });
  });
}

// Three digits from the fraction of the current second and 13 random characters, 16 in all. A time
// ending in .25 gives "250"; a byte of 200 gives 200 % 36 = 20, which is "K".
std::string NewPlayerId() {
  const auto milliseconds = static_cast<int>(std::fmod(engine::Time::WallSeconds(), 1.0) * 1000);
  std::string id = engine::Format("{0:000}", milliseconds);
  for (const std::uint8_t byte : engine::StrongRandom(13)) id += "0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZ"[byte % 36];
  return id;
}

int CurrentVersionCode() { return SystemUtils::ConvertVersionStringToCode(KitSettings::Get().app_version); }

// The folder whose files to open. After a move of the app's data that is the old folder, as long as the new one is empty.
std::filesystem::path FindFolder() {
  const auto current = engine::Files::Persistent();
  const std::filesystem::path before = Preferences::GetText(DATA_PATH_KEY);
  if (before.empty() || before == current) return current;
  // Noted at once, so a move is handled a single time. What is read from the old folder reaches
  // the new one with the Save at the end of Open, as saves go to the current folder.
  Preferences::Set(DATA_PATH_KEY, current.string());
  if (std::filesystem::exists(current / StoreFile::SAVED_DATA_FILE)) return current;
  SavedData::OnRecovered("data_path_changed");
  return before;
}

void StartNewStore() {
  engine::Log::Message("SavedData doesn't exist, creating new.");
  SavedData::first_run = true;
  SavedData::player_id = NewPlayerId();
  SavedData::session_num = 1;
  SavedData::total_play_time = 0;
  SavedData::first_launch_timestamp = engine::Time::WallSeconds();
  SavedData::first_launch_version_code = SavedData::last_launch_version_code = CurrentVersionCode();
  Preferences::Set(DATA_PATH_KEY, engine::Files::Persistent().string());
}

// Reads go to the preferences where the file has nothing, so this also continues a store whose file is lost.
void ContinueStore() {
  SavedData::first_run = false;
  SavedData::player_id = SavedData::GetString("player_id");
  // The store holds the number of the session before: 4 becomes 5.
  SavedData::session_num = SavedData::GetInt("session_num") + 1;
  SavedData::total_play_time = SavedData::GetInt("total_play_time");
  SavedData::first_launch_timestamp = SavedData::GetDouble("first_launch_timestamp");
  SavedData::first_launch_version_code = SavedData::GetInt("first_launch_version_code");
  SavedData::last_launch_version_code = SavedData::GetInt("last_launch_version_code");
}

void Open() {
  isCleared = false;
  const auto folder = FindFolder();
  const bool hasFile = std::filesystem::exists(folder / StoreFile::SAVED_DATA_FILE);
  const bool hasMirror = Preferences::GetText(HAS_BACKUP_KEY) == "1";
  std::vector<std::string> problems;
  // With a mirror but no file, reading is skipped and the pairs stay empty, which leads to
  // recovery below. With neither, Read is still tried, and a new store starts only if it yields
  // nothing.
  pairs = hasFile || !hasMirror ? StoreFile::Read(folder, problems).value_or(SavedData::Pairs()) : SavedData::Pairs();
  errorCounter = 0;
  for (const std::string& problem : problems) SavedDataErrorReport(problem);

  if (pairs.empty() && !hasMirror) {
    StartNewStore();
  } else {
    if (pairs.empty()) SavedData::OnRecovered(hasFile ? "file_parse_failed" : "file_does_not_exist");
    // A file without a mirror is copied to the preferences in full, so that a later loss of the
    // file can be made good.
    if (!hasMirror)
      for (const auto& [key, value] : pairs) Preferences::Set(key, value);
    ContinueStore();
  }
  // Must follow ContinueStore: the static field keeps the version of the launch before, while the
  // store already receives the current one.
  SavedData::SetInt("last_launch_version_code", CurrentVersionCode());
  Preferences::Set(HAS_BACKUP_KEY, std::string("1"));
  SavedData::Save();
}

void SetPair(const std::string& key, std::optional<std::string> value) {
  SavedData::Init();
  // Only the first change since a save starts the clock, so a steady stream of changes can't put
  // the autosave off.
  if (!std::exchange(hasModifications, true)) timeSinceFirstModification = 0;
  if (value) {
    // After Clear a new value lives in memory only.
    if (!isCleared) Preferences::Set(key, *value);
    pairs[key] = std::move(*value);
  } else {
    Preferences::Delete(key);
    pairs.erase(key);
  }
}

// What older versions stored had its quotes escaped.
std::string WithoutEscapes(const std::string& text) {
  // Text that is already valid JSON stays as it is, since an escaped quote may belong inside one
  // of its strings. Otherwise {\"a\":1} becomes {"a":1}, and this is used only if the result is
  // valid.
  if (text.find("\\\"") == text.npos || engine::Json::accept(text)) return text;
  std::string plain = engine::Replace(text, "\\\"", "\"");
  return engine::Json::accept(plain) ? plain : text;
}

void WriteLaunchValues() {
  SavedData::SetString("player_id", SavedData::player_id);
  SavedData::SetInt("session_num", SavedData::session_num);
  // Stored as whole numbers, with halves going to the even neighbour: 2.5 becomes 2 and 3.5
  // becomes 4.
  SavedData::SetInt("total_play_time", static_cast<int>(engine::RoundHalfEven(SavedData::total_play_time)));
  SavedData::SetDouble("first_launch_timestamp", SavedData::first_launch_timestamp);
  SavedData::SetInt("first_launch_version_code", SavedData::first_launch_version_code);
}

bool ReadLaunchValues(const SavedData::Pairs& from) {
  const auto number = [&from](const char* key) {
    const auto at = from.find(key);
    return at == from.end() ? std::nullopt : engine::ParseNumber(at->second);
  };
  const auto session = number("session_num"), played = number("total_play_time"), first = number("first_launch_timestamp"),
             version = number("first_launch_version_code");
  // All values are checked before the first field is assigned, so a refused set leaves the fields
  // untouched.
  if (!from.contains("player_id") || !session || !played || !first || !version) return false;
  SavedData::player_id = from.at("player_id");
  SavedData::session_num = static_cast<int>(*session);
  SavedData::total_play_time = *played;
  SavedData::first_launch_timestamp = *first;
  SavedData::first_launch_version_code = static_cast<int>(*version);
  return true;
}

void SaveAll(const SavedData::Pairs& what) {
  if (isCleared) return;
  WriteInBackground(engine::Files::Persistent(), what);
  Preferences::Flush();
  // Comes last because WriteLaunchValues has itself just set this flag; left on, it would make
  // each save call for another.
  hasModifications = false;
}

}  // namespace

void SavedData::Init() {
  // The flag is set before Open runs, since Open uses getters, setters and Save, which all call
  // Init again and would otherwise open the store without end.
  if (!std::exchange(initialized, true)) Open();
}
void SavedData::Reload() {
  engine::Tasks::FinishAll();  // a save on its way belongs to the old store
  initialized = false;
  Init();
  OnReloaded();
}
// Makes the next access open the store anew.
AT_MOMENT(Stop, [] { SavedData::initialized = false; });

std::string SavedData::GetString(const std::string& key, const std::string& default_val) {
  Init();
  const auto at = pairs.find(key);
  return at != pairs.end() ? at->second : Preferences::GetText(key, default_val);
}
int SavedData::GetInt(const std::string& key, int default_val) {
  const auto value = engine::ParseWhole(GetString(key));
  // Text that is no whole number, or one too large for an int such as 3000000000, gives the
  // default; the comparison notices that the cast changed the number.
  return value && *value == static_cast<int>(*value) ? static_cast<int>(*value) : default_val;
}
double SavedData::GetDouble(const std::string& key, double default_val) {
  const std::string text = GetString(key);
  return text.empty() ? default_val : MathUtils::ParseDouble(text, default_val);
}
void SavedData::SetString(const std::string& key, const std::string& val) { SetPair(key, val); }
void SavedData::SetInt(const std::string& key, int val) { SetPair(key, std::to_string(val)); }
void SavedData::SetDouble(const std::string& key, double val) { SetPair(key, engine::NumberText(val)); }
std::string SavedData::GetJSON(const std::string& key, const std::string& default_val) {
  return WithoutEscapes(GetString(key, default_val));
}
void SavedData::SetJSON(const std::string& key, const std::string& val) { SetPair(key, val); }
bool SavedData::HasKey(const std::string& key) {
  Init();
  return pairs.contains(key) || Preferences::Has(key);
}
void SavedData::DeleteKey(const std::string& key) { SetPair(key, std::nullopt); }

bool SavedData::Save() {
  Init();
  WriteLaunchValues();
  SaveAll(pairs);
  return true;
}
bool SavedData::Save(const Pairs& others) {
  Init();
  if (!ReadLaunchValues(others)) {
    engine::Log::Error("Failed parsing save parameters");
    engine::Log::Error("Failed saving data.");
    return false;
  }
  WriteLaunchValues();
  SaveAll(others);
  return true;
}

void SavedData::Export(const std::string& sub_folder) {
  Init();
  // The launch values are not refreshed for an export, and the modified flag stays as it is, so a
  // due autosave still happens.
  WriteInBackground(engine::Files::Persistent() / sub_folder, pairs);
}

void SavedData::Clear() {
  engine::Tasks::FinishAll();  // or a save on its way would bring the file back
  for (const char* name : {StoreFile::SAVED_DATA_FILE, StoreFile::SAVED_DATA_FILE_TEMP, StoreFile::SAVED_DATA_FILE_BACKUP}) {
    const auto file = engine::Files::Persistent() / name;
    if (!std::filesystem::exists(file)) continue;
    engine::Log::Message("Data cleared from " + std::string(name));
    engine::Files::Delete(file);
  }
  Preferences::DeleteAll();
  pairs.clear();
  isCleared = true;
}

void SavedData::Update() {
  const double passed = Utils::TimeUtils::capped_unscaled_delta_time();
  // Play time grows in every frame but doesn't mark the store as modified, so by itself it causes
  // no autosave.
  total_play_time += passed;
  if (!hasModifications) return;
  timeSinceFirstModification += passed;
  if (autosave_enabled && timeSinceFirstModification >= autosave_timeout) Save();
}

}  // namespace Quillon
