#pragma once
// ClubGate: the start screen's door to the club, which lives floors above. Without a club nothing opens, and the start screen
// lets the player straight into the game.

#include <functional>

#include "engine/base/signal.h"

struct ClubGate {
  static inline std::function<void(const char* subPlacement)> open;  // the shell with no tab selected
  static inline std::function<void(bool on)> setBackgroundOverlay;
  static inline engine::Signal<> onPlayButtonClicked;
};
