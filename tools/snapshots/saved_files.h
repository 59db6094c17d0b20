#pragma once
// SavedFiles: everything that the game keeps on this device, as one thing that can be copied and replaced.
//
// Replacing is all or nothing. The new files are gathered in a folder aside, where anything may still go wrong; then that folder gets
// another name, and from this moment on the live files are made like the ones in it. Doing so a second time does no harm, so whoever was
// interrupted begins anew at the next start, before anybody reads a saved file.

#include <filesystem>
#include <functional>
#include <string>
#include <vector>

namespace Quillon::SavedDataManager {

struct SavedFiles {
  using Path = std::filesystem::path;
  // A file with one of these in its path, from the data folder on, is no part of what is kept.
  static std::vector<std::string> files_exclude_paths();

  // All of these throw std::exception when something fails.
  static std::vector<Path> List(const Path& folder);  // files only, as paths below the folder
  static void Copy(const Path& from, const Path& to);
  // `gather` fills an empty folder with the new files. Where this fails, all stays as it is.
  static void Replace(const std::function<void(const Path& folder)>& gather);
  static void FinishReplacing();  // what an earlier run began
};

// For work in progress: an empty folder beside all that is kept.
class WorkFolder : public std::filesystem::path {
 public:
  explicit WorkFolder(const std::string& name);
  ~WorkFolder();
  WorkFolder(const WorkFolder&) = delete;
};

}  // namespace Quillon::SavedDataManager
