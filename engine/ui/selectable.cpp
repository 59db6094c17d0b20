/*
 * Turns pointer events into clicks, switched toggles and slider values. Pointer input passes
 * CanInteract first, while Toggle::Set and Slider::Set work without asking it. Both store the
 * value and update what is shown before they notify, so a listener finds the new state in place.
 */
#include "engine/scene/registry.h"
#include "engine/ui/painting.h"
#include "engine/ui/touching.h"
#include "engine/ui/widgets.h"

namespace engine {

REGISTER_COMPONENT(Selectable);
REGISTER_COMPONENT(Button).Operation("Click", &Button::Click);
REGISTER_COMPONENT(Toggle).Operation("Set", [](Toggle& toggle, const Argument& with) { toggle.Set(ArgumentAs<bool>(with)); });
REGISTER_COMPONENT(Slider).Operation("Set", [](Slider& slider, const Argument& with) { slider.Set(ArgumentAs<float>(with)); });

bool Selectable::CanInteract() const { return IsRunning() && interactable && Surroundings::Of(object()).interactable; }

void Button::OnPointerClick(PointerEvent&) { Click(); }
void Button::Click() {
  if (CanInteract()) onClick();
}

// --- toggle ------------------------------------------------------------------------------------------

void Toggle::OnEnabled() {
  if (mark) mark->SetActive(on);
}
void Toggle::OnPointerClick(PointerEvent&) {
  if (CanInteract()) Set(!on);
}
// Setting the same value again still corrects the mark but notifies nobody.
void Toggle::Set(bool value, bool notify) {
  const bool changed = on != value;
  on = value;
  if (mark) mark->SetActive(on);
  if (changed && notify) onChanged(on);
}

// --- slider ------------------------------------------------------------------------------------------

void Slider::OnEnabled() { Show(); }

void Slider::Set(float newValue, bool notify) {
  const float before = value;
  value = Clamp(newValue, min, max);
  Show();
  // Compares after clamping: with a maximum of 10 already reached, Set(12) is no change.
  if (value != before && notify) onChanged(value);
}

// The filling reaches up to the value, the handle stands on it.
void Slider::Show() {
  // Equal limits would divide by zero. From 10 to 20, a value of 15 gives 0.5.
  const float part = max == min ? 0 : Clamp01((value - min) / (max - min));
  const auto stretch = [](const Ref<Object>& object, float from, float to) {
    Rectangle* rectangle = object ? object->Rectangle() : nullptr;
    // Only the horizontal anchors move; the vertical ones stay as they were set up.
    if (rectangle) rectangle->SetAnchors({from, rectangle->anchorMin.y}, {to, rectangle->anchorMax.y});
  };
  stretch(filling, 0, part);
  stretch(handle, part, part);
}

void Slider::OnPointerDown(PointerEvent& event) { Follow(event); }
void Slider::OnDrag(PointerEvent& event) { Follow(event); }

void Slider::Follow(const PointerEvent& event) {
  Vec2 place;
  if (!CanInteract() || !PlaceOn(object(), event.position, place)) return;
  const Box2 area = object().Rectangle()->Local();
  // In an area from -100 to 100, a finger at 50 gives 0.75. The lower bound on the width avoids a
  // division by zero.
  Set(Lerp(min, max, Clamp01((place.x - area.min.x) / std::max(area.Size().x, 0.001f))));
}

}  // namespace engine
