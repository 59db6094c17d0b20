#pragma once
// GameSnapshotController: keeps the whole saved game under a name, on this device or on the testers' server, and puts it back.
//
// It has no state on the disk but the snapshots themselves. Whatever happens is told through its events; the console's Saved Data tab
// shows them. Once other data are in place the game writes nothing more, as it still plays with the old ones: it has to start anew.

#include <filesystem>
#include <optional>
#include <string>
#include <vector>

#include "engine/engine.h"

namespace Quillon::SavedDataManager {

enum class SnapshotStorageType { Local = 0, Online = 1 };

struct GameSnapshot {
  SnapshotStorageType storage_type = SnapshotStorageType::Local;
  double creation_date = 0;  // seconds since 1970
  std::string name;
  std::string path;  // Local: its folder; Online: the address to load it from
};

class GameSnapshotController {
 public:
  static constexpr const char* FOLDER_NAME_GAME_SNAPSHOTS = "game_snapshots";

  struct Message {
    enum class Type { Info = 0, Success = 1, Warning = 2, Error = 3 };
    std::string text;
    Type type = Type::Info;
    const char* GetTextColor() const;  // as tags in a text take it
  };

  static inline constinit engine::Signal<const Message&> MessageEvent;
  static inline constinit engine::Signal<const GameSnapshot&> OnSnapshotDeletedEvent;
  static inline constinit engine::Signal<> OnDataReplacedEvent;  // the program has to start anew

  // One folder's name: it can't lead anywhere else.
  static bool IsValidName(const std::string& name);
  static std::filesystem::path snapshots_folder_path();

  static void CreateSnapshotLocal(const std::string& name);
  static void LoadLocal(const GameSnapshot& snapshot);
  static void RemoveSnapshotLocal(const GameSnapshot& snapshot);
  static std::vector<GameSnapshot> GetLocalSnapshots();
  static std::optional<GameSnapshot> GetLocalSnapshot(const std::string& name);
  static void ResetSavedData();
};

}  // namespace Quillon::SavedDataManager
