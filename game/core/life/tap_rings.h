#pragma once
// TapRings: the room's answer to every tap, also where nothing can be tapped: a ring opens under the finger. What is touched has a voice
// of its own; a wall or the floor gives a soft knock.

#include "game/core/sound/sound_name.h"

class TapRings : public Component {
 public:
  static constexpr float LONGEST = 0.4f;  // seconds; who holds longer doesn't tap

  TemplateName ring;
  Sounds::SoundName knock;
  float depth = 4;  // in the room, where pets walk
  FIELDS(NEEDED(ring), knock, depth)
  void OnFrame() override;

 private:
  void Answer(const PointerEvent& tap);
};
