#pragma once
// Time away: seconds during which the game's world stood still (the app in the background, the start screen, decor mode, the
// wardrobe). Whoever has timers that go on meanwhile listens.

#include "engine/base/signal.h"

struct TimeAway {
  // The current room's timers: pets and the like. Never negative: a clock set back counts as no time.
  static inline engine::Signal<float> onPassed;
  // In addition when the whole app was in the background: buildings on the map go on only then.
  static inline engine::Signal<float> onBackground;

  static void Pass(double seconds) { onPassed(static_cast<float>(seconds > 0 ? seconds : 0)); }
  static void PassInBackground(double seconds) {
    Pass(seconds);
    onBackground(static_cast<float>(seconds > 0 ? seconds : 0));
  }
};
