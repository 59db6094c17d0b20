#include "tools/snapshots/saved_files.h"

#include <stdexcept>

#include "engine/base/stages.h"
#include "kit/core/subscription_facade.h"

namespace Quillon::SavedDataManager {
namespace fs = std::filesystem;
namespace {

// What an earlier run left here goes at the start.
fs::path Aside() { return engine::Files::Persistent() / "no_backup" / "snapshots"; }
// While this folder exists, the live files are being replaced: by its folder "new" or, once that has failed, by "old" again.
fs::path Replacing() { return Aside() / "replacing"; }

// Takes no room on a full disk.
void Link(const fs::path& from, const fs::path& to) {
  fs::create_directories(to.parent_path());
  fs::remove(to);
  std::error_code failed;
  fs::create_hard_link(from, to, failed);
  if (failed) fs::copy_file(from, to);  // a disk without links
}

void MakeLike(const fs::path& wanted) {
  const fs::path& live = engine::Files::Persistent();
  const auto files = SavedFiles::List(wanted);
  for (const fs::path& file : SavedFiles::List(live))
    if (!std::ranges::binary_search(files, file)) fs::remove(live / file);
  for (const fs::path& file : files) Link(wanted / file, live / file);
}

// The kit's store repeats its values there, and would prefer them to files that tell another story.
void ForgetPreferences() {
  engine::Preferences::DeleteAll();
  engine::Preferences::Flush();
  engine::Tasks::FinishAll();
}

}  // namespace

std::vector<std::string> SavedFiles::files_exclude_paths() {
  std::vector<std::string> all{"game_snapshots", "app_config",         SubscriptionFacade::ConfigFileName(),
                               "cache/",         "GoogleService-Info", "vungle_cache/",
                               "no_backup/",     ".DS_Store"};
  std::erase(all, "");
  return all;
}

WorkFolder::WorkFolder(const std::string& name) : path(Aside() / name) {
  fs::remove_all(*this);
  fs::create_directories(*this);
}
WorkFolder::~WorkFolder() {
  std::error_code none;
  fs::remove_all(*this, none);
}

std::vector<fs::path> SavedFiles::List(const fs::path& folder) {
  const auto excluded = files_exclude_paths();
  std::vector<fs::path> files;
  if (!fs::exists(folder)) return files;
  for (fs::recursive_directory_iterator at(folder), end; at != end; ++at) {
    const fs::path file = at->path().lexically_relative(folder);
    const std::string name = file.generic_string() + (at->is_directory() ? "/" : "");
    if (std::ranges::any_of(excluded, [&](const std::string& one) { return name.find(one) != name.npos; })) at.disable_recursion_pending();
    else if (at->is_regular_file()) files.push_back(file);
  }
  std::ranges::sort(files);
  return files;
}

void SavedFiles::Copy(const fs::path& from, const fs::path& to) {
  fs::create_directories(to);
  for (const fs::path& file : List(from)) {
    const auto bytes = engine::Files::Read(from / file);
    if (!bytes && !fs::exists(from / file)) continue;  // a download has just ended
    if (!bytes) throw std::runtime_error("could not read " + (from / file).string());
    if (!engine::Files::Write(to / file, *bytes)) throw std::runtime_error("could not write " + (to / file).string());
  }
}

void SavedFiles::Replace(const std::function<void(const fs::path&)>& gather) {
  FinishReplacing();
  const WorkFolder gathered("gathered");
  fs::create_directories(gathered / "new");
  gather(gathered / "new");
  const fs::path& live = engine::Files::Persistent();
  for (const fs::path& file : List(live))
    if (fs::exists(live / file)) Link(live / file, gathered / "old" / file);
  fs::rename(gathered, Replacing());
  FinishReplacing();
}

void SavedFiles::FinishReplacing() {
  std::exception_ptr problem;
  if (fs::exists(Replacing() / "new")) try {
      MakeLike(Replacing() / "new");
      ForgetPreferences();
    } catch (...) {
      problem = std::current_exception();
      fs::rename(Replacing() / "new", Replacing() / "failed");
    }
  if (fs::exists(Replacing())) {
    if (!fs::exists(Replacing() / "new")) MakeLike(Replacing() / "old");
    fs::rename(Replacing(), Aside() / "done");
  }
  fs::remove_all(Aside());
  if (problem) std::rethrow_exception(problem);
}

AT_MOMENT(Start, SavedFiles::FinishReplacing);

}  // namespace Quillon::SavedDataManager
