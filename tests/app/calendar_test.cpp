// The holiday calendars on chosen dates: what waits, what is paid, and what is left after a restart.

#include "engine/play/driver.h"
#include "game/core/panels/panels_controller.h"
#include "game/core/save/data_handler.h"
#include "game/core/save/player_controller.h"
#include "game/core/save/saved_stats.h"
#include "game/core/session/game_manager.h"
#include "game/core/session/scenes_management.h"
#include "game/core/stats.h"
#include "game/economy/calendar/holiday_pass_card.h"
#include "game/economy/calendar/holiday_pass_controller.h"
#include "game/pets/room_pet_behaviour.h"
#include "game/pets/wardrobe/clothes_purchasable.h"
#include "support/gifts.h"
#include "support/session.h"

namespace {

// Plays visits to a room on chosen dates and checks which cards of the holiday calendar wait, what
// opening one pays, and which badges and clothes follow from it. Each visit is a session of its
// own, but all visits of a test share one data folder, so the next one finds what the last one
// saved. A test strings dates together, forwards or backwards, and compares numbers across them.
// The helpers read the controllers directly, while doors and badges are looked up and tapped on
// the screen.
class Calendars : public testing::Test {
 protected:
  const TemporaryFolder data{"calendars"};

  // In a room on that day; the calendar is as it was left.
  void On(int year, int month, int day, const std::function<void(engine::Driver&)>& play, const char* room = "CatRoom") {
    Session([&] {
      engine::Driver driver({.draw = std::getenv("PETS_FILM") != nullptr, .scene = room, .seed = 5, .data = data});
      SavedStats::SetStat(Stats::TUTORIAL_PROGRESS, 100);
      for (const char* known : {Stats::DRESSUP_PANEL_SHOWN, Stats::DECOR_PANEL_SHOWN, Stats::SANCTUARY_PANEL_SHOWN})
        SavedStats::SetStat(known, 1);
      GameManager::instance->SetNowDateTime(year, month, day);
      // The driver began in this room before the date and the statistics were set; loading it
      // again lets it start with them.
      engine::Scenes::Load(room);
      driver.Wait(1.6f);
      driver.Tap("Club/Frame/Bar/PlayButton");
      // An ASSERT leaves only the function it stands in. Here it skips play and the save; one that
      // fails inside play still gets the save below.
      ASSERT_TRUE(driver.WaitUntil([] { return !GameManager::instance->IsGamePaused(); }, 2));
      OpenAllGifts();
      play(driver);
      DataHandler::instance->SaveAllData();
    });
  }
  static HolidayPassController& Calendar() { return *HolidayPassController::instance; }
  static int Coins() { return PlayerController::player->GetMoney(); }
  static bool Opens(engine::Driver& play, const std::string& window) {
    return play.WaitUntil([&] { return play.Find("Calendar/" + window)->IsActive(); }, 5);
  }
  // Taps the card, waits for the stage to take taps, then taps it twice. Callers wait for
  // IsDayClaimed() themselves, as the claim may come later.
  static void Unwrap(engine::Driver& play, const std::string& card) {
    play.Wait(1.5f);
    play.Tap(card);
    ASSERT_TRUE(play.WaitUntil([&] { return play.Find("Calendar/Stage/Tap")->IsActive(); }, 3));
    play.Tap("Calendar/Stage/Tap");
    play.Tap("Calendar/Stage/Tap");
  }
};

}  // namespace

TEST_F(Calendars, MissedDaysWaitAndEachCardPaysOnceWhateverHappensMeanwhile) {
  int before = 0;
  On(2026, 12, 5, [&](engine::Driver& play) {
    // Five days with a free and a gold card each: 5 * 2 = 10.
    EXPECT_EQ(Calendar().GetWaitingCardsCount(), 10);
    ASSERT_TRUE(Opens(play, "Winter")) << "it shows itself at the start of a visit";
    before = Coins();
    Unwrap(play, "Calendar/Winter/View/Days/1/Free");
    // The claim is recorded before the coins arrive, so a claimed day and an unchanged purse are
    // both right at this moment.
    ASSERT_TRUE(play.WaitUntil([] { return Calendar().IsDayClaimed(1, false); }, 5));
    EXPECT_EQ(Coins(), before) << "they are still on their way";
    DataHandler::instance->SaveAllData();  // the player leaves in this moment
    EXPECT_EQ(Coins(), before + 10) << "20, and half of it for whoever has ten cards to open";
    // Long enough for the coins to land. The save has already counted them, so landing must add
    // nothing.
    play.Wait(6);
    EXPECT_EQ(Coins(), before + 10);
    EXPECT_TRUE(Calendar().canCollect);
    play.Tap("Calendar/Winter/View/Days/1/Free");
    play.Wait(1);
    EXPECT_FALSE(play.Find("Calendar/Stage")->IsActive()) << "it is empty";
    play.Tap("Calendar/Winter/View/Days/6/Free");
    play.Wait(1);
    EXPECT_FALSE(play.Find("Calendar/Stage")->IsActive()) << "tomorrow";
  });
  On(2026, 12, 6, [&](engine::Driver&) {
    EXPECT_TRUE(Calendar().IsDayClaimed(1, false));
    // Six days make 12 cards, less the one opened yesterday.
    EXPECT_EQ(Calendar().GetWaitingCardsCount(), 11);
    EXPECT_GE(Coins(), before + 10);
  });
  On(2026, 12, 3, [&](engine::Driver&) {  // a clock that was set back
    EXPECT_TRUE(Calendar().IsDayClaimed(1, false));
    // 3 * 2 - 1: the claim from the fifth survives the earlier date, and only the days up to the
    // third count.
    EXPECT_EQ(Calendar().GetWaitingCardsCount(), 5);
  });
  // The count stops at 24 days: 24 * 2 - 1 = 47, though 34 days have begun since the first of
  // December.
  On(2027, 1, 3, [&](engine::Driver&) { EXPECT_EQ(Calendar().GetWaitingCardsCount(), 47) << "New Year begins no new calendar"; });
  // One day, two cards: last winter's claim on day 1 no longer counts.
  On(2027, 12, 1, [&](engine::Driver&) { EXPECT_EQ(Calendar().GetWaitingCardsCount(), 2) << "but the next winter does"; });
}

TEST_F(Calendars, TheLastDayBringsAPetForNothing) {
  // The calendar opened on 27 March, so Easter Sunday is its tenth day.
  On(2026, 4, 5, [&](engine::Driver& play) {  // Easter Sunday
    ASSERT_TRUE(Opens(play, "Spring"));
    play.Wait(1.5f);
    const int before = Coins();
    play.Find("Calendar/Spring/View")->Get<engine::ScrollView>()->SetNormalized({1, 0});
    play.Frames(3);
    Unwrap(play, "Calendar/Spring/View/Days/10/Gold");
    ASSERT_TRUE(play.WaitUntil([] { return Calendar().IsDayClaimed(10, true); }, 5));
    play.Wait(6);
    EXPECT_TRUE(PlayerController::instance->ItemPurchased("easterBunny"));
    EXPECT_EQ(Coins(), before);
    EXPECT_TRUE(play.Find("HUD/Frame/Ways/Bunnies/New")->IsActive()) << "it has moved into another house";
  });
  On(2026, 4, 6, [&](engine::Driver& play) {
    EXPECT_TRUE(play.Find("HUD/Frame/Ways/Bunnies/New")->IsActive()) << "nobody has been there yet";
    // The way leads over the map into the bunnies' house and back, because the badge is read in
    // the cats' room again.
    for (const char* place : {"MainMap", "BunnyRoom", "CatRoom"}) {
      ScenesManagement::instance->LoadScene(place);
      ASSERT_TRUE(play.WaitUntil([&] { return engine::Scenes::Active().Name() == place; }, 5));
      play.Wait(1);
    }
    EXPECT_FALSE(play.Find("HUD/Frame/Ways/Bunnies/New")->IsActive());
  });
  // Easter 2027, so the tenth door is due again while last year's bunny is owned.
  On(2027, 3, 28, [&](engine::Driver& play) {
    ASSERT_TRUE(Opens(play, "Spring"));
    const Object& door = *play.Find("Calendar/Spring/View/Days/10/Gold");
    EXPECT_FALSE(door.Find("Prize")->IsActive()) << "it promises whom the player has";
    EXPECT_TRUE(door.Find("Parcel")->IsActive());
  });
  // The same day once more in a new session: the parcel must replace the prize at each start.
  On(2027, 3, 28, [&](engine::Driver& play) {
    ASSERT_TRUE(Opens(play, "Spring"));
    EXPECT_FALSE(play.Find("Calendar/Spring/View/Days/10/Gold/Prize")->IsActive()) << "promises a pet that is there already";
    EXPECT_TRUE(play.Find("Calendar/Spring/View/Days/10/Gold/Parcel")->IsActive());
  });
}

TEST_F(Calendars, PresentsForAnotherPlaceLeadThereUntilThePlayerHasBeenThere) {
  On(
      2026, 12, 6,
      [&](engine::Driver& play) {
        PlayerController::instance->UnlockMapObject(MapObjectEnum::CatsRoom, 0);
        PlayerController::instance->SetMapObjectToBuilt(MapObjectEnum::CatsRoom);
        ASSERT_TRUE(Opens(play, "Winter"));
        Unwrap(play, "Calendar/Winter/View/Days/6/Gold");  // a hat, and nobody dresses up on the map
        ASSERT_TRUE(play.WaitUntil([&] { return play.Find("Calendar/Stage/Dogs")->IsActive(); }, 8));
        play.Wait(3);
        EXPECT_TRUE(play.Find("HUD/Frame/Home/New")->IsActive());
        EXPECT_TRUE(play.Find("HUD/Frame/Ways/Cats/New")->IsActive()) << "there is a wardrobe, too";
        EXPECT_EQ(SavedStats::GetStat("BunniesRoom" + std::string(Stats::NEWS_IN_PLACE_SUFFIX)), 0) << "no house stands there";
      },
      "MainMap");
  const auto badge = [](engine::Driver& play) { return play.Find("HUD/Frame/Ways/Dogs/New")->IsActive(); };
  On(2026, 12, 6, [&](engine::Driver& play) { EXPECT_TRUE(badge(play)) << "forgotten on the way"; });
  // Nothing is played: being in the dogs' room is all it takes to clear the badge.
  On(
      2026, 12, 6, [](engine::Driver&) {}, "DogRoom");
  On(2026, 12, 6, [&](engine::Driver& play) { EXPECT_FALSE(badge(play)); });
}

TEST_F(Calendars, ThereIsOneOnlyInItsSeason) {
  struct Day {
    int year, month, day;
    bool open;
  };
  // Each season is checked on its first and last day and on the days just outside: 1 December to 6
  // January, and 27 March to 12 April around Easter on 5 April 2026.
  for (const Day& day : {Day{2026, 11, 30, false},
                         {2026, 12, 1, true},
                         {2027, 1, 6, true},
                         {2027, 1, 7, false},
                         {2026, 3, 26, false},
                         {2026, 3, 27, true},
                         {2026, 4, 12, true},
                         {2026, 4, 13, false}})
    On(day.year, day.month, day.day, [&](engine::Driver& play) {
      play.Frames(5);
      EXPECT_EQ(Calendar().HasEvent(), day.open) << day.month << "/" << day.day;
      EXPECT_EQ(play.Find("HUD/Frame/Calendar")->IsActive(), day.open);
    });
}

// Its clothes wait in the wardrobe behind the calendar's door, in the weeks of the calendar only; once won, they stay.
TEST_F(Calendars, AreWhereTheWardrobeLeadsForTheirClothes) {
  const std::string hat = "Wardrobe/Interface/Frame/Tray/Hats/Cards/hat-18 (Christmas)";
  // Brings the pet to the wardrobe. The calendar may have opened by itself, so it is closed first,
  // and a baby has to hatch before it can be dressed.
  const auto dressUp = [&](engine::Driver& play) {
    play.Wait(2);
    if (play.Find("Calendar/Winter")->IsActive()) play.Tap("Calendar/Winter/Close");
    play.Wait(1);
    Pet::RoomPetBehaviour& pet = *Pet::RoomPetBehaviour::PetsInRoom().at(0);
    if (pet.stage == PetTypes::Stage::Baby) pet.SetHatchConfirmed();
    ASSERT_TRUE(play.WaitUntil([&] { return pet.IsAvailableForDressup(); }, 10));
    DressUp::DressupController::instance->PrepareDressUp();
    play.Wait(4);
    ASSERT_TRUE(play.Find("Wardrobe/Interface")->IsActiveInHierarchy());
  };
  On(2026, 12, 2, [&](engine::Driver& play) {
    dressUp(play);
    EXPECT_TRUE(play.Find(hat)->IsActive());
    EXPECT_TRUE(play.Find(hat + "/Door")->IsActive());
    EXPECT_FALSE(play.Find("Wardrobe/Interface/Frame/Tray/Hats/Cards/hat-20 (Easter)")->IsActive());
    play.Find("Wardrobe/Interface/Frame/Tray/Hats")->Get<engine::ScrollView>()->SetNormalized({1, 0});
    play.Wait(0.5f);
    play.Tap(hat);
    if (const char* film = std::getenv("PETS_FILM")) play.Picture(std::string(film) + "/wardrobe.png");
    EXPECT_TRUE(Opens(play, "Winter"));
    play.Wait(2);
    if (const char* film = std::getenv("PETS_FILM")) play.Picture(std::string(film) + "/calendar.png");
    const HolidayPassCard* card = Calendar().GetCardThatBrings("hat-18 (Christmas)");
    ASSERT_TRUE(card);
    EXPECT_EQ(Calendar().GetCardIndex(*card), 5);
    // Away from 0, the left end: opened through a hat, the calendar has to scroll towards that
    // hat's door.
    EXPECT_GT(play.Find("Calendar/Winter/View")->Get<engine::ScrollView>()->Normalized().x, 0.05f) << "its door isn't shown";
    play.Tap("Calendar/Winter/Close");
    play.Wait(1);
    // Given directly rather than won from a card; On() saves it for the next visit.
    PlayerController::player->AddPurchasedItem("hat-18 (Christmas)");
  });
  // Between the seasons. The owned hat stays, now without a door, and one that isn't owned is not
  // shown.
  On(2027, 2, 9, [&](engine::Driver& play) {
    dressUp(play);
    EXPECT_TRUE(play.Find(hat)->IsActive());
    EXPECT_FALSE(play.Find(hat + "/Door")->IsActive());
    EXPECT_FALSE(play.Find("Wardrobe/Interface/Frame/Tray/Hats/Cards/hat-19 (Christmas)")->IsActive());
  });
}
