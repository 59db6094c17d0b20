#pragma once
// SecondTapGuard: many a child taps a button twice. When the first tap closes this screen, the second one would already be a move in the
// game below: a ball thrown, a turn taken, a leap into nothing. So a glass lies over the game for a moment after the screen has closed.

#include "game/core/words.h"

class SecondTapGuard : public Component {
 public:
  Ref<Object> glass;
  float seconds = 0.4f;  // that lie between two such taps at most
  FIELDS(NEEDED(glass), seconds)
  void OnDisabled() override;
};
