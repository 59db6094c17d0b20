#pragma once
// ToggleButton: a switch whose knob slides to the other side while the colours change. Setting Value is quiet: the look follows when the
// switch is shown the next time.

#include "engine/engine.h"

namespace Quillon::Subscription::UI {

class ToggleButton : public engine::Selectable {
 public:
  bool value = false;
  engine::Ref<engine::Image> background, knob;
  engine::Color enabledColorBackground, disabledColorBackground, enabledColorKnob, disabledColorKnob;
  float animationDuration = 0.25f;
  engine::Signal<bool> OnValueChanged;
  MORE_FIELDS(engine::Selectable, value, background, knob, enabledColorBackground, disabledColorBackground, enabledColorKnob,
              disabledColorKnob, animationDuration, OnValueChanged)

  bool Value() const { return value; }
  void SetValue(bool on) { value = on; }
  void SwitchValue() { OnValueChange(!value); }
  void OnValueChange(bool on);
  void OnEnabled() override;
  void OnPointerClick(engine::PointerEvent&) override;

 private:
  float KnobPlace() const { return value ? enabledX_ : disabledX_; }
  float enabledX_ = 0, disabledX_ = 0;  // of the knob's middle, from the left end of the background
};

}  // namespace Quillon::Subscription::UI
