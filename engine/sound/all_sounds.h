#pragma once
// AllSounds: one switch for every sound source of the game. Paused ones stand still and go on where they were; a film's sound is none of them.

namespace engine {

struct AllSounds {
  static void SetPaused(bool paused);
  static bool ArePaused();
};

}  // namespace engine
