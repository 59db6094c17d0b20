// The developers' shortcuts: each button of every scene's panel does what it says, and none of it is there for players.

#include "tools/cheats/cheats_controller.h"
#include "game/core/save/player_controller.h"
#include "game/core/session/game_manager.h"
#include "game/economy/gift_box_progress_handler.h"
#include "game/economy/shop_controller.h"
#include "game/pets/room_pet_behaviour.h"
#include "game/sanctuary/garden/sanctuary_data.h"
#include "support/console.h"
#include "support/gifts.h"
#include "support/session.h"

namespace {

using namespace tools;
using engine::Driver;
using Pet::RoomPetBehaviour;
using State = PetTypes::State;

// What a button is expected to change, and how one sees it.
struct Cheat {
  std::string group, button;
  std::function<bool()> hasWorked;
  std::function<void()> before;
};

class Cheats : public testing::Test {
 protected:
  const TemporaryFolder data{"cheats"};

  void In(const std::string& scene, const std::function<void(Driver&)>& play) {
    Session([&] {
      GiveConsole();
      Driver driver({.draw = std::getenv("PETS_FILM") != nullptr, .scene = scene, .seed = 5, .data = data, .content = PETS_CONTENT});
      driver.Wait(1.6f);
      if (driver.Find("Club/Frame/Bar/PlayButton")) driver.Tap("Club/Frame/Bar/PlayButton");
      driver.WaitUntil([] { return !GameManager::instance->IsGamePaused(); }, 2);
      OpenAllGifts();
      CheatsController::instance->EnableCheats();
      driver.Frames(2);
      play(driver);
    });
  }

  static engine::Object& Panel(Driver& play) { return *play.Find("Cheats/Frame/Panel"); }
  static void Press(Driver& play, const std::string& button) {
    ASSERT_TRUE(PressButton(play, Panel(play), button)) << button;
  }
  static void Film(Driver& play, const std::string& name) {
    if (const char* film = std::getenv("PETS_FILM")) play.Picture(std::string(film) + "/" + name + ".png");
  }

  static void Try(Driver& play, const std::vector<Cheat>& cheats) {
    play.Tap("Cheats/Frame/Button");
    ASSERT_TRUE(Panel(play).IsActive());
    std::string open;
    for (const Cheat& cheat : cheats) {
      if (cheat.group != open) Press(play, open = cheat.group), Film(play, engine::Scenes::Active().Name() + "-" + open);
      if (cheat.before) cheat.before();
      EXPECT_FALSE(cheat.hasWorked()) << cheat.button << " has nothing to do";
      Press(play, cheat.button);
      EXPECT_TRUE(play.WaitUntil(cheat.hasWorked, 5)) << cheat.button;
    }
  }
};

int Coins() { return PlayerController::player->GetMoney(); }
RoomPetBehaviour& FirstPet() { return *RoomPetBehaviour::PetsInRoom().at(0); }

}  // namespace

TEST_F(Cheats, DoWhatTheySayInARoom) {
  In("DogRoom", [](Driver& play) {
    int coins = Coins();
    Try(play, {
                  {"General", "1000 coins", [&] { return Coins() == coins + 1000; }, {}},
              });
  });
}
