/*
 * Scales an object by a sine of unscaled time around its rest scale, which is read once, at the
 * first start. A start runs through a routine that may wait for the delay; a stop ends that
 * routine and puts the rest scale back. A pause only leaves the scale where it is.
 */
#include "game/core/life/pulsate.h"

#include "game/core/panels/popup.h"

REGISTER_COMPONENT(Pulsate)
    .Operation("StartPulsate", &Pulsate::StartPulsate)
    .Operation("StopPulsate", &Pulsate::StopPulsate)
    .Operation("PausePulsate", &Pulsate::PausePulsate)
    .Operation("UnpausePulsate", &Pulsate::UnpausePulsate);

void Pulsate::OnEnabled() {
  if (autoStart) StartPulsate(true);
}

void Pulsate::OnDisabled() { StopPulsate(); }

void Pulsate::OnFrame() {
  if (!shouldPulsate_ || isPaused_ || !transformToScale_) return;
  // With a frequency of 5 and an amplitude of 0.1 the scale first peaks at 1.1 times the rest,
  // after about 0.31 seconds.
  const float phase = frequency * static_cast<float>(Time::Unscaled() - startTime_);
  transformToScale_->SetLocalScale(initialScale_ * (1 + amplitude * std::sin(phase)));
}

void Pulsate::StartPulsate(bool useDelay) {
  // A delayed start leaves a wait under way alone, while one without delay replaces it.
  if (shouldPulsate_ || !IsRunning() || (useDelay && starting_)) return;
  starting_.Stop();
  starting_ = StartRoutine(Start(useDelay));
}

Routine Pulsate::Start(bool useDelay) {
  if (useDelay && delay > 0) co_await Seconds(delay);
  InitializePulsate();
  startTime_ = Time::Unscaled();
  shouldPulsate_ = true;
}

void Pulsate::InitializePulsate() {
  if (std::exchange(wasInitialized_, true)) return;
  transformToScale_ = pulsateContainer ? pulsateContainer : Ref<Object>(object());
  // What is just popping up has its rest scale still before it.
  const auto* popup = transformToScale_->Get<Popup>();
  initialScale_ = popup ? popup->RestScale() : transformToScale_->LocalScale();
}

void Pulsate::StopPulsate() {
  starting_.Stop();
  // Before the first start there is no transformToScale_ and no scale to put back.
  if (std::exchange(shouldPulsate_, false) && transformToScale_) transformToScale_->SetLocalScale(initialScale_);
}

void Pulsate::UnpausePulsate() {
  isPaused_ = false;
  // This puts the phase at 0, where the sine is 0 too; otherwise the scale would jump by the time
  // that passed in the pause.
  startTime_ = Time::Unscaled();
}
