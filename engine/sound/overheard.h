#pragma once
// Overheard: tells each clip that begins to sound, whoever plays it. Tests and developers listen here.

#include "engine/base/signal.h"
#include "engine/sound/audio.h"

namespace engine {

struct Overheard {
  static inline Signal<const AudioSource&, const AudioClip&> onClip;
};

}  // namespace engine
