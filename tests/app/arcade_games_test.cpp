// The arcade machines: whoever stands there plays in the game that the child chooses, and is at home again afterwards.
#include "game/core/panels/panels_controller.h"
#include "game/core/session/scenes_management.h"
#include "game/minigames/bubble_shooter/aim_controller.h"
#include "game/minigames/bubble_shooter/level_manager.h"
#include "game/minigames/bubble_shooter/targets.h"
#include "game/minigames/find_bunnies/camera_movement_controller.h"
#include "game/minigames/find_bunnies/level_manager.h"
#include "support/room.h"
#include "support/session.h"

namespace {

// Leads a pet from its room through the arcade's panel of games into a mini-game, plays there by
// touch and goes home again. Choose prepares the stats, brings the pet to the machine and taps the
// card; GoHome presses the button that leads back. Both rely on IsIn, which waits for the scene's
// name and for the end of the fade, so that the next touch meets a settled scene. Room and game
// run inside Session and keep their data in the fixture's folder.
class ArcadeGames : public testing::Test {
 protected:
  enum class Pet { IsDropped, IsCalled };
  // Brings the room's pet to the machine, or taps on that, and then on a card.
  void Choose(Room& room, Pet pet, const char* card, const std::string& game) {
    SavedStats::SetStat("CatsRoom_gift_box_lvl", 3);
    SavedStats::SetStat("BunniesRoom_gift_box_lvl", 3);
    room.Gather(State::Arcade);
    const Vec3 machine = Room::Activity(State::Arcade).object().Position();
    if (pet == Pet::IsCalled) room.play.TapAt(room.OnScreen(machine + Vec3(0, 3, 0)));
    else room.play.DragTo(room.Body(*room.pet), room.OnScreen(machine + Vec3(0, 0.8f, 0)), 0.4f);
    ASSERT_TRUE(room.play.WaitUntil([] { return PanelsController::instance->miniGamesPanel->IsActive(); }, 8));
    EXPECT_EQ(RoomPetBehaviour::selectedMiniGamePet, room.pet);
    const std::string path = "Games/Panel/Cards/" + std::string(card);
    // An active panel is not enough: the card must show its Play button too, and another second
    // passes before the tap on its picture.
    ASSERT_TRUE(room.play.WaitUntil([&] { return room.play.Find(path + "/Play")->IsActiveInHierarchy(); }, 4));
    room.play.Wait(1);
    room.play.Tap(path + "/Picture");
    ASSERT_TRUE(IsIn(room, game));
  }
  static bool IsIn(Room& room, const std::string& scene) {
    return room.play.WaitUntil([&] { return engine::Scenes::Active().Name() == scene && !ScenesManagement::instance->IsFading(); }, 8);
  }
  static const std::string& SkinOf(Room& room, const std::string& skeleton) {
    return room.play.Find(skeleton)->Get<engine::WorldSkeleton>()->skin;
  }
  static void GoHome(Room& room, const char* button, const std::string& home) {
    room.play.Tap(button);
    EXPECT_TRUE(IsIn(room, home));
  }
  const TemporaryFolder data{"arcade-games"};
};

}  // namespace

TEST_F(ArcadeGames, TheCatThatStandsThereThrowsTheBalls) {
  Session([&] {
    Room room("CatRoom", true, data);
    // Kept by value before Choose, because the room is no longer the active scene when the cat in
    // the game is compared with it.
    const std::string skin = room.pet->GetAnimControl()->GetSkeletonAnimation()->skin;
    Choose(room, Pet::IsDropped, "Bubble Shooter", "BubbleShooter");
    EXPECT_EQ(SkinOf(room, "Cat"), skin);
    const auto& game = *MiniGames::BubbleShooter::LevelManager::instance;
    const int balls = game.BallsLeft();
    room.play.TapAt(room.OnScreen(engine::Scenes::Active().Get<MiniGames::BubbleShooter::Target>()->object().Position()));
    room.play.Wait(3);
    EXPECT_EQ(game.BallsLeft(), balls - 1);
    room.play.Tap("HUD/Frame/Pause");
    room.play.Wait(1);
    GoHome(room, "End Screens/Pause/Panel/Home", "CatRoom");
  });
}

TEST_F(ArcadeGames, TheBunnyThatStandsThereLooksForItsFriends) {
  Session([&] {
    Room room("BunnyRoom", true, data);
    Choose(room, Pet::IsCalled, "Find Bunnies", "FindBunnies");
    FindBunnies::LevelManager& game = *FindBunnies::LevelManager::instance;
    ASSERT_TRUE(room.play.WaitUntil([] { return !FindBunnies::CameraMovementController::instance->GetBlockInput(); }, 10));
    // A try is a drag, a tap or a second of waiting while the list is empty, so the loop ends
    // after 60 of them even if nobody turns up.
    for (int tries = 0; tries < 60 && !game.winPanel->IsActive(); ++tries) {
      if (game.BunniesInLevel().empty()) {
        room.play.Wait(1);
        continue;
      }
      const float width = engine::Screen::Size().x, x = room.OnScreen(game.BunniesInLevel().front()->hintParticles->Position()).x;
      // With a width of 1920 the middle is 960 and the margin 480: a bunny at x 1500 is 540 off,
      // so the finger drags from 1248 to 672 to bring it nearer, while one at 1400 is tapped where
      // it is. Every fourth try taps in any case, so that a view that can go no further does not
      // use up all tries on drags.
      if (std::abs(x - width / 2) > width / 4 && tries % 4 != 3) {  // at the ends of the fair it comes no nearer
        const Vec2 from(x > width / 2 ? width * 0.65f : width * 0.35f, engine::Screen::Size().y * 0.8f);
        room.play.DragTo(from, {width - from.x, from.y});
        room.play.Wait(0.8f);
      } else {
        room.play.TapAt(room.OnScreen(game.BunniesInLevel().front()->hintParticles->Position()));
        room.play.Wait(0.3f);
      }
    }
    ASSERT_TRUE(game.winPanel->IsActive());
    room.play.Wait(4);
    GoHome(room, "End Screens/Win/Panel/Home", "BunnyRoom");
  });
}
