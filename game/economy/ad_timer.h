#pragma once
// AdTimer: a bar that runs empty and then says so. Each time it is shown it begins anew, until it has run out once.
// For offers that end by themselves.

#include "game/core/words.h"

class AdTimer : public Component {
 public:
  Ref<engine::Slider> slider;
  Signal<> onFinishEvent;
  float time = 1, delay = 0;  // seconds
  bool shouldStart = false;
  FIELDS(slider, onFinishEvent, time, delay, shouldStart)

  void OnEnabled() override;
  void StartTimer(float seconds, float wait);  // from the next time it is shown

 private:
  Routine AnimateTimer();
};
