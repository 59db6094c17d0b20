#pragma once
// ContentSavedData: the console's Saved Data tab: a list of snapshots, rows that make, load and delete them, and a line that says how it
// went.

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
  void AddTools(Page& page);
  void AddSnapshot(Page& page, const GameSnapshot& snapshot);
  void CreateSnapshotEntries();
  void Sort();
  void OnSaveSnapshot();

  std::vector<GameSnapshot> entries;
  SortByParameter parameter = SortByParameter::Date;
  SortByOrder order = SortByOrder::DSC;
  Controller::Message info;
  std::string newName;
};

}  // namespace Quillon::Utils::Debug::Console
