/*
 * Keeps the clock's fill and its seconds in step; StartTimer is empty, so nothing here makes the
 * clock run down.
 */
#include "game/minigames/scene/timer_controller.h"

REGISTER_COMPONENT(TimerController)
    .Operation("StartTimer", &TimerController::StartTimer)
    .Operation("PauseTimer", &TimerController::PauseTimer)
    .Operation("ResumeTimer", &TimerController::ResumeTimer)
    .Operation("ResetTimer", &TimerController::ResetTimer)
    .Operation("AddTime", &TimerController::AddTime);

void TimerController::AddTime(float seconds) {
  Tweens::Cancel(timerId_);
  if (!timerImage || initialTimerDuration_ <= 0) return;
  // With 10 seconds at first and a fill of 0.5, adding 3 gives a fill of 0.8 and a duration of 8.
  // OnFirstRun must have noted the first duration, or the method has already returned.
  timerImage->fillAmount += seconds / initialTimerDuration_;
  timerDuration = timerImage->fillAmount * initialTimerDuration_;
  StartTimer();
}

void TimerController::ResetTimer() {
  Tweens::Cancel(object());
  if (timerImage) timerImage->fillAmount = 1;
}
