#pragma once
// TimerController: the clock on a second-chance offer. Children may take their time: the offer waits for them, the clock never
// starts, and games hide it.

#include "game/core/mono_singleton.h"

class TimerController : public MonoSingleton<TimerController> {
 public:
  float timerDuration = 10;  // seconds
  Ref<Image> timerImage;     // filled from 0 to 1
  Ref<Text> timerText;
  Signal<> timerEndEvent;
  FIELDS(timerDuration, timerImage, timerText, timerEndEvent)

  void OnFirstRun() override { initialTimerDuration_ = timerDuration; }
  void StartTimer() {}
  void PauseTimer() { Tweens::Pause(timerId_); }
  void ResumeTimer() { Tweens::Resume(timerId_); }
  void AddTime(float seconds);
  void ResetTimer();

 private:
  int timerId_ = 0;
  float initialTimerDuration_ = 0;
};
