/*
 * Writes the stored values straight into the object, with no tween between. SetAll runs the three
 * single operations in turn.
 */
#include "game/core/life/tween_value_setter.h"

REGISTER_COMPONENT(TweenValueSetter)
    .Operation("SetPosition", &TweenValueSetter::SetPosition)
    .Operation("SetScale", &TweenValueSetter::SetScale)
    .Operation("SetColor", &TweenValueSetter::SetColor)
    .Operation("SetAll", &TweenValueSetter::SetAll);

// Alpha is overwritten along with the colour. An object with neither sprite nor image stays as it
// is.
void TweenValueSetter::SetColor() {
  if (auto* sprite = Get<SpriteRenderer>()) sprite->color = color;
  if (auto* image = Get<Image>()) image->color = color;
}

void TweenValueSetter::SetAll() {
  SetPosition();
  SetScale();
  SetColor();
}
