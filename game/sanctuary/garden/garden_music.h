#pragma once
// GardenMusic: the garden's own tune steps back for the boombox and for the machine, which play others. Where both want so, the lower one
// holds.

#include "game/core/words.h"

struct GardenMusic {
  static inline float besideBoombox = 1, besideMachine = 1;  // volumes
  static void Update(AudioSource* soundtrack) {
    if (soundtrack) soundtrack->volume = std::min(besideBoombox, besideMachine);
  }
};
