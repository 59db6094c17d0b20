#pragma once
// LevelSpawnButton: for developers: starts the level whose number was typed. It has no look of its own: the panel with the other shortcuts
// gives it a field and a button, so players never see it.

#include "game/core/words.h"

class LevelSpawnButton : public Component {
 public:
  static constexpr int LAST = 999;  // the generators look back from a level to its beginnings

  Ref<engine::InputField> levelInput;  // none while nobody can type
  Signal<int> onLevel;                 // counted from 0
  FIELDS(onLevel)
  void SpawnLevel();
};
