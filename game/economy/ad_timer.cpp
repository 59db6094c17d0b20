/*
 * Counts down in a routine that begins with the object's being shown and sets the slider from 1 to
 * 0.
 */
#include "game/economy/ad_timer.h"

REGISTER_COMPONENT(AdTimer);

void AdTimer::OnEnabled() {
  if (shouldStart) StartRoutine(AnimateTimer());
}
void AdTimer::StartTimer(float seconds, float wait) {
  shouldStart = true;
  time = seconds, delay = wait;
}

Routine AdTimer::AnimateTimer() {
  if (slider) slider->Set(1);
  co_await Seconds(delay);
  for (float passed = 0; passed < time;) {
    passed += Time::Delta();
    if (slider) slider->Set(Clamp01(1 - passed / time));
    co_await NextFrame();
  }
  // Cleared before the event, so that a listener can call StartTimer again.
  shouldStart = false;
  onFinishEvent();
}
