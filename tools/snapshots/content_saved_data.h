#pragma once
// ContentSavedData: the console's Saved Data tab: the snapshots on this device or those on the testers' server, rows that make, load and
// delete them, and a line that says how it went. The server's begin with a login, and come back to it when the server has forgotten us.

#include "tools/console/page.h"
#include "tools/snapshots/game_snapshot_controller.h"

namespace Quillon::Utils::Debug::Console {

class ContentSavedData : public engine::Component {
 public:
  using Controller = SavedDataManager::GameSnapshotController;
  using GameSnapshot = SavedDataManager::GameSnapshot;
  enum class SortByParameter { Name = 0, Date = 1 };
  enum class SortByOrder { ASC = 0, DSC = 1 };

  static void Fill(Page& page);
  static bool ValidateInput(const std::string& name);
  static std::string GetFormattedLabel(const GameSnapshot& snapshot);

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  // What was typed lives no longer than the form is seen.
  struct LoginForm {
    bool isShown = true;
    std::string username, password;
  };
  void Show(SavedDataManager::SnapshotStorageType type);
  void ShowLogin(bool isShown, Controller::Message message);
  void OnSubmitForm();
  bool AsksToLogIn() const { return storage_type == SavedDataManager::SnapshotStorageType::Online && login.isShown; }

  void AddStartAnew(Page& page);
  void AddStorages(Page& page);
  void AddLogin(Page& page);
  void AddInfo(Page& page);
  void AddTools(Page& page);
  void AddSnapshot(Page& page, const GameSnapshot& snapshot);
  void CreateSnapshotEntries();
  void Sort();
  void OnSaveSnapshot();
  void AskToReset();

  SavedDataManager::SnapshotStorageType storage_type = SavedDataManager::SnapshotStorageType::Local;
  LoginForm login;
  std::vector<GameSnapshot> entries;
  SortByParameter parameter = SortByParameter::Date;
  SortByOrder order = SortByOrder::DSC;
  Controller::Message info;
  std::string newName;
};

}  // namespace Quillon::Utils::Debug::Console
