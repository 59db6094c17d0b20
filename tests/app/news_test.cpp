// What calls the player: one after the other, and only where there is something.

#include "engine/play/driver.h"
#include "engine/ui/painting.h"
#include "game/core/branches.h"
#include "game/core/panels/buttons_controller.h"
#include "game/core/room_contract.h"
#include "game/core/save/data_handler.h"
#include "game/core/save/data_manager.h"
#include "game/core/save/player_controller.h"
#include "game/core/save/saved_stats.h"
#include "game/core/session/game_manager.h"
#include "game/core/session/scenes_management.h"
#include "game/core/stats.h"
#include "game/core/view/camera_movement_controller.h"
#include "game/economy/confetti_controller.h"
#include "game/economy/confetti_handler.h"
#include "game/pets/pet_data.h"
#include "game/pets/room_pet_behaviour.h"
#include "game/room/decor/decor_controller.h"
#include "game/sanctuary/garden/sanctuary_manager.h"
#include "support/gifts.h"
#include "support/session.h"

namespace {

// Checks when panels, hands and badges call for the player's attention, and that they don't crowd
// each other. Play prepares a saved game in which nothing is new, lets the test change it, loads
// the place afresh and hands over the driver once the game runs. Tests then watch objects by their
// paths: IsShown asks whether one is active, Points whether a hand can also be seen. The two
// parameterised fixtures below repeat one test for several places.
class News : public testing::Test {
 protected:
  const TemporaryFolder data{"news"};

  // In a place whose first pet is grown up; nothing is new but what the test brings.
  void Play(const std::string& place, const std::function<void()>& before, const std::function<void(engine::Driver&)>& play) {
    Session([&] {
      // Draws only when PETS_FILM is set; its value is also the folder for the pictures.
      engine::Driver driver({.draw = std::getenv("PETS_FILM") != nullptr, .scene = place, .seed = 5, .data = data});
      SavedStats::SetStat(Stats::TUTORIAL_PROGRESS, 100);
      for (const char* shown : {Stats::DRESSUP_PANEL_SHOWN, Stats::DECOR_PANEL_SHOWN, Stats::SANCTUARY_PANEL_SHOWN})
        SavedStats::SetStat(shown, 1);
      // Today counts as already rewarded, so the daily bonus stays away unless a test empties this
      // date.
      SavedStats::SetStringStat(Stats::LAST_DAILY_BONUS_DATE, SaveDateText(DateTime::NowLocal()));
      // Runs after the defaults, so a test can overrule them, and before the save and the loading
      // of the scene, so the place starts with its changes.
      before();
      DataHandler::instance->SaveAllData();
      // A std::string, not a plain pointer, since the key below is joined with +.
      for (const std::string breed : {"retriever", "orangeCat", "greyBunny"}) {
        for (const char* done : {Stats::PREVIOUSLY_HATCHED, Stats::HATCH_CONFIRMED, Stats::ADULT_TRANSITION_CONFIRMED})
          SavedStats::SetStat(breed + "_" + done, 1);
        DataManager::SaveData(PetTypes::RecordKey(breed), PetData());
      }
      engine::Scenes::Load(place);
      driver.Wait(1.6f);
      // Not each place has a camera that moves.
      if (CameraMovementController::instance) CameraMovementController::instance->UpdateHorizontalPosition(45);
      driver.Tap("Club/Frame/Bar/PlayButton");
      // If the game doesn't start within two seconds, this leaves the lambda and the test's own
      // part is not run.
      ASSERT_TRUE(driver.WaitUntil([] { return !GameManager::instance->IsGamePaused(); }, 2));
      play(driver);
    });
  }
  static bool IsShown(engine::Driver& play, const std::string& path) { return play.Find(path)->IsActiveInHierarchy(); }
  static bool Points(engine::Driver& play, const std::string& hand) {
    const Object& object = *play.Find(hand);
    // A hand that has faded to half or less is still active but no longer counts as pointing.
    return object.IsActiveInHierarchy() && object.Get<Image>()->color.a > 0.5f;
  }
};

}  // namespace

TEST_F(News, GreetWhoComesBackOneAfterTheOther) {
  const auto before = [] {
    SavedStats::SetStringStat(Stats::LAST_DAILY_BONUS_DATE, "");
    SavedStats::SetStat(Stats::DRESSUP_PANEL_SHOWN, 0);
    SavedStats::SetStat(Stats::FINISHED_TUTORIAL_EVENT_SENT, 1);  // since the last time: it is a new player still
    SavedStats::SetStat("CatsRoom_gift_box_lvl", 4);
    // A day in December, for which the winter calendar is expected among the news.
    GameManager::instance->SetNowDateTime(2026, 12, 5);
  };
  Play("CatRoom", before, [](engine::Driver& play) {
    play.Wait(0.2f);
    // The viewport runs from 0 at the left edge to 1 at the right, so the pet has to stand clear
    // of both edges.
    const float pet = Camera::Main()->WorldToViewport(Pet::RoomPetBehaviour::PetsInRoom().at(0)->Position()).x;
    EXPECT_TRUE(pet > 0.1f && pet < 0.9f) << "nobody is there: " << pet;
    const char* const news[] = {"Daily Bonus/Panel", "Calendar/Winter", "HUD/Dress Up Introduction/Gift"};
    // The first two news are closed by a tap to let the next one come. The gift is the last and
    // needs no end here.
    const char* const ends[] = {"Daily Bonus/Panel/Collect", "Calendar/Winter/Close"};
    for (int i = 0; i < 3; ++i) {
      // Also checked before the third one appears: the stat may be set no sooner than the gift is
      // really shown, or a player who quits in between would never see it.
      EXPECT_EQ(SavedStats::GetStat(Stats::DRESSUP_PANEL_SHOWN), 0) << "it would be lost with the game";
      ASSERT_TRUE(play.WaitUntil([&] { return IsShown(play, news[i]); }, 6)) << news[i];
      // Of the three, just the one whose turn it is may show: while the calendar is open, neither
      // the bonus nor the gift.
      for (int other = 0; other < 3; ++other) EXPECT_EQ(IsShown(play, news[other]), other == i) << news[other] << " beside " << news[i];
      play.Wait(1);
      if (const char* film = std::getenv("PETS_FILM")) play.Picture(std::string(film) + "/greeting" + std::to_string(i) + ".png");
      if (i < 2) play.Tap(ends[i]);
      if (const char* film = std::getenv("PETS_FILM"); film && i == 0) play.Wait(1), play.Picture(std::string(film) + "/cheer.png");
    }
    EXPECT_EQ(SavedStats::GetStat(Stats::DRESSUP_PANEL_SHOWN), 1);
  });
}

TEST_F(News, WaitForAHandThatCarriesSomething) {
  Play("DogRoom", [] { SavedStats::SetStringStat(Stats::LAST_DAILY_BONUS_DATE, ""); }, [](engine::Driver& play) {
    const Vec2 middle = engine::Screen::Size() / 2.0f;
    play.Press(middle);
    // The finger stays down after moving 160 to the side. The bonus is due all the while and must
    // wait the full six seconds, then come once the finger is lifted.
    play.MoveTo(middle + Vec2(160, 0));
    EXPECT_FALSE(play.WaitUntil([&] { return IsShown(play, "Daily Bonus/Panel"); }, 6));
    play.Release();
    EXPECT_TRUE(play.WaitUntil([&] { return IsShown(play, "Daily Bonus/Panel"); }, 6));
  });
}

TEST_F(News, OfPricesAreGreenOnceTheCoinsReach) {
  Play("MainMap", [] {}, [](engine::Driver& play) {
    const char* const popups[] = {"Popups/Cats", "Popups/Seesaw"};
    for (const char* popup : popups) {
      play.Find(popup)->SetActive(true);
      play.Frames(2);
      // Grey stands for a price that can't be paid yet.
      EXPECT_TRUE(play.Find(std::string(popup) + "/Buy")->Get<Image>()->grey) << popup;
    }
    PlayerController::instance->PerformMoneyAddition(1000);
    // The popups stay open while the coins arrive, so the buttons have to change by themselves
    // within two frames.
    play.Frames(2);
    for (const char* popup : popups) EXPECT_FALSE(play.Find(std::string(popup) + "/Buy")->Get<Image>()->grey) << popup;
  });
}

TEST_F(News, OfAnUpdateComeFirstAndOnceToWhoseGameIsOlder) {
  const auto before = [] {
    SavedStats::SetStringStat(Stats::LAST_DAILY_BONUS_DATE, "");
    SavedStats::SetStat(Stats::FINISHED_TUTORIAL_EVENT_SENT, 1);
    // The bonus and the update are now both due, which puts their order to the test.
    SavedStats::SetStat("easter_update_panel_shown", 0);
  };
  Play("DogRoom", before, [](engine::Driver& play) {
    ASSERT_TRUE(play.WaitUntil([&] { return IsShown(play, "News/Panel"); }, 6));
    play.Wait(1);
    if (const char* film = std::getenv("PETS_FILM")) play.Picture(std::string(film) + "/update.png");
    EXPECT_FALSE(IsShown(play, "Daily Bonus/Panel"));
    play.Tap("News/Panel/Go On");
    ASSERT_TRUE(play.WaitUntil([&] { return IsShown(play, "Daily Bonus/Panel"); }, 6));
    engine::Scenes::Load("CatRoom");
    play.Wait(1);
    // In the next scene the object itself must be missing, not merely hidden.
    EXPECT_FALSE(play.Find("News")) << "it has been told";
  });
}

TEST_F(News, CallWithOneHandAtATime) {
  // Enough coins for an egg, so the first hand has a reason to point.
  const auto before = [] { PlayerController::instance->PerformMoneyAddition(60); };
  Play("DogRoom", before, [](engine::Driver& play) {
    OpenAllGifts();
    const std::string eggs = "HUD/Frame/Eggs/Hand", games = "HUD/Frame/Games/Hand";
    // The condition returns false on purpose, so WaitUntil runs for the whole time and serves as a
    // loop. It remembers whether each hand pointed at some moment and fails as soon as both point
    // together.
    const auto watch = [&](float seconds) {
      std::pair<bool, bool> seen{false, false};
      play.WaitUntil(
          [&] {
            const bool one = Points(play, eggs), other = Points(play, games);
            EXPECT_FALSE(one && other);
            seen = {seen.first || one, seen.second || other};
            return false;
          },
          seconds);
      return seen;
    };
    EXPECT_EQ(watch(8), std::pair(true, false)) << "an egg can be bought";
    // The hand comes and goes, so the picture waits until it is seen again.
    play.WaitUntil([&] { return Points(play, eggs); }, 6);
    if (const char* film = std::getenv("PETS_FILM")) play.Picture(std::string(film) + "/eggs.png");
    // A look into the shop is enough to quiet the eggs' hand; nothing is bought.
    play.Tap("HUD/Frame/Eggs");
    play.Wait(1);
    play.Tap("Shop/Panel/Close");
    EXPECT_EQ(watch(8), std::pair(false, false)) << "the player has looked at them";
    PlayerController::instance->PerformMoneyAddition(-PlayerController::player->GetMoney());  // or the pets' coins buy the next egg
    engine::Time::SetScale(6);                                                                // nothing new comes
    play.Wait(ButtonsController::LONGEST_WITHOUT_GIFT);
    engine::Time::SetScale(1);
    const auto lookAt = [](float x) { CameraMovementController::instance->UpdateHorizontalPosition(x); };
    // The same state is watched from two places: at 39 the hand for the games may point, at 50 an
    // egg is in view and it may not.
    lookAt(39);
    EXPECT_EQ(watch(8), std::pair(false, true)) << "only games bring the next gift";
    lookAt(50);
    EXPECT_EQ(watch(8), std::pair(false, false)) << "away from an egg in the picture";
    lookAt(39);
    // Brings the room to the edge of a gift. Back at 39, where the hand pointed before, the
    // waiting gift now keeps it away.
    RoomContract::setLevel(5);
    RoomContract::addXp(10, false);  // the next one brings clothes
    play.Wait(1);
    EXPECT_EQ(watch(8), std::pair(false, false)) << "away from a gift that waits";
  });
}

TEST_F(News, CallHomeFromAVillageWithoutAny) {
  const std::string home = "HUD/Frame/Home/Hand", house = "Houses/Cats/Work/Hand";
  const auto before = [] { SavedStats::SetStat(Stats::DOGS_ROOM_ENTER_TIMES, 1); };
  Play("MainMap", before, [&](engine::Driver& play) {
    engine::Time::SetScale(6);
    ASSERT_TRUE(play.WaitUntil([&] { return Points(play, home); }, 200));
    // The hand may not appear sooner than the longest time without a gift plus about half a minute
    // for looking around.
    EXPECT_GT(Time::Now(), ButtonsController::LONGEST_WITHOUT_GIFT + 29) << "who has just come looks around first";
    engine::Time::SetScale(1);
    if (const char* film = std::getenv("PETS_FILM")) play.Picture(std::string(film) + "/home.png");
    // With these coins a house can be bought and has its own hand, so the one for going home must
    // give way.
    PlayerController::instance->PerformMoneyAddition(1000);
    play.Wait(1);
    EXPECT_TRUE(IsShown(play, house));
    EXPECT_FALSE(play.WaitUntil([&] { return Points(play, home); }, 8)) << "away from a house that can be bought";
    PlayerController::instance->PerformMoneyAddition(-1000);
    // One tap may not be enough, so a second follows if the village is still there. The check of
    // the scene keeps it from landing in the room.
    for (int i = 0; i < 2 && engine::Scenes::Active().Name() == "MainMap"; ++i) play.Tap("HUD/Frame/Home"), play.Wait(1);
    ASSERT_TRUE(play.WaitUntil([] { return engine::Scenes::Active().Name() == "DogRoom"; }, 5));
    OpenAllGifts();
    EXPECT_TRUE(play.WaitUntil([&] { return Points(play, "HUD/Frame/Games/Hand"); }, 8));
  });
}

TEST_F(News, CallHomeFromTheGardenButNobodyWhoDressesUp) {
  const std::string home = "HUD/Frame/Back/Hand";
  Play(
      "Sanctuary",
      [] { SavedStats::SetStat(Stats::SANCTUARY_TUTORIAL_PROGRESS, static_cast<int>(Sanctuary::SanctuaryTutorial::FinishTutorial)); },
      [&](engine::Driver& play) {
        const auto lookAt = [&](const std::string& part) {
          CameraMovementController::instance->UpdateHorizontalPosition(play.Find(part)->Position().x);
          play.Wait(1);
        };
        // Nothing else calls from the beds, so the hand for going home can be expected there.
        lookAt("Beds");
        engine::Time::SetScale(6);
        ASSERT_TRUE(play.WaitUntil([&] { return Points(play, home); }, 200));
        if (const char* film = std::getenv("PETS_FILM")) play.Wait(0.1f), play.Picture(std::string(film) + "/garden.png");
        lookAt("Yard");
        EXPECT_TRUE(IsShown(play, "Yard/Boombox/Hand"));
        // The boombox has a hand of its own in this part of the garden, so the other must stay
        // away for the whole 40 seconds.
        EXPECT_FALSE(play.WaitUntil([&] { return Points(play, home); }, 40)) << "two hands";
        // Goes back to where the hand did point. If it stays away now, the open wardrobe is the
        // reason and not the view.
        lookAt("Beds");
        play.Tap("HUD/Frame/Wardrobe");
        ASSERT_TRUE(play.WaitUntil([&] { return IsShown(play, "Wardrobe/Interface/Frame"); }, 5));
        play.Wait(1);
        EXPECT_FALSE(play.WaitUntil([&] { return Points(play, home); }, 10));
      });
}

TEST_F(News, OfANewHouseAreOnTheMapsButton) {
  // A house is unlocked on the map while the player is in the room, so the news of it has to be
  // seen from there.
  const auto before = [] { PlayerController::instance->UnlockMapObject(MapObjectEnum::CatsRoom, 0); };
  Play("DogRoom", before, [](engine::Driver& play) {
    EXPECT_TRUE(IsShown(play, "HUD/Frame/Map/Built"));
    EXPECT_TRUE(IsShown(play, "HUD/Frame/Map/First Visit"));
  });
}

// The parameter is the name of the room's scene.
class ComingTo : public News, public testing::WithParamInterface<const char*> {};

TEST_P(ComingTo, EachRoomOneIsGreetedByAPetThatIsAsGrownAsBefore) {
  Play("MainMap", [] {}, [](engine::Driver& play) {
    for (const char* breed : {"retriever", "orangeCat", "greyBunny"}) {
      PetData grown;
      // The age is 1 and 7200 seconds have been gathered towards the next, so a birthday falls
      // into the arrival. The pet must still be an adult after it.
      grown.age = 1, grown.ageAlpha = 2 * 60 * 60;  // its next birthday is due
      DataManager::SaveData(PetTypes::RecordKey(breed), grown);
    }
    // Asked anew on each call, because the pets belong to the room that is loaded at the moment.
    const auto pet = [] { return Pet::RoomPetBehaviour::PetsInRoom().at(0); };
    const auto expectThere = [&](const std::string& after) {
      // Two frames are all the pet gets: it has to be in view from the start and not walk in
      // later.
      play.Frames(2);
      const float x = Camera::Main()->WorldToViewport(pet()->Position()).x;
      EXPECT_TRUE(x > 0.15f && x < 0.85f) << "nobody is there after " << after << ": " << x;
    };
    const auto goTo = [&](const std::string& place) {
      // The name must be one of the Scenes, since the result is used without a check.
      ScenesManagement::instance->LoadScene(*engine::EnumFromName<Scenes>(place), true);
      ASSERT_TRUE(play.WaitUntil([&] { return engine::Scenes::Active().Name() == place; }, 5));
    };
    for (const std::string before : {"MainMap", "Match2"}) {
      // The test starts on the map, so the first way needs no extra step. The second leads from
      // the room into Match2 and back, with a present waiting.
      if (before != "MainMap") goTo(before), play.Wait(1), RoomContract::addXp(50, false);  // presents wait elsewhere in the room
      goTo(GetParam());
      expectThere(before);
      EXPECT_TRUE(pet()->IsAdult()) << "after " << before;
      EXPECT_GE(pet()->GetCurrentNeedIndex(), 0) << "wishes for nothing after " << before;
      play.Wait(1);
    }
    Decor::DecorController::instance->EnterDecor();
    play.Wait(2);
    Decor::DecorController::instance->ExitDecor();
    // Leaving the looks takes a while; the pet is judged once no branch is active.
    ASSERT_TRUE(play.WaitUntil([] { return !ActiveBranch::IsAnyBranchActive(); }, 3));
    expectThere("the looks");
  });
}
// The scene's name becomes the end of the test's name, so a failure tells which room it was.
INSTANTIATE_TEST_SUITE_P(, ComingTo, testing::Values("DogRoom", "CatRoom", "BunnyRoom"),
                         [](const auto& scene) { return std::string(scene.param); });

// The parameter is again a scene, this time with the map among them.
class CannonsOf : public News, public testing::WithParamInterface<const char*> {};

TEST_P(CannonsOf, EachPlaceComeToStandWhereOneSeesThem) {
  Play(
      GetParam(), [] {},
      [](engine::Driver& play) {
        ConfettiController& drawer = *ConfettiController::instance;
        Object& badge = *play.Find("HUD/Frame/Looks/Confetti/New");
        drawer.GiveConfetti(8, ConfettiType::Party);
        play.Frames(2);
        EXPECT_TRUE(badge.IsActive());
        drawer.OpenOrCloseTable();
        play.Wait(1);
        // Opening the drawer counts as having seen what is new, so the badge has to go.
        EXPECT_FALSE(badge.IsActive());
        // The drawer stays open during the taps. Its upper edge is the limit below which a cannon
        // would be hidden.
        const float top = Vec2(play.Find("Confetti/Drawer/Inside")->Rectangle()->WorldCorners()[2]).y;
        for (int i = 0; i < 8; ++i) play.Tap("Confetti/Drawer/Party"), play.Wait(0.2f);
        const auto cannons = engine::Scenes::Active().GetAll<ConfettiHandler>();
        EXPECT_EQ(cannons.size(), 8u);
        for (const ConfettiHandler* cannon : cannons) {
          // The point measured lies 1.2 above the cannon's own origin, turned into screen
          // coordinates. It must be higher than the drawer and between the left and right edges,
          // even with eight cannons standing at once.
          const Vec2 rim(Camera::Main()->WorldToScreen(cannon->object().ToWorld({0, 1.2f, 0})));
          EXPECT_GT(rim.y, top);
          EXPECT_TRUE(rim.x > 0 && rim.x < engine::Screen::Size().x) << rim.x;
        }
        if (const char* film = std::getenv("PETS_FILM"))
          play.Picture(std::string(film) + "/cannons-" + engine::Scenes::Active().Name() + ".png");
      });
}
INSTANTIATE_TEST_SUITE_P(, CannonsOf, testing::Values("DogRoom", "CatRoom", "BunnyRoom", "MainMap"),
                         [](const auto& scene) { return std::string(scene.param); });
