#pragma once
// LevelData: how far the player is in Match2, and how the present level was put together, so that a lost or left one comes back the
// same until it is won.

#include "game/core/words.h"

namespace Match2 {

NAMED_ENUM(Difficulty, Easy = 0, Medium, Hard)
NAMED_ENUM(LevelType, TypeNormal = 0, TypeSpreadBlock)  // the second: ice that grows

struct LevelParams {
  Difficulty difficulty = Difficulty::Easy;
  LevelType type = LevelType::TypeNormal;
  FIELDS(difficulty, type)
  bool operator==(const LevelParams&) const = default;
};

struct LevelConfiguration {
  int turnsLeft = 0;                             // at its start
  std::vector<std::string> availableTilesNames;  // in the order in which they were drawn: the first is the first goal's
  std::vector<int> tilesPerGoal;
  std::string layoutName;
  int currentParamIndex = 0;
  LevelParams levelParams;
  FIELDS(turnsLeft, availableTilesNames, tilesPerGoal, layoutName, currentParamIndex, levelParams)
};

struct SpawnedLayouts {
  LevelParams levelParams;
  std::vector<std::string> layoutNames;
  FIELDS(levelParams, layoutNames)
};

// A record: its name and all names in it are data, as players have them in their files.
struct LevelData {
  int currentLevel = 0;
  bool wasLvlGenerated = false;  // the configuration is this level's, not the last one's
  LevelConfiguration levelConfig;
  int applyFromLevel = 0;                      // of older records
  std::vector<SpawnedLayouts> spawnedLayouts;  // too
  FIELDS(currentLevel, wasLvlGenerated, levelConfig, applyFromLevel, spawnedLayouts)

  void UpdateToNewLevel(int level, LevelConfiguration configuration) {
    currentLevel = level, levelConfig = std::move(configuration), wasLvlGenerated = true;
  }
  void OnLevelComplete() { ++currentLevel, wasLvlGenerated = false; }
  bool Holds(int level) const { return wasLvlGenerated && currentLevel == level; }
};

}  // namespace Match2
