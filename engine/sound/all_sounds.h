#pragma once
// AllSounds: one switch for every sound source of the game. What plays stands still and goes on where it was; a one-shot that is started
// meanwhile is heard. A film's sound is none of them.

namespace engine {

struct AllSounds {
  static void SetPaused(bool paused);
  static bool ArePaused();
};

}  // namespace engine
