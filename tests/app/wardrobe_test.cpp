// Dressing up, played like a child would, in the dog room with its real content.

#include <filesystem>

#include "engine/play/driver.h"
#include "engine/skeleton/data.h"
#include "game/core/branches.h"
#include "game/core/buttons_controller.h"
#include "game/core/camera_movement_controller.h"
#include "game/core/game_manager.h"
#include "game/core/player_controller.h"
#include "game/core/room_contract.h"
#include "game/core/time_away.h"
#include "game/pets/dressup_controller.h"
#include "game/pets/room_pet_behaviour.h"
#include "support/session.h"

namespace {

using Names = std::vector<std::string>;

class Wardrobe : public testing::Test {
 protected:
  const std::filesystem::path data = std::filesystem::temp_directory_path() / ("pets-wardrobe-" + std::to_string(getpid()));
  ~Wardrobe() override { std::filesystem::remove_all(data); }

  // In the dog room with a hatched puppy, and far enough for the dress-up button.
  void Play(const std::function<void(engine::Driver&)>& play) {
    Session([&] {
      engine::Driver driver({.draw = false, .scene = "DogRoom", .seed = 5, .data = data, .content = PETS_CONTENT});
      driver.Wait(1.6f);
      driver.Tap("Club/Frame/Bar/PlayButton");
      ASSERT_TRUE(driver.WaitUntil([] { return !GameManager::instance->IsGamePaused(); }, 2));
      driver.Wait(1);
      if (Puppy().stage == PetTypes::Stage::Baby) driver.Tap("Pets/Retriever/Body/Interface/Hatch");
      ASSERT_TRUE(driver.WaitUntil([] { return Puppy().IsAvailableForDressup(); }, 10));
      RoomContract::setLevel(4);
      ButtonsController::instance->TryToEnableButtons();
      driver.Wait(1);
      play(driver);
    });
  }
  static Pet::RoomPetBehaviour& Puppy() { return *Pet::RoomPetBehaviour::PetsInRoom().at(0); }
  static const Names& Worn() { return *Puppy().GetOriginAttachments(); }
  static int PiecesShown() { return static_cast<int>(Puppy().petAnimationsController->GetSkeletonAnimation()->Pose().Skin()->replaced.size()); }

  static void Enter(engine::Driver& play) {
    play.Tap("HUD/Frame/Dress Up");
    play.Wait(2.2f);
    ASSERT_TRUE(ActiveBranch::IsDressupBranchActive());
    ASSERT_FALSE(DressUp::DressupController::instance->GetBlockInput());
  }
  static void Leave(engine::Driver& play) {
    play.Tap("Wardrobe/Interface/Frame/Done");
    play.Wait(2.2f);
    ASSERT_FALSE(ActiveBranch::IsDressupBranchActive());
    ASSERT_TRUE(CameraMovementController::instance->IsEnabled());
  }
  static void TapCard(engine::Driver& play, const std::string& card) { play.Tap("Wardrobe/Interface/Frame/Tray/" + card), play.Wait(0.2f); }
};

}  // namespace

TEST_F(Wardrobe, PetsKeepOnWhatTheyTookAndWearItTheNextDay) {
  Play([](engine::Driver& play) {
    Enter(play);
    TapCard(play, "Hats/Cards/hat-1");
    EXPECT_EQ(Worn(), Names{"hat-1"});
    TapCard(play, "Hats/Cards/hat-2");
    EXPECT_EQ(Worn(), Names{"hat-2"}) << "two hats at once";
    play.Tap("Wardrobe/Interface/Frame/Tabs/Glasses");
    play.Wait(0.2f);
    TapCard(play, "Glasses/Cards/glasses-1");
    EXPECT_EQ(Worn(), (Names{"hat-2", "glasses-1"}));
    play.Tap("Wardrobe/Interface/Frame/Tabs/Hats");
    play.Wait(0.2f);
    TapCard(play, "Hats/Cards/hat-2");
    EXPECT_EQ(Worn(), Names{"glasses-1"}) << "a second tap takes it off";
    TapCard(play, "Hats/Cards/hat-1");
    Leave(play);
    EXPECT_EQ(PiecesShown(), 2);
  });
  Play([](engine::Driver&) {
    EXPECT_EQ(Worn(), (Names{"glasses-1", "hat-1"}));
    EXPECT_EQ(PiecesShown(), 2);
  });
}

TEST_F(Wardrobe, ThingsAreBoughtOnceAndOnlyWithEnoughCoins) {
  const auto money = [] { return PlayerController::player->GetMoney(); };
  Play([&](engine::Driver& play) {
    Enter(play);
    TapCard(play, "Hats/Cards/hat-3");
    EXPECT_EQ(Worn(), Names{}) << "worn without coins";
    PlayerController::instance->PerformMoneyAddition(50);
    TapCard(play, "Hats/Cards/hat-3");
    EXPECT_EQ(Worn(), Names{"hat-3"});
    const int left = money();
    EXPECT_LT(left, 50);
    TapCard(play, "Hats/Cards/hat-3");
    TapCard(play, "Hats/Cards/hat-3");
    EXPECT_EQ(Worn(), Names{"hat-3"});
    EXPECT_EQ(money(), left) << "paid twice";
    Leave(play);
  });
  Play([&](engine::Driver& play) {
    const int before = money();
    Enter(play);
    TapCard(play, "Hats/Cards/hat-3");
    EXPECT_EQ(Worn(), Names{});
    TapCard(play, "Hats/Cards/hat-3");
    EXPECT_EQ(Worn(), Names{"hat-3"});
    EXPECT_EQ(money(), before);
  });
}

TEST_F(Wardrobe, EveryVisitEndsInTheRoomAsItWasAndTellsItsTimeOnce) {
  Play([](engine::Driver& play) {
    engine::Tracked listener;
    int told = 0;
    TimeAway::onPassed.Add(listener, [&](float) { ++told; });
    for (int visit = 1; visit <= 3; ++visit) {
      Enter(play);
      EXPECT_FALSE(play.Find("HUD/Frame/Map")->IsActiveInHierarchy());
      play.Tap("Wardrobe/Interface/Frame/Done");
      play.Tap("Wardrobe/Interface/Frame/Home");  // impatient fingers
      play.Wait(2.2f);
      EXPECT_FALSE(ActiveBranch::IsDressupBranchActive());
      EXPECT_EQ(told, visit);
      EXPECT_TRUE(play.Find("HUD/Frame/Map")->IsActiveInHierarchy());
      EXPECT_FALSE(Puppy().IsInDressUp());
      EXPECT_NEAR(Puppy().Position().y, 0, 0.01f);
      EXPECT_NEAR(CameraMovementController::instance->GetCurrentPosition().y, 20.625f, 0.01f);
      EXPECT_TRUE(play.WaitUntil([] { return Puppy().IsPetWalkingOrFlying(); }, 60)) << "the puppy doesn't live on";
    }
  });
}

TEST(WardrobeNames, TellWhichThingsTakeTheSamePlace) {
  const struct {
    const char *name, *slot;
  } cases[] = {{"hat-2", "hat"}, {"hat-13", "hat"}, {"hat 4 (Christmas)", "hat"}, {"scarf-3 (Easter)", "scarf"}, {"glasses-1", "glasses"}};
  for (const auto& one : cases) EXPECT_EQ(DressUp::DressupController::SlotWord(one.name), one.slot);
}
