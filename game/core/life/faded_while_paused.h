#pragma once
// FadedWhilePaused: what floats over the game, like wishes and eggs' bubbles, stays out of sight while the start screen or a party lies
// over it, and comes back softly. It can be there all the time: only its group is clear.

#include "game/core/words.h"

class FadedWhilePaused : public Component {
 public:
  static constexpr float DURATION = 0.3f;
  void OnCreated() override;
  void OnFrame() override;
};
