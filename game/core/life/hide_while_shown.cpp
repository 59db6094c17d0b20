/*
 * Fades the element's group with a tween on unscaled time.
 */
#include "game/core/life/hide_while_shown.h"

REGISTER_COMPONENT(HideWhileShown);

void HideWhileShown::FadeTo(float alpha) {
  if (element) Tweens::GroupAlpha(element->object(), alpha, seconds).SetUnscaled();
}
