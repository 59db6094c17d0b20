#pragma once
// FadeRTEffect: an element takes on another colour, after a moment and by a curve. It begins when its object is shown.

#include "engine/engine.h"

namespace Quillon::Subscription::UI {

class FadeRTEffect : public engine::Component {
 public:
  engine::Ref<engine::Object> objectToFade;
  float initialDelay = 0.25f, overTime = 0.5f;  // seconds
  engine::Curve fadeCurve{{{0, 0, 0, 0}, {1, 1, 0, 0}}};
  engine::Color startingColor{0, 0, 0, 0}, endingColor{0, 0, 0, 1};
  FIELDS(objectToFade, initialDelay, overTime, fadeCurve, startingColor, endingColor)

  void PerformFade() { PerformFade(startingColor, endingColor, overTime, initialDelay); }
  void PerformFade(engine::Color from, engine::Color to, float time, float delay);
  void PerformInverseFade(float time, float delay) { PerformFade(endingColor, startingColor, time, delay); }
  void Cancel();
  void OnEnabled() override { PerformFade(); }
  void OnDisabled() override { Cancel(); }

 private:
  int animationID = -1;
};

}  // namespace Quillon::Subscription::UI
