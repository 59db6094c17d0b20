#pragma once
// ClubGate: the start screen's door to the club, which lives floors above. Without a club nothing opens, and the start screen
// lets the player straight into the game.

#include "engine/base/question.h"

struct ClubGate {
  static inline engine::Question<void(const char* subPlacement)> open;  // the shell with no tab selected
  static inline engine::Question<void()> close;                         // nobody wants to go on playing where it was opened
  static inline engine::Question<void(bool on)> setBackgroundOverlay;
  static inline engine::Signal<> onPlayButtonClicked;
};
