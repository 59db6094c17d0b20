#include "game/minigames/scene/double_coins_controller.h"

REGISTER_COMPONENT(DoubleCoinsController);

void DoubleCoinsController::SetToDefaultBar() {
  const auto moveToX = [](Object& one, float x) { one.SetLocalPosition({x, one.LocalPosition().y, one.LocalPosition().z}); };
  if (buttonGO) buttonGO->SetActive(false);
  if (coinsContainer) moveToX(*coinsContainer, coinsContainerDefaultPos.x);
  if (!coinsBar || !coinsBar->Rectangle()) return;
  coinsBar->Rectangle()->SetSize({coinsBarDefaultWidth, coinsBar->Rectangle()->size.y});
  moveToX(*coinsBar, coinsBarDefaultXPos);
}
