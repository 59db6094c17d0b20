#pragma once
// ObjectShake: an interface element jumps about its place, more or less so as time goes on.

#include "game/core/words.h"

class ObjectShake : public Component {
 public:
  float frequency = 1;  // seconds between two jumps
  Vec2 amount{0, 0};    // how far, at the start and at the end of the transition
  float transitionDuration = 0;
  FIELDS(frequency, amount, transitionDuration)
  void OnEnabled() override;
  void OnFrame() override;

 private:
  Vec3 latestJump_{0, 0, 0};
  float timeSinceMoved_ = 0, currentAmount_ = 0;
};
