#pragma once
// DifficultyController: how long the raccoon lets one look at the food before he takes it, and how fast he is.

#include "game/core/mono_singleton.h"

namespace FindMissingObjects {

NAMED_ENUM(Difficulty, Easy = 0, Medium, Hard)

struct DifficultyParams {
  Difficulty difficulty = Difficulty::Easy;
  float timeBeforeSteal = 0, bonusAimDuration = 0, bonusExtendDuration = 0;  // seconds
  FIELDS(difficulty, timeBeforeSteal, bonusAimDuration, bonusExtendDuration)
};

class DifficultyController : public MonoSingleton<DifficultyController> {
 public:
  std::vector<Difficulty> difficultyList;  // entry i for level i; the last three start over
  DifficultyParams tutorialDifficulty;     // of the very first level
  std::vector<DifficultyParams> difficultyParams;
  FIELDS(difficultyList, tutorialDifficulty, difficultyParams)

  Difficulty GetLevelDifficulty(int levelIndex) const;
  DifficultyParams GetDifficultyParams(int levelIndex) const;
};

}  // namespace FindMissingObjects
