#pragma once
// LevelSpawnButton: for developers: starts the level whose number was typed. Players never see it.

#include "game/core/words.h"

class LevelSpawnButton : public Component {
 public:
  static constexpr int LAST = 999;  // the generators look back from a level to its beginnings

  Ref<engine::InputField> levelInput;
  Signal<int> onLevel;  // counted from 0
  FIELDS(levelInput, onLevel)
  void OnFirstRun() override;
  void SpawnLevel();
};
