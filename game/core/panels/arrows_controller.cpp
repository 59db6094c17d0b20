#include "game/core/panels/arrows_controller.h"

REGISTER_COMPONENT(ArrowsController);

void ArrowsController::OnFrame() {
  if (!scrollRect) return;
  const float at = scrollRect->Normalized().x;
  if (leftArrow) leftArrow->sprite = at > bounds.x ? onSprite : offSprite;
  if (rightArrow) rightArrow->sprite = at < bounds.y ? onSprite : offSprite;
}
