#pragma once
// JumperDebugCanvas: developers tune how the sky glides, with sliders or by typing. It counts from the next level on. Players never see it.

#include "game/core/words.h"

namespace Jumper {

class Bunny;

class JumperDebugCanvas : public Component {
 public:
  Ref<engine::Slider> parallaxStrengthSlider, parallaxIncrementSlider;  // the first one is upside down: more is livelier
  Ref<engine::InputField> parallaxStrengthInput, parallaxIncrementInput;
  FIELDS(NEEDED(parallaxStrengthSlider), NEEDED(parallaxIncrementSlider), NEEDED(parallaxStrengthInput), NEEDED(parallaxIncrementInput))
  void OnFirstRun() override;

 private:
  void Join(engine::Slider& slider, engine::InputField& input, float value, std::function<void(float)> change);
};

// For developers too: the pet flies up or down for as long as a finger rests on it.
class FlyControl : public Component {
 public:
  Ref<Bunny> bunny;
  bool down = false;
  FIELDS(bunny, down)
  void OnPointerDown(PointerEvent&) override { isHeld_ = true; }
  void OnPointerUp(PointerEvent&) override { isHeld_ = false; }
  void OnFrame() override;

 private:
  bool isHeld_ = false;
};

}  // namespace Jumper
