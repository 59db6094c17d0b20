#pragma once
// Match2DataHandler: keeps the game's record. The stats are saved along with it, since lost rounds are counted there.

#include "game/core/save/data_handler.h"
#include "game/minigames/match2/level_data.h"

namespace Match2 {

struct Match2DataHandler {
  static constexpr const char* KEY = "match2_level_data";
  static std::optional<LevelData> LoadLevelData() { return DataManager::LoadData<LevelData>(KEY); }
  static void SaveLevelData(const LevelData& levelData) {
    DataManager::SaveData(KEY, levelData);
    DataHandler::instance->SaveStats();
  }
};

}  // namespace Match2
