#pragma once
// MiniGameBaseManager: base of the six games' level managers. The button on the win screen that leads to the next level belongs to
// the panel that gives the gift (GiftGainController), so that nobody leaves without it; the panel then asks the manager to go on.
//
// A game's scene is made of shared pieces: games/managers, games/hud, games/end-screens. Their tops say what to fill in.

#include "game/core/mono_singleton.h"
#include "game/minigames/scene/gift_gain_controller.h"
#include "game/minigames/scene/mini_game.h"

namespace MiniGames {

template <class T>
class MiniGameBaseManager : public MonoSingleton<T> {
 public:
  Ref<GiftGainController> giftGainController;
  FIELDS(giftGainController)

  // Managers call this first in their own start.
  void OnFirstRun() override {
    if (giftGainController) giftGainController->AddListenerToNextLevelButton(*this, [this] { OnNextLevelClicked(); });
  }
  virtual void OnNextLevelClicked() = 0;
};

}  // namespace MiniGames
