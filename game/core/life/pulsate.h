#pragma once
// Pulsate: makes an object breathe in scale, to draw the eye to a button. It goes on while the game is
// paused.

#include "game/core/words.h"

class Pulsate : public Component {
 public:
  float frequency = 5;     // radians per second
  float amplitude = 0.1f;  // relative change at the peak
  float delay = 0;
  bool autoStart = false;
  Ref<Object> pulsateContainer;  // what breathes; none: the own object
  FIELDS(frequency, amplitude, delay, autoStart, pulsateContainer)

  void OnEnabled() override;
  void OnFrame() override;
  void OnDisabled() override;
  void StartPulsate(bool useDelay);
  void StopPulsate();
  void PausePulsate() { isPaused_ = true; }
  void UnpausePulsate();  // from the rest scale again

 private:
  Routine Start(bool useDelay);
  void InitializePulsate();
  RoutineHandle starting_;
  Ref<Object> transformToScale_;
  Vec3 initialScale_{1, 1, 1};
  bool shouldPulsate_ = false, wasInitialized_ = false, isPaused_ = false;
  double startTime_ = 0;
};
