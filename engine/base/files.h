#pragma once
// Files. Two folders: persistent (writable, saves) and shipped (read-only content). A file is replaced by writing
// aside, flushing and renaming, never in place.

#include <filesystem>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

namespace engine {

struct Files {
  static const std::filesystem::path& Persistent();  // --data DIR
  static const std::filesystem::path& Shipped();     // read-only: the built content, if nobody has chosen another folder
  static std::filesystem::path Built();              // "content" beside the program, or where the build has put it
  static void SetFolders(std::filesystem::path persistent, std::filesystem::path shipped);

  // None when missing or unreadable. `most`: no more than the first bytes.
  static std::optional<std::string> Read(const std::filesystem::path& file, std::size_t most = SIZE_MAX);
  // A shipped file as it lies on the disk: only what is looked at is read, and no memory is kept for it. None when missing.
  static std::shared_ptr<const std::string_view> Map(const std::filesystem::path& file);
  static bool Write(const std::filesystem::path& file, std::string_view bytes);  // makes folders; false and a log line on failure
  static bool Delete(const std::filesystem::path& file);
};

// Small settings outside the persistent folder: text, whole numbers, numbers.
struct Preferences {
  static std::string GetText(const std::string& key, const std::string& otherwise = {});
  static int GetInt(const std::string& key, int otherwise = 0);
  static float GetFloat(const std::string& key, float otherwise = 0);
  static void Set(const std::string& key, const std::string& value);
  static void Set(const std::string& key, int value);
  static void Set(const std::string& key, float value);
  static bool Has(const std::string& key);
  static void Delete(const std::string& key);
  static void DeleteAll();
  static void Flush();  // a worker writes them; also when the app is paused and at quit
};

}  // namespace engine
