#pragma once
// Blink: a sprite that comes and goes at random intervals. A tap turns it off and on, decor mode hides it.

#include "game/core/words.h"

class Blink : public Component {
 public:
  Vec2 intervals{1, 3};  // the least and the most seconds between two switches
  FIELDS(intervals)
  void OnFirstRun() override;
  void OnFrame() override;
  void OnPointerClick(PointerEvent&) override;

 private:
  Ref<SpriteRenderer> sr_;
  float passedTime_ = 0, waitTime_ = 0;
  bool disabled_ = false, srEnabledPrevValue_ = true;
};
