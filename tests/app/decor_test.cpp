// Redecorating a room, played like a child would: into decor mode, a thing, a look, out again.

#include "engine/play/driver.h"
#include "game/core/branches.h"
#include "game/core/panels/buttons_controller.h"
#include "game/core/room_contract.h"
#include "game/core/save/data_handler.h"
#include "game/core/save/player_controller.h"
#include "game/core/save/saved_stats.h"
#include "game/core/session/game_manager.h"
#include "game/core/session/scenes_management.h"
#include "game/core/stats.h"
#include "game/core/view/camera_movement_controller.h"
#include "game/pets/room_pet_behaviour.h"
#include "game/room/decor/decor_controller.h"
#include "game/room/decor/decor_item.h"
#include "game/room/decor/decor_ui_controller.h"
#include "game/room/decor/decoratables.h"
#include "game/things/object_drag_controller.h"
#include "game/things/shelf.h"
#include "support/company.h"
#include "support/gifts.h"
#include "support/session.h"

using Decor::DecorItem;
using Decor::Theme;
using Decor::DataHandling::DecorDataHandler;

namespace {

// The room-wide test picks from these by (i + turn) % 4, so four turns take an item through each
// of them once.
constexpr Theme kThemes[] = {Theme::Default, Theme::Cash1, Theme::Special1, Theme::Special2};

// Each test gets its own fixture and so its own folder. Play may run several times in one test,
// and a later visit then starts from what the earlier one saved.
class Decorating : public testing::Test {
 protected:
  const TemporaryFolder data{"decor"};

  // In a room whose decor button the player knows.
  void Play(const std::string& room, const std::function<void(engine::Driver&)>& play, bool draw = false, const std::string& wrapped = {}) {
    // The driver lives inside this callback and ends with it, so nothing of the scene may be kept
    // for after the visit.
    Session([&] {
      engine::Driver driver({.draw = draw, .scene = room, .seed = 5, .data = data, .width = 800, .height = 450});
      driver.Wait(1.6f);
      driver.Tap("Club/Frame/Bar/PlayButton");
      // A failed ASSERT leaves only this lambda: play and the save below are skipped, but the test
      // goes on after Play.
      ASSERT_TRUE(driver.WaitUntil([] { return !GameManager::instance->IsGamePaused(); }, 2));
      driver.Wait(0.5f);
      // Progress, level and gifts have to be in place before the buttons are asked to enable,
      // because that request comes only once here.
      SavedStats::SetStat(Stats::TUTORIAL_PROGRESS, 100);
      RoomContract::setLevel(6);
      OpenAllGifts(wrapped);
      MakePetsShy();
      ButtonsController::instance->TryToEnableButtons();
      driver.Wait(0.5f);
      play(driver);
      // Saving comes last so that a second Play on the same folder finds what this one did. An
      // ASSERT that fails inside play returns only from play, so this line is still reached.
      DataHandler::instance->SaveAllData();
    });
  }
  // Taps the real buttons instead of calling the controller, and returns only when the fade is
  // over. Taps on markers would otherwise meet a closed curtain.
  static void Enter(engine::Driver& play) {
    play.Tap("HUD/Frame/Dress Up");  // the brush comes out from behind it
    play.Wait(0.8f);
    play.Tap("HUD/Frame/Looks/Decor");
    ASSERT_TRUE(play.WaitUntil([&] { return play.Find("Decor Mode/Interface/Frame/Exit")->IsActive(); }, 3));
    play.Wait(0.8f);  // the curtain opens
    ASSERT_FALSE(ScenesManagement::instance->IsFading());
  }
  // IsOpen turns false before the curtain has finished, hence the further wait. A test may enter
  // again right afterwards, and entering during a fade has no effect.
  static void Leave(engine::Driver& play) {
    play.Tap("Decor Mode/Interface/Frame/Exit");
    ASSERT_TRUE(play.WaitUntil([] { return !Decor::DecorController::IsOpen(); }, 3));
    play.Wait(0.8f);
    ASSERT_FALSE(ScenesManagement::instance->IsFading());
  }
  // Hands out the controller's own object, so its address can be compared with GetSelectedItem.
  // Empty entries are skipped, and an unknown id throws because there is no reference to return.
  static DecorItem& Item(const std::string& id) {
    for (const auto& item : Decor::DecorController::instance->decorItems)
      if (item && item->itemData->id == id) return *item;
    throw std::runtime_error("there is no " + id);
  }
  static void TapMarkerOf(engine::Driver& play, const std::string& id) {
    // Markers are matched by the item's name plus an underscore. The underscore matters when one
    // name begins another: for an item called Bed, Bed_1 matches but Bedside_1 does not.
    const DecorItem& item = Item(id);
    for (const auto& marker : play.Find("Decor Mode/Markers")->Children()) {
      if (!marker->Name().starts_with(item.Name() + "_")) continue;
      // The marker may be outside the view, so the camera goes there first. Its place on the
      // screen is worked out only after two frames, since a point taken before the move would be
      // wrong.
      CameraMovementController::instance->UpdateHorizontalPosition(marker->Find("Pointer")->Position().x);
      play.Frames(2);
      return play.TapAt(Vec2(Camera::Main()->WorldToScreen(marker->Find("Pointer")->Position())));
    }
    // FAIL ends only this helper, so the calling test continues with whatever was selected before.
    FAIL() << id << " has no marker";
  }
  // The three frames let the look take effect, as callers read the skin directly afterwards. Where
  // pictures may load for longer, a test taps for itself and waits for the theme.
  static void TapLook(engine::Driver& play, Theme theme) {
    play.Tap("Decor Mode/Interface/Frame/Row/" + EnumName(theme));
    play.Frames(3);
  }
  // Checks what can be seen rather than what is stored, in a different way for each kind of part.
  // A part of none of these three kinds passes unchecked.
  static void ExpectToShow(Decor::Decoratable& part, Theme theme) {
    if (auto* skin = dynamic_cast<Decor::DecoratableSkin*>(&part)) {
      EXPECT_EQ(skin->Figure()->Pose().SkinName(), skin->GetSkinName(theme));
    } else if (dynamic_cast<Decor::DecoratablePictures*>(&part)) {
      for (const auto* picture : part.object().GetAllInChildren<SpriteRenderer>(true)) {
        EXPECT_TRUE(picture->sprite) << picture->sprite.Name();
        // The theme has to be part of the picture's name after a hyphen, as in -Cash1 for Cash1.
        EXPECT_NE(picture->sprite.Name().find("-" + EnumName(theme)), std::string::npos) << picture->Name();
      }
    } else if (auto* weather = dynamic_cast<Decor::DecoratableObjectDisabler*>(&part)) {
      // Only states listed for this theme are compared; a theme without an entry expects nothing
      // of the object.
      for (const auto& state : weather->states) {
        if (state.theme != theme) continue;
        EXPECT_EQ(part.object().IsActive(), state.state) << part.Name();
      }
    }
  }
  // An active button means that the look shown is not owned yet, not that the child can afford it:
  // with 100 coins it stays active on a dearer look.
  static bool CanBuy(engine::Driver& play) { return play.Find("Decor Mode/Interface/Frame/Buy")->IsActive(); }
  // Reads the skin worn at this moment, so a look that is merely tried on counts as well.
  static const std::string& SkinOf(const char* thing) {
    return engine::Scenes::Active().Find(thing)->Get<engine::WorldSkeleton>()->Pose().SkinName();
  }
};

}  // namespace

TEST_F(Decorating, ALookIsTriedOnPaidOnceAndStillThereAfterARestart) {
  Play("DogRoom", [](engine::Driver& play) {
    // Adds the difference, so the purse holds exactly 100 whatever the room started with: from 30
    // coins it adds 70.
    PlayerController::player->IncreaseMoneyBy(100 - PlayerController::player->GetMoney());
    auto& pet = *Pet::RoomPetBehaviour::PetsInRoom().at(0);
    Enter(play);
    EXPECT_GT(pet.Position().y, 50) << "pets are out of the way";
    TapMarkerOf(play, "dogs-bed");
    // The row of looks acts on the selected item, so with another one selected everything below
    // would test the wrong thing.
    ASSERT_EQ(Decor::DecorUIController::instance->GetSelectedItem(), &Item("dogs-bed"));

    TapLook(play, Theme::Special2);  // dearer than what the child has
    // Trying on needs no money: the skin changes before Buy is tapped, and the refused purchase
    // then leaves both the coins and the button as they were.
    EXPECT_EQ(SkinOf("Care/Bed/Look"), "presetBedSpecial2");
    play.Tap("Decor Mode/Interface/Frame/Buy");
    play.Wait(1.5f);
    EXPECT_EQ(PlayerController::player->GetMoney(), 100);
    EXPECT_TRUE(CanBuy(play));

    TapLook(play, Theme::Cash1);  // the button that all looks share has this one's price now
    // No wait separates the taps, so the later ones arrive while the first purchase is being
    // handled. One payment makes 100 - 60 = 40.
    for (int tap = 0; tap < 3; ++tap) play.Tap("Decor Mode/Interface/Frame/Buy");
    play.Wait(1.5f);
    EXPECT_EQ(PlayerController::player->GetMoney(), 40) << "60 coins, once";
    EXPECT_FALSE(CanBuy(play));

    TapLook(play, Theme::Special1);  // only tried on
    TapMarkerOf(play, "dogs-wall");
    // Choosing another item takes the unpaid look off again, and the bed returns to the last one
    // paid for, not to the default.
    EXPECT_EQ(SkinOf("Care/Bed/Look"), "presetBedCash1");
    TapLook(play, Theme::Special1);
    Leave(play);
    // Leaving the mode drops an unpaid look just as choosing another item does.
    EXPECT_EQ(Item("dogs-wall").GetCurrentTheme(), Theme::Default);
    EXPECT_LT(pet.Position().y, 1);
    // A baby satisfies this whatever CanDrag says; a pet of any other stage must become draggable
    // within ten seconds.
    EXPECT_TRUE(play.WaitUntil([&] { return pet.CanDrag() || pet.stage == PetTypes::Stage::Baby; }, 10)) << "it plays on";
  });
  // The second visit reads the same folder. The bed shows that the purchase was saved, the
  // untouched bowl that nothing else changed with it.
  Play("DogRoom", [](engine::Driver&) {
    EXPECT_EQ(SkinOf("Care/Bed/Look"), "presetBedCash1");
    EXPECT_EQ(SkinOf("Care/Food/Look"), "presetFoodBowlDefault");
  });
}

TEST_F(Decorating, EverythingChangesInEveryRoomAndMixesWildly) {
  for (const char* room : {"DogRoom", "CatRoom", "BunnyRoom"}) {
    Play(room, [](engine::Driver& play) {
      // Counted after the room has loaded, so only errors logged while looks change can fail the
      // comparison at the end.
      const int errors = engine::Log::ErrorCount();
      const auto& items = Decor::DecorController::instance->decorItems;
      EXPECT_GE(items.size(), 12u);
      for (std::size_t turn = 0; turn < std::size(kThemes); ++turn) {
        for (std::size_t i = 0; i < items.size(); ++i) {
          // Neighbours in the list always get different looks. Item 0 starts with Default and item
          // 1 with Cash1; on the next turn they get Cash1 and Special1.
          const Theme theme = kThemes[(i + turn) % std::size(kThemes)];
          // Changes the item directly, without decor mode or payment. No frame passes before the
          // checks, so stored theme and visible parts must both be right when this returns.
          items[i]->ChangeThemeAndSaveData(theme, false, false);
          EXPECT_EQ(DecorData::GetSelectedTheme(items[i]->itemData->id), theme);
          EXPECT_EQ(items[i]->GetItemThemeChangeData(theme).theme, theme) << items[i]->itemData->id;
          for (const auto& part : items[i]->Parts()) ExpectToShow(*part, theme);
        }
        // Lets the room run with the finished mixture, so that errors which only show up in later
        // frames are counted too.
        play.Frames(3);
      }
      EXPECT_EQ(engine::Log::ErrorCount(), errors);
    });
  }
}

// The only test here that passes true for draw. A look may therefore arrive late, and each change
// gets up to 30 seconds instead of three frames.
TEST_F(Decorating, LargePicturesComeAMomentLaterAndStay) {
  Play(
      "DogRoom",
      [](engine::Driver& play) {
        Enter(play);
        for (const char* id : {"dogs-window", "dogs-wall", "dogs-bed"}) {
          TapMarkerOf(play, id);
          // Going back to Default as second step proves that a change also completes when it
          // replaces one that has just arrived.
          for (const Theme theme : {Theme::Special1, Theme::Default}) {
            play.Tap("Decor Mode/Interface/Frame/Row/" + EnumName(theme));
            EXPECT_TRUE(play.WaitUntil([&] { return Item(id).GetCurrentTheme() == theme; }, 30)) << id;
          }
        }
      },
      true);
}

TEST_F(Decorating, NothingHappensWhileTheCurtainMovesForSomebodyElse) {
  Play("CatRoom", [](engine::Driver& play) {
    auto& decor = *Decor::DecorController::instance;
    // This fade belongs to nobody in decor: it closes the screen and opens it again from its own
    // callback.
    ScenesManagement::instance->FadeInScreen(Asset<Sprite>(), false, [] { ScenesManagement::instance->FadeOut(); });
    decor.EnterDecor();
    EXPECT_FALSE(ActiveBranch::IsDecorBranchActive());
    play.Wait(1.5f);
    // Still 0 after the fade has ended, so the request was dropped and not kept for later.
    EXPECT_EQ(SavedStats::GetStat(Stats::DECOR_ENTER_TIMES), 0);

    // The second call falls into the fade that the first one began and must not count as another
    // visit. The pair of exits below checks the same on the way out.
    decor.EnterDecor();
    decor.EnterDecor();
    play.Wait(1.5f);
    EXPECT_EQ(SavedStats::GetStat(Stats::DECOR_ENTER_TIMES), 1);
    decor.ExitDecor();
    decor.ExitDecor();
    play.Wait(1.5f);
    EXPECT_FALSE(ActiveBranch::IsDecorBranchActive());
    EXPECT_FALSE(ScenesManagement::instance->IsFading());
  });
}

TEST_F(Decorating, ALookThatWasWonLeadsTheChildToIt) {
  Play("DogRoom", [](engine::Driver& play) {
    auto& looks = *DecorDataHandler::instance;
    // The draw is random, so one good result would prove little; each of 40 has to belong to the
    // dogs.
    for (int i = 0; i < 40; ++i) {
      const auto* won = looks.GetRandomLockedDecor();
      ASSERT_TRUE(won);
      const bool isDogs = (*won)->room == Decor::DataHandling::RoomType::DogsRoom || (*won)->id == "map-house-dogs";
      EXPECT_TRUE(isDogs) << (*won)->id << ": the other houses don't stand yet";
    }
    const auto& bed = Item("dogs-bed");
    looks.UnlockTheme(bed.itemData, Theme::Cash1);
    // Winning a look only unlocks it. The bed keeps its old one until the child chooses.
    EXPECT_EQ(bed.GetCurrentTheme(), Theme::Default);
    Object& badge = *play.Find("HUD/Frame/Looks/Decor/New");
    EXPECT_TRUE(badge.IsActive());
    Enter(play);
    TapMarkerOf(play, "dogs-bed");
    EXPECT_FALSE(badge.IsActive()) << "it was seen";
    TapLook(play, Theme::Cash1);
    // A look that was won is already owned, so the tap alone selects and stores it and there is
    // nothing to buy.
    EXPECT_FALSE(CanBuy(play));
    EXPECT_EQ(looks.GetSelectedTheme("dogs-bed"), Theme::Cash1);
  });
}

TEST_F(Decorating, WhatIsStillWrappedIsNeitherSoldNorWon) {
  Play(
      "DogRoom",
      [](engine::Driver& play) {
        auto& looks = *DecorDataHandler::instance;
        // Draws 500 times and asks whether the ball ever came up. Each result is dereferenced
        // unchecked, so some look must still be locked.
        const auto canBeWon = [&] {
          std::set<std::string> won;
          for (int i = 0; i < 500; ++i) won.insert((*looks.GetRandomLockedDecor())->id);
          return won.contains("dogs-ball");
        };
        // Leaves decor mode again, so it can be asked before and after unwrapping. The ball needs
        // a marker even while wrapped, or TapMarkerOf fails; tapping it just must not select the
        // ball.
        const auto canBeChosen = [&] {
          Enter(play);
          TapMarkerOf(play, "dogs-ball");
          const bool chosen = Decor::DecorUIController::instance->GetSelectedItem() == &Item("dogs-ball");
          Leave(play);
          return chosen;
        };
        EXPECT_FALSE(canBeWon());
        EXPECT_FALSE(canBeChosen());
        GiftItem& box = *play.Find("Gifts/Ball")->Get<GiftItem>();
        box.Appear();  // its level is reached
        GiftBoxController::instance->SpawnNewGiftbox(box);
        play.Find("Daily Bonus")->SetActive(false);  // it comes along, and would cover all
        CameraMovementController::instance->UpdateHorizontalPosition(box.object().Position().x);
        play.Wait(1.5f);
        // Aims 0.6 above the point where the box stands, and only after the camera has had time to
        // arrive.
        play.TapAt(Vec2(Camera::Main()->WorldToScreen(box.object().Position() + Vec3(0, 0.6f, 0))));
        play.Wait(1);
        EXPECT_TRUE(box.IsUnboxed());
        EXPECT_TRUE(canBeChosen());
        DataHandler::instance->SaveAllData();
        EXPECT_TRUE(canBeWon());
      },
      false, "Ball");
}

TEST_F(Decorating, WhatStoodOnTheShelfIsWalkedAroundAgain) {
  Play("DogRoom", [](engine::Driver& play) {
    auto& lamp = *play.Find("Toys/Lava Lamp")->Get<ObjectDragController>();
    ASSERT_TRUE(Shelf::instance->ReturnToShelf(lamp, 0));
    // Switched off by hand, so that finding it on at the end can only come from the visit to decor
    // mode.
    lamp.Get<engine::WalkObstacle>()->SetEnabled(false);
    Enter(play);
    Leave(play);
    EXPECT_FALSE(lamp.IsInShelf());
    EXPECT_TRUE(lamp.Get<engine::WalkObstacle>()->IsEnabled());
  });
}

TEST_F(Decorating, ARecordFromElsewhereLosesOnlyWhatNobodyKnows) {
  Decor::DataHandling::DecoratablesData record;
  ASSERT_TRUE(engine::FromJsonText(R"({"decoratablesData":[{"id":"a","name":"a","selectedTheme":7,"unlockedThemes":[1,7,21]}]})", record));
  // 7 is no known theme: as selected look it falls back to 0, and the unlocked list 1, 7, 21
  // becomes 1, 21.
  record.DropUnknownThemes();
  EXPECT_EQ(record.GetSelectedTheme("a"), Theme::Default);
  EXPECT_TRUE(record.HasThemeUnlocked("a", Theme::Special2));
  // Already unlocked, so the list must not gain a duplicate, and the selected look stays 0. The
  // next call meets an unknown id and creates a record whose selected look is unlocked as well.
  record.UpdateUnlockedDecoratableData("a", "a", Theme::Cash1);
  record.UpdateDecoratableData("b", "B", Theme::Default);
  EXPECT_EQ(engine::ToJsonText(record), R"({"decoratablesData":[{"id":"a","name":"a","selectedTheme":0,"unlockedThemes":[1,21]},)"
                                        R"({"id":"b","name":"B","selectedTheme":0,"unlockedThemes":[0]}]})");
}
