#include "tools/snapshots/game_snapshot_controller.h"

#include <fcntl.h>

#include <cstdio>

#include "game/core/save/data_handler.h"
#include "kit/core/saved_data.h"
#include "tools/snapshots/saved_files.h"

namespace Quillon::SavedDataManager {
namespace fs = std::filesystem;
using Type = GameSnapshotController::Message::Type;
namespace {

double CreationDateOf(const fs::path& folder) {
  const auto at = std::chrono::file_clock::to_sys(fs::last_write_time(folder));
  return std::chrono::duration<double>(at.time_since_epoch()).count();
}
GameSnapshot Describe(const fs::path& folder) { return {SnapshotStorageType::Local, CreationDateOf(folder), folder.filename(), folder}; }

// Whole or not at all, also where one of the same name was.
void MoveInPlace(const fs::path& folder, const fs::path& to) {
  fs::create_directories(to.parent_path());
  if (!fs::exists(to)) return fs::rename(folder, to);
  if (renameat2(AT_FDCWD, folder.c_str(), AT_FDCWD, to.c_str(), RENAME_EXCHANGE) != 0)
    throw fs::filesystem_error("could not replace", to, std::error_code(errno, std::generic_category()));
}

}  // namespace

const char* GameSnapshotController::Message::GetTextColor() const {
  static constexpr const char* kColors[] = {"#54345c", "#3f8a2e", "#9a6200", "#c2203e"};
  return kColors[static_cast<int>(type)];
}

fs::path GameSnapshotController::snapshots_folder_path() { return engine::Files::Persistent() / FOLDER_NAME_GAME_SNAPSHOTS; }

bool GameSnapshotController::IsValidName(const std::string& name) {
  using namespace std::string_view_literals;
  return name.find_first_not_of(". ") != name.npos && name.find_first_of("/\\\0"sv) == name.npos;
}

void GameSnapshotController::TellProblem(const std::string& text, const std::exception& problem) {
  engine::Log::Error(text + ": " + problem.what());
  Tell(text + ". Check console for details.", Type::Error);
}

// The latest play is still in memory, or on its way to the disk.
void GameSnapshotController::SaveEverything() {
  if (!DataManager::IsWriting()) throw std::runtime_error("other data are in place, and the game has to start anew to play with them");
  if (DataHandler::instance) DataHandler::instance->SaveAllData();
  SavedData::Save();
  engine::Tasks::FinishAll();
}

void GameSnapshotController::CreateSnapshotLocal(const std::string& name) try {
  if (name.empty()) return engine::Log::Warning("GameSnapshotController::CreateSnapshotLocal Empty game snapshot name provided");
  if (!IsValidName(name)) throw std::invalid_argument("'" + name + "' can't be the name of a folder");
  SaveEverything();
  const WorkFolder made("made");
  SavedFiles::Copy(engine::Files::Persistent(), made);
  MoveInPlace(made, snapshots_folder_path() / name);
} catch (const std::exception& problem) {
  TellProblem("Failed creating snapshot", problem);
}

// --- putting back -------------------------------------------------------------------------------

// Nothing of the old game may be on its way to the disk, and from then on it writes nothing more.
void GameSnapshotController::Replace(const std::function<void(const fs::path&)>& gather) {
  engine::Tasks::FinishAll();
  SavedFiles::Replace(gather);
  DataManager::StopWriting();
  OnDataReplacedEvent();
}

void GameSnapshotController::ResetSavedData() try {
  Replace([](const fs::path&) {});
  SavedData::Clear();
  Tell("Saved data resetted", Type::Success);
} catch (const std::exception& problem) {
  TellProblem("Failed resetting saved data", problem);
}

void GameSnapshotController::LoadLocal(const GameSnapshot& snapshot) try {
  const auto known = GetLocalSnapshot(snapshot.name);
  if (!known) {
    const std::string text = "Failed loading '" + snapshot.name + "' snapshot. Path doesn't exist.";
    engine::Log::Warning(text);
    return Tell(text, Type::Warning);
  }
  Replace([&](const fs::path& folder) { SavedFiles::Copy(known->path, folder); });
  Tell("Saved data resetted", Type::Success);
  SavedData::Reload();
  Tell("Loaded '" + snapshot.name + "'", Type::Success);
} catch (const std::exception& problem) {
  TellProblem("Failed to load '" + snapshot.name + "'", problem);
}

// --- what there is ------------------------------------------------------------------------------

void GameSnapshotController::RemoveSnapshotLocal(const GameSnapshot& snapshot) try {
  if (!IsValidName(snapshot.name)) throw std::invalid_argument("'" + snapshot.name + "' is no snapshot's name");
  fs::remove_all(snapshots_folder_path() / snapshot.name);
  OnSnapshotDeletedEvent(snapshot);
} catch (const std::exception& problem) {
  engine::Log::Error(std::string("GameSnapshotController:RemoveSnapshot, Failed removing snapshot directory. Reason: ") + problem.what());
  Tell("Failed removing snapshot directory. Check console for details.", Type::Error);
}

std::vector<GameSnapshot> GameSnapshotController::GetLocalSnapshots() try {
  std::vector<GameSnapshot> all;
  if (!fs::exists(snapshots_folder_path())) return all;
  for (const auto& entry : fs::directory_iterator(snapshots_folder_path()))
    if (entry.is_directory()) all.push_back(Describe(entry.path()));
  return all;
} catch (const fs::filesystem_error& problem) {
  engine::Log::Error(problem.what());
  return {};
}

std::optional<GameSnapshot> GameSnapshotController::GetLocalSnapshot(const std::string& name) {
  const fs::path folder = snapshots_folder_path() / name;
  std::error_code none;
  if (!IsValidName(name) || !fs::is_directory(folder, none)) return std::nullopt;
  return Describe(folder);
}

// --- here or there ------------------------------------------------------------------------------

void GameSnapshotController::CreateSnapshot(const std::string& name, SnapshotStorageType type) {
  type == SnapshotStorageType::Online ? CreateSnapshotOnline(name) : CreateSnapshotLocal(name);
}
void GameSnapshotController::Load(const GameSnapshot& snapshot) {
  snapshot.storage_type == SnapshotStorageType::Online ? LoadOnline(snapshot) : LoadLocal(snapshot);
}
void GameSnapshotController::RemoveSnapshot(const GameSnapshot& snapshot) {
  snapshot.storage_type == SnapshotStorageType::Online ? RemoveSnapshotOnline(snapshot) : RemoveSnapshotLocal(snapshot);
}
void GameSnapshotController::GetSnapshots(SnapshotStorageType type, engine::Tracked& owner, OnSnapshots done) {
  type == SnapshotStorageType::Online ? GetOnlineSnapshots(owner, std::move(done)) : done(GetLocalSnapshots());
}

}  // namespace Quillon::SavedDataManager
