#pragma once
// StoreFile: the key-value store on disk. A save goes to a file aside, the old main file becomes the backup, and only then the
// new one takes its name: whenever the program is killed, a complete main file is there.

#include <filesystem>
#include <map>
#include <optional>
#include <string>

namespace Quillon {

class StoreFile {
 public:
  using Pairs = std::map<std::string, std::string>;
  static constexpr const char* SAVED_DATA_FILE = "saved_data.json";
  static constexpr const char* SAVED_DATA_FILE_TEMP = "saved_data_temp.json";
  static constexpr const char* SAVED_DATA_FILE_BACKUP = "saved_data_backup.json";

  static std::string ToText(const Pairs& pairs);
  // The first of main file, file aside and backup that can be read; `problems` gets a line for each that can't.
  static std::optional<Pairs> Read(const std::filesystem::path& folder, std::vector<std::string>& problems);
  // Runs on a worker. The problem, or an empty text.
  static std::string Write(const std::filesystem::path& folder, const std::string& text);
};

}  // namespace Quillon
