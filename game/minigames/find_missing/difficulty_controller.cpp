/*
 * Turns a level index into its timings, by way of a difficulty looked up in a list.
 */
#include "game/minigames/find_missing/difficulty_controller.h"

namespace FindMissingObjects {

REGISTER_COMPONENT(DifficultyController);

Difficulty DifficultyController::GetLevelDifficulty(int levelIndex) const {
  const int count = static_cast<int>(difficultyList.size());
  int index = std::max(0, levelIndex);
  // With 10 entries, 10 becomes 7, 12 becomes 9 and 13 becomes 7 again; the clamp helps lists
  // shorter than three.
  if (index >= count) index = Clamp(index - 3 * ((index - count + 1 + 2) / 3), 0, count - 1);
  return difficultyList.at(static_cast<std::size_t>(index));
}

DifficultyParams DifficultyController::GetDifficultyParams(int levelIndex) const {
  if (levelIndex == 0) return tutorialDifficulty;
  const Difficulty wanted = GetLevelDifficulty(levelIndex);
  for (const DifficultyParams& one : difficultyParams)
    if (one.difficulty == wanted) return one;
  return {};
}

}  // namespace FindMissingObjects
