#pragma once
// ThemedSoundsController: the music of the place that the dog rolls through. It melts into the next one.

#include "game/core/words.h"

struct ThemedSound {
  std::vector<Ref<AudioSource>> sources;  // they loop all the time, those of other places unheard
  float distance = 0;
  bool enableReverb = false;  // under bridges and in caves
  FIELDS(sources, distance, enableReverb)
};

class ThemedSoundsController : public Component {
 public:
  std::vector<ThemedSound> sounds;  // the farthest first
  Ref<engine::ReverbZone> reverbZone;
  float transitionDuration = 2;
  FIELDS(sounds, reverbZone, transitionDuration)
  void OnFrame() override;

 private:
  void ChangeTo(const ThemedSound& next, float seconds);
  const ThemedSound* current_ = nullptr;
};
