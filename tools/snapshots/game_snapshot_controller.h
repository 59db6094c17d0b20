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
  static inline constinit engine::Signal<> FailedCommunicatingWithServerEvent;
  static inline constinit engine::Signal<const Message&> NotAuthenticatedActionEvent;  // somebody has to log in

  // One folder's name: it can't lead anywhere else.
  static bool IsValidName(const std::string& name);
  static std::filesystem::path snapshots_folder_path();

  // Each does what the two of its name below do.
  static void CreateSnapshot(const std::string& name, SnapshotStorageType type);
  static void Load(const GameSnapshot& snapshot);
  static void RemoveSnapshot(const GameSnapshot& snapshot);
  using OnSnapshots = std::function<void(std::vector<GameSnapshot>)>;
  static void GetSnapshots(SnapshotStorageType type, engine::Tracked& owner, OnSnapshots done);

  // --- on this device ---
  static void CreateSnapshotLocal(const std::string& name);
  static void LoadLocal(const GameSnapshot& snapshot);
  static void RemoveSnapshotLocal(const GameSnapshot& snapshot);
  static std::vector<GameSnapshot> GetLocalSnapshots();
  static std::optional<GameSnapshot> GetLocalSnapshot(const std::string& name);
  static void ResetSavedData();

  // --- on the testers' server: these begin something and return at once ---
  static void CreateSnapshotOnline(const std::string& name);
  static void LoadOnline(const GameSnapshot& snapshot);
  static void RemoveSnapshotOnline(const GameSnapshot& snapshot);
  static void GetOnlineSnapshots(engine::Tracked& owner, OnSnapshots done);
  // Gets the answer's status; "" without an answer.
  static void Authenticate(engine::Tracked& owner, const std::string& username, const std::string& password,
                           std::function<void(const std::string& status)> done);
  static bool HasSessionToken() { return !session_token.empty(); }
  static inline std::string session_token;  // a piece of an address, as the server gave it; ends with the program

 private:
  static void SaveEverything();  // throws when the game on the screen can't be saved any more
  static void LoadArchive(const std::string& name, const std::string& archive);
  static void Replace(const std::function<void(const std::filesystem::path& folder)>& gather);
  static void Tell(const std::string& text, Message::Type type) { MessageEvent({text, type}); }
  static void TellProblem(const std::string& text, const std::exception& problem);
};

}  // namespace Quillon::SavedDataManager
