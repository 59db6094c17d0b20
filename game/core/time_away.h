#pragma once
// Time away: seconds during which the game's world stood still (the app in the background, the start screen, decor mode, the
// wardrobe). Whoever has timers that go on meanwhile listens.
//
// Such times overlap: the app goes to the background while the start screen is open. So each second is handed on once, by whoever
// comes first.

#include <algorithm>

#include "engine/base/signal.h"
#include "engine/base/time.h"
#include "game/core/branches.h"

struct TimeAway {
  // The current room's timers: pets and the like. Never negative: a clock set back counts as no time.
  static inline engine::Signal<float> onPassed;
  // In addition when the whole app was in the background: buildings on the map go on only then.
  static inline engine::Signal<float> onBackground;

  // The `seconds` up to now. With the wardrobe open the pets take none: it hands its time on when it closes.
  static void Pass(double seconds) {
    if (ActiveBranch::IsDressupBranchActive()) return;
    const double now = engine::Time::WallSeconds();
    if (now >= handedOn_) seconds = std::min(seconds, now - handedOn_);
    handedOn_ = now;
    onPassed(static_cast<float>(std::max(0.0, seconds)));
  }
  static void PassInBackground(double seconds) {
    Pass(seconds);
    onBackground(static_cast<float>(std::max(0.0, seconds)));
  }

 private:
  static inline double handedOn_ = 0;  // until this moment of the wall clock
};
