/*
 * Picks the arrows' sprites each frame from the view's normalised place, and turns a click on an
 * arrow into a sideways push.
 */
#include "game/core/panels/arrows_controller.h"

#include "game/core/sound/sounds_controller.h"

REGISTER_COMPONENT(ArrowsController);

void ArrowsController::OnFrame() {
  if (!scrollRect) return;
  const float at = scrollRect->Normalized().x;
  // With bounds 0.01 and 0.99, a view at 0 has the left arrow off and the right one on.
  if (leftArrow) leftArrow->sprite = at > bounds.x ? onSprite : offSprite;
  if (rightArrow) rightArrow->sprite = at < bounds.y ? onSprite : offSprite;
}

void ArrowsController::OnPointerClick(PointerEvent& event) {
  const bool isLeft = leftArrow && event.target == &leftArrow->object(), isRight = rightArrow && event.target == &rightArrow->object();
  // Equal means that neither arrow was hit, or that both refer to the same object.
  if (!scrollRect || isLeft == isRight) return;
  scrollRect->velocity.x = isLeft ? SPEED : -SPEED;
  Sounds::SoundsController::PlayShot("VQ-ui-click-main");
}
