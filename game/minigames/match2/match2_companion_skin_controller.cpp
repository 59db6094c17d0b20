// Match2CompanionSkinController: the little friend sits beside the dog and takes part in what it does.

#include "game/minigames/match2/pet_controller.h"
#include "game/minigames/scene/base_companions_skin_controller.h"

namespace Match2 {

class Match2CompanionSkinController : public MiniGames::BaseCompanionsSkinController {
 public:
  MORE_FIELDS(MiniGames::BaseCompanionsSkinController)

 protected:
  void SetActiveCompanion(Companion::MinigameCompanionController& companion) override {
    if (PetController::instance) PetController::instance->SetCompanion(companion);
  }
};
REGISTER_COMPONENT(Match2CompanionSkinController);

}  // namespace Match2
