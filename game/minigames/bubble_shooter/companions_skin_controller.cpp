// BubbleShooterCompanionsSkinController: the cat's little friend watches from its own seat.

#include "game/minigames/bubble_shooter/level_manager.h"
#include "game/minigames/scene/base_companions_skin_controller.h"

namespace MiniGames::BubbleShooter {

class BubbleShooterCompanionsSkinController : public BaseCompanionsSkinController {
 public:
  MORE_FIELDS(BaseCompanionsSkinController)

 protected:
  void SetActiveCompanion(Companion::MinigameCompanionController& companion) override {
    if (LevelManager::instance) LevelManager::instance->SetCompanion(companion);
  }
};
REGISTER_COMPONENT(BubbleShooterCompanionsSkinController);

}  // namespace MiniGames::BubbleShooter
