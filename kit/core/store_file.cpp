/*
 * Turns the pairs into JSON text and back, and moves that text between memory and three files in
 * one folder. Write reads its new file back through the same Parse that Read uses, so a text that
 * couldn't be loaded never replaces the main file. Nothing is remembered between calls.
 */
#include "kit/core/store_file.h"

namespace Quillon {
namespace fs = std::filesystem;
namespace {

// The field names are the JSON keys that ToText writes by hand, so both have to change together.
struct SavedDataParserPair {
  std::string k, v;
  FIELDS(k, v)
};

// Small stores all have this size: a save that grows a little needs no new room on a full device.
constexpr std::size_t kPaddedLength = 100000;

// Bytes that aren't valid UTF-8 are replaced; the strict handler would throw and the save would be
// lost.
std::string Quoted(const std::string& text) { return engine::Json(text).dump(-1, ' ', false, engine::Json::error_handler_t::replace); }

std::optional<StoreFile::Pairs> Parse(std::string_view text, std::string& problem) {
  const engine::Json json = engine::ParseJson(text, &problem);
  if (json.is_discarded()) return std::nullopt;
  const auto list = json.is_object() ? json.find("pairs") : json.end();
  if (list == json.end() || !list->is_array()) {
    problem = "there is no list of pairs";
    return std::nullopt;
  }
  std::vector<SavedDataParserPair> pairs;
  engine::ReadContext context;
  engine::ReadJson(*list, pairs, context);
  StoreFile::Pairs all;
  // When a key stands twice in the list, the later value wins.
  for (SavedDataParserPair& pair : pairs) all[std::move(pair.k)] = std::move(pair.v);
  return all;
}

}  // namespace

std::string StoreFile::ToText(const Pairs& pairs) {
  std::string text = "{\n\t\"pairs\":[";
  for (const auto& [key, value] : pairs) {
    if (text.back() == '}') text += ',';
    text += "\n\t\t{\n\t\t\t\"k\":" + Quoted(key) + ",\n\t\t\t\"v\":" + Quoted(value) + "\n\t\t}";
  }
  text += "\n\t]\n}";
  // Blanks after the last brace are still valid JSON, so Parse needs no trimming. Longer texts
  // stay as they are.
  if (text.size() < kPaddedLength) text += '\n', text.resize(kPaddedLength, ' ');
  return text;
}

std::optional<StoreFile::Pairs> StoreFile::Read(const fs::path& folder, std::vector<std::string>& problems) {
  for (const char* name : {SAVED_DATA_FILE, SAVED_DATA_FILE_TEMP, SAVED_DATA_FILE_BACKUP}) {
    const auto text = engine::Files::Read(folder / name);
    if (!text) continue;
    std::string problem;
    if (auto pairs = Parse(*text, problem)) return pairs;
    problems.push_back("SavedData::GetSavedData: Failed To read " + (folder / name).string() + " " + problem);
  }
  return std::nullopt;
}

std::string StoreFile::Write(const fs::path& folder, const std::string& text) {
  const fs::path main = folder / SAVED_DATA_FILE, aside = folder / SAVED_DATA_FILE_TEMP, backup = folder / SAVED_DATA_FILE_BACKUP;
  if (!engine::Files::Write(aside, text)) return "SavedData::IsJsonFileValid: saved data doesn't exists";
  std::string problem;
  if (!Parse(engine::Files::Read(aside).value_or(""), problem)) return "SavedData::IsJsonFileValid: " + problem;
  std::error_code failed, none;
  if (fs::exists(main, none)) {
    // A hard link can't be made over an existing name, so the old backup goes first. The main file
    // keeps its own name meanwhile.
    fs::remove(backup, none);
    fs::create_hard_link(main, backup, failed);
    if (failed) fs::copy_file(main, backup, fs::copy_options::overwrite_existing, none);  // a disk without links
  }
  fs::rename(aside, main, failed);
  return failed ? "SavedData: " + failed.message() : "";
}

}  // namespace Quillon
