#pragma once
// Clickable: something at the fair that answers a tap, with a sound, a hop and whatever it is drawn to do. Nobody hides in half of them,
// but all of them are worth a try.

#include "game/core/words.h"

namespace FindBunnies {

class Clickable : public Component {
 public:
  static constexpr const char* SOUNDS_PREFIX = "VQ-findBunnies-";

  float bounceStrength = 1.1f, bounceDuration = 0.2f;
  std::string soundName;  // "": an ordinary click
  FIELDS(bounceStrength, bounceDuration, soundName)

  void OnCreated() override { initialScale_ = object().LocalScale(); }
  void OnPointerClick(PointerEvent&) override;

 private:
  bool wasClicked_ = false;
  Vec3 initialScale_{1, 1, 1};
};

}  // namespace FindBunnies
