#include "game/minigames/scene/double_coins_controller.h"

REGISTER_COMPONENT(DoubleCoinsController);

void DoubleCoinsController::SetToDefaultBar() {
  const auto moveToX = [](Object& one, float x) {  // by the rectangle: before the first layout the object itself stands nowhere yet
    if (engine::Rectangle* place = one.Rectangle()) place->SetPosition({x, place->position.y});
  };
  if (buttonGO) buttonGO->SetActive(false);
  if (coinsContainer) moveToX(*coinsContainer, coinsContainerDefaultPos.x);
  if (!coinsBar || !coinsBar->Rectangle()) return;
  coinsBar->Rectangle()->SetSize({coinsBarDefaultWidth, coinsBar->Rectangle()->size.y});
  moveToX(*coinsBar, coinsBarDefaultXPos);
}
