#pragma once
// MiniGamesPopUpController: the panel in which one chooses a game. Each room has two; those of cats and bunnies open when their room
// has reached level 3. It tells the scene's panels of itself, so a room only has to place it.

#include "game/core/places.h"
#include "game/core/words.h"

class MiniGamesPopUpController : public Component {
 public:
  static constexpr int LEVEL_TO_PLAY = 3;
  static constexpr const char* OPENED = "mini_games_opened";  // with the room's name: the player has seen the locks fall

  Ref<Object> panel;
  std::vector<Ref<Object>> catsLocks, catsPlayButtons, bunniesLocks, bunniesPlayButtons;
  FIELDS(NEEDED(panel), catsLocks, catsPlayButtons, bunniesLocks, bunniesPlayButtons)

  void OnCreated() override;
  void EnableMiniGames();

 private:
  void ShowRoom(MapObjectEnum room, const std::vector<Ref<Object>>& locks, const std::vector<Ref<Object>>& playButtons);
  void Unlock(Object& lock, const Ref<Object>& playButton);
};
