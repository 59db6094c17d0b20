#pragma once
// MiniGamesPopUpController: the panel in which one chooses a game. Each room has two; those of cats and bunnies open when their room
// has reached level 3. It tells the scene's panels of itself, so a room only has to place it.

#include "game/core/words.h"

class MiniGamesPopUpController : public Component {
 public:
  static constexpr int LEVEL_TO_PLAY = 3;

  Ref<Object> panel;
  std::vector<Ref<Object>> catsLocks, catsPlayButtons, bunniesLocks, bunniesPlayButtons;
  FIELDS(panel, catsLocks, catsPlayButtons, bunniesLocks, bunniesPlayButtons)

  void OnCreated() override;
  void EnableMiniGames();
};
