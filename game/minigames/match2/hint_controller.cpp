/*
 * Shows the hand at a position shifted by handOffset; without a hand, nothing happens.
 */
#include "game/minigames/match2/hint_controller.h"

namespace Match2 {

REGISTER_COMPONENT(HintController);

void HintController::HintAt(Vec3 position) {
  if (!handObject) return;
  handObject->SetActive(true);
  handObject->SetPosition(position + Vec3(handOffset, 0));
}

}  // namespace Match2
