#pragma once
// EffectWhileAnimated: particles that belong to some animations of a skeleton: notes while a boombox dances, feathers when somebody leaps
// into bed. They begin with such an animation and end with it, however it ends. So whoever sets the animation needn't know of them, and
// nothing goes on when a pet is carried off half-way.

#include "game/core/words.h"

class EffectWhileAnimated : public Component {
 public:
  engine::SkeletonRef skeleton;
  std::vector<std::string> animations;
  int track = 0;
  FIELDS(NEEDED(skeleton), NEEDED(animations), track)
  void OnFrame() override;

 private:
  engine::Entry latest_;
  bool belongs_ = false;  // to the latest animation
};

// A burst of particles with each event of a name that the skeleton's animations hold: where one hears a splash, it splashes.
class EffectOnEvent : public Component {
 public:
  engine::SkeletonRef skeleton;
  std::string event;
  FIELDS(NEEDED(skeleton), NEEDED(event))
  void OnFirstRun() override;
};
