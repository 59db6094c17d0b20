// The developers' shortcuts: every button does what it says in every scene that has it, and players have none of them.

#include "game/core/save/data_handler.h"
#include "game/core/save/data_manager.h"
#include "game/core/save/player_controller.h"
#include "game/core/session/game_manager.h"
#include "game/core/session/scenes_management.h"
#include "game/economy/gift_box_progress_handler.h"
#include "game/minigames/find_bunnies/clickable.h"
#include "game/minigames/match2/level_manager.h"
#include "game/pets/pet_data.h"
#include "game/pets/room_pet_behaviour.h"
#include "game/room/decor/decor_item.h"
#include "game/sanctuary/garden/sanctuary_data.h"
#include "game/sanctuary/garden/sanctuary_manager.h"
#include "game/world/map/map_manager.h"
#include "game/world/map/map_object_handler.h"
#include "game/world/map/map_pet_behaviour.h"
#include "support/console.h"
#include "support/gifts.h"
#include "support/session.h"
#include "tools/cheats/cheats_controller.h"
#include "tools/cheats/level_building.h"
#include "tools/cheats/test_canvas_controller.h"

namespace {

using namespace tools;
using engine::Driver;
using Pet::RoomPetBehaviour;
using State = PetTypes::State;

// One row of the tables that Try works through. hasWorked has to be false before the button is
// pressed and true within five seconds afterwards, so it must describe something the shortcut
// changes. before is optional and puts the game into a state in which that change is still to
// come.
struct Cheat {
  std::string group, button;
  std::function<bool()> hasWorked;
  std::function<void()> before = {};
};

class Cheats : public testing::Test {
 protected:
  // Belongs to one test, so several sessions within a test read and write the same saved game
  // unless the test empties the folder between them.
  const TemporaryFolder data{"cheats"};

  // Starts a session in the given scene and hands it to play with the start screen passed, the
  // gifts opened and the cheats switched on. Cheats are thus on whatever the saved game says, and
  // a test about that switch has to turn them off first or start its session by itself.
  void In(const std::string& scene, const std::function<void(Driver&)>& play) {
    Session([&] {
      GiveConsole();
      // Nothing is drawn unless PETS_FILM is set, since pictures are wanted for that folder alone.
      // The fixed seed gives each run the same random numbers.
      Driver driver({.draw = std::getenv("PETS_FILM") != nullptr, .scene = scene, .seed = 5, .data = data});
      driver.Wait(1.6f);
      // Not all scenes begin with the club's start screen, so the button is tapped where it is
      // found.
      if (driver.Find("Club/Frame/Bar/PlayButton")) driver.Tap("Club/Frame/Bar/PlayButton");
      driver.WaitUntil([] { return !GameManager::instance->IsGamePaused(); }, 3);
      OpenAllGifts();
      CheatsController::instance->EnableCheats();
      play(driver);
    });
  }

  static void Film(Driver& play, const std::string& name) {
    if (const char* film = std::getenv("PETS_FILM")) play.Picture(std::string(film) + "/" + name + ".png");
  }
  // Looked up again at each call, because a reference kept from before a scene was reloaded would
  // point to a destroyed object. The panel must exist; Open waits for it first.
  static engine::Object& Panel(Driver& play) { return *play.Find("Cheats/Frame/Panel"); }
  // Some shortcuts begin the scene anew, which folds everything.
  static void Open(Driver& play, const std::string& group) {
    // A failed ASSERT leaves just this function, not the caller, so Try goes on to its own checks
    // after it.
    ASSERT_TRUE(play.WaitUntil([&] { return play.Find("Cheats/Frame/Panel") && !ScenesManagement::instance->IsFading(); }, 5));
    if (!Panel(play).IsActive()) play.Tap("Cheats/Frame/Button");
    // The name alone is not enough: opened is static and outlives the scene and even the test,
    // while a panel from a reloaded scene starts folded. isOpen refers to the very panel in which
    // the group was opened, so the group is pressed again once that panel is gone.
    if (opened == group && isOpen) return;
    ASSERT_TRUE(PressButton(play, Panel(play), group));
    opened = group, isOpen = Panel(play);
    Film(play, engine::Scenes::Active().Name() + "-" + group);
  }
  // Works through the rows in order within one running game, so a row meets whatever the earlier
  // ones left behind. Several tables count on that. A button that cannot be pressed ends the
  // table, while a shortcut without effect is reported and the next row still runs.
  static void Try(Driver& play, const std::vector<Cheat>& cheats) {
    for (const Cheat& cheat : cheats) {
      Open(play, cheat.group);
      if (cheat.before) cheat.before();
      // Without this check a row could pass although its button does nothing, because the
      // condition held already.
      EXPECT_FALSE(cheat.hasWorked()) << cheat.button << " has nothing to do";
      ASSERT_TRUE(PressButton(play, Panel(play), cheat.button)) << cheat.button;
      EXPECT_TRUE(play.WaitUntil(cheat.hasWorked, 5)) << cheat.button;
    }
  }
  // The balance is read when the table is built, not when the button is pressed: with 200 coins
  // then, the check waits for exactly 1200. No earlier row may therefore earn or spend money,
  // which is why this one comes first in its tables. It needs a running session, as the player is
  // read at once.
  static Cheat Coins() {
    return {"General", "1000 coins", [before = Money()] { return Money() == before + 1000; }};
  }
  // Progress is set back to 0 before the press, so the row also works where the lessons were
  // finished earlier. The check accepts last or more. The lambdas copy the pointer, not the text,
  // so progress has to be a constant that lives on.
  static Cheat Lessons(const char* progress = Stats::TUTORIAL_PROGRESS, int last = 7) {
    return {"General", "Finish tutorial", [=] { return SavedStats::GetStat(progress) >= last; }, [=] { SavedStats::SetStat(progress, 0); }};
  }
  // The last of February, whatever day was chosen before.
  static Cheat Date(Driver& play) {
    return {"Holidays", "Set date",
            [] {
              const engine::DateTime now = GameManager::instance->GetNowDateTime();
              return now.month == 2 && now.day == engine::DateTime::DaysInMonth(now.year, 2);
            },
            [&play] {
              auto& canvas = *play.Find("Cheats")->Get<MapAndRoomTestCanvasController>();
              // Both lists count from zero. January comes first because it has a 31st, so index 30
              // can be chosen whatever month was set before. Changing to February then has to pull
              // the day back to the last one there is: 31 becomes 28, or 29 in a leap year.
              canvas.SelectMonth(0), canvas.SelectDay(30), canvas.SelectMonth(1);
            }};
  }

  static int Money() { return PlayerController::player->GetMoney(); }
  static int Level() { return GiftBoxProgressHandler::instance->GetCurrentLevel(); }
  static bool Has(const std::string& item) { return PlayerController::instance->ItemPurchased(item); }
  // One companion stands for all of them here, as one hat does for all clothes in the tables.
  static bool HasCompanions() { return SanctuaryDataController::instance->IsCompanionUnlocked(CompanionBreed::Unicorn3); }
  // Asks for the pet anew at each call, so it still works after a reload. There must be a pet in
  // the room, since at(0) has nothing to return otherwise.
  static RoomPetBehaviour& FirstPet() { return *RoomPetBehaviour::PetsInRoom().at(0); }

  static inline std::string opened;
  // Turns false when the panel it refers to is destroyed with its scene, which is how Open notices
  // a reload.
  static inline engine::Ref<engine::Object> isOpen;
};

}  // namespace

// Runs the room's shortcuts in one session, then its three toggles, then the holiday group. The
// order of the rows matters, because some of them prepare the ground for later ones.
TEST_F(Cheats, OfARoom) {
  In("DogRoom", [](Driver& play) {
    // Makes a check for one theme and reads it off the wallpaper, which stands for the whole room.
    // The theme is copied into the check, as the parameter is gone by the time Try calls it.
    const auto theme = [&](Decor::Theme one) {
      return [&play, one] { return play.Find("Decor/Backdrop/Wall/Paper")->Get<Decor::DecorItem>()->GetCurrentTheme() == one; };
    };
    // These carry a value from a row's before to its hasWorked, so both lambdas capture them by
    // reference.
    float age = 0;
    int level = 0;
    Try(play, {Coins(),
               {"General", "Hatch", [] { return FirstPet().GetHatchTime() <= 0; }, [] { FirstPet().SetHatchTime(100, 0); }},
               {"General", "Grow older", [&] { return FirstPet().GetAgeAlpha(true) > age; },
                [&] {
                  // The hatching is confirmed before the age is noted, so that the comparison
                  // starts from a hatched pet.
                  FirstPet().SetHatchConfirmed();
                  age = FirstPet().GetAgeAlpha(true);
                }},
               {"General", "Walk elsewhere", [] { return FirstPet().IsPetWalkingOrFlying(); }, [] { FirstPet().SetToIdle(true); }},
               {"General", "Age and size", [&] { return play.Find("Age Changer")->IsActive(); }},
               {"General", "Level up", [&] { return Level() > level; }, [&] { level = Level(); }},
               {"General", "Unlock all clothes", [] { return Has("hat-18 (Christmas)"); }},
               {"General", "Unlock all companions", HasCompanions},
               {"Needs", "Ask this need", [] { return FirstPet().GetCurrentNeed() == &FirstPet().needs[0]; },
                [] { FirstPet().SetNextNeedStats(1); }},
               {"Needs", "Ask next need", [] { return FirstPet().needs[0].value < 0.1f; }, [] { FirstPet().needs[0].value = 1; }},
               {"Needs", "Remove needs", [] { return FirstPet().needs[0].locked; }},
               Lessons(),  // who learns sleeps by the clock, others until they are woken
               {"Needs", "End sleep", [] { return FirstPet().GetCurrentState() != State::Sleeping; },
                [&] {
                  FirstPet().SnapToAction(*ActionControllerBase::GetSpecificAction(State::Sleeping));
                  // The pet needs time to reach its bed, and the shortcut is to be tried on one
                  // that already lies there. The wait runs inside before, ahead of the check that
                  // the pet is still asleep.
                  play.WaitUntil([] { return FirstPet().IsInBed(); }, 10);
                }},
               {"Decor", "Cash", theme(Decor::Theme::Cash1)},
               {"Decor", "Special", theme(Decor::Theme::Special1)},
               {"Decor", "Default", theme(Decor::Theme::Default)},
               {"Decor", "Unlock all items", [] { return Level() == 100; }}});

    // Flips the control directly instead of tapping it, then lets two frames pass so that the
    // scene can follow. Calling it twice with the same name brings the first state back.
    const auto turn = [&](const char* name) {
      auto* toggle = FindControl<engine::Toggle>(Panel(play), name);
      toggle->Set(!toggle->on);
      play.Frames(2);
    };
    turn("Pets");
    // Hidden pets may leave the list or stay in it inactive; both count. The empty list has to be
    // tested first, because FirstPet needs an entry.
    EXPECT_TRUE(RoomPetBehaviour::PetsInRoom().empty() || !FirstPet().object().IsActiveInHierarchy());
    turn("Pets");
    EXPECT_TRUE(FirstPet().object().IsActiveInHierarchy());
    turn("Hide items");
    EXPECT_FALSE(play.Find("Decor/Balloons")->IsActive());
    // The wallpaper must stay: hiding items clears away what stands in the room, not the room
    // itself.
    EXPECT_TRUE(play.Find("Decor/Backdrop/Wall/Paper")->IsActive());
    turn("Hide items");
    EXPECT_TRUE(play.Find("Decor/Balloons")->IsActive());
    turn("Outlines");
    play.Wait(0.1f);
    EXPECT_GT(play.Find("Decor/Lamp Tree/Look")->Get<engine::WorldSkeleton>()->outlineWidth, 0);

    // The real date comes after the chosen one, because its check is that no custom year is set,
    // and that must still be false before the press.
    Try(play, {{"Holidays", "Unlock husky", [] { return Has("huskyDog"); }},
               Date(play),
               {"Holidays", "Real date", [] { return SavedStats::GetStat(Stats::CUSTOM_YEAR_SET) == 0; }}});
  });
}

// Two sessions on one saved game. The second lesson row still has something to do, since Lessons
// sets the progress back to 0 by itself.
TEST_F(Cheats, OfTheOtherRooms) {
  In("CatRoom", [](Driver& play) { Try(play, {Lessons()}); });
  In("BunnyRoom", [](Driver& play) { Try(play, {{"Holidays", "Unlock Easter bunny", [] { return Has("easterBunny"); }}, Lessons()}); });
}

// The first session checks that a building under way is finished at once, the second the shortcuts
// that build from nothing.
TEST_F(Cheats, OfTheMap) {
  const auto isFinished = [](MapObjectEnum one) {  // its ribbon waits for the player's tap
    // Both halves are needed: an object whose build time is still running does not count as
    // finished.
    return [one] { return PlayerController::instance->WasMapObjectUnlocked(one) && PlayerController::instance->GetBuildTime(one) <= 0; };
  };
  In("MainMap", [&](Driver& play) {
    Open(play, "General");
    // The search includes inactive handlers, and building is started on the seesaw alone.
    for (MapObjectHandler* one : engine::Scenes::Active().GetAll<MapObjectHandler>(true))
      if (one->mapObject == MapObjectEnum::Seesaw) one->DebugBuildMapObject();
    EXPECT_FALSE(isFinished(MapObjectEnum::Seesaw)());
    // Clicked directly rather than through Try, which would wait up to five seconds and hide a
    // delay. No frame passes between the click and the check.
    FindButton(Panel(play), "Finish building")->Click();
    EXPECT_TRUE(isFinished(MapObjectEnum::Seesaw)()) << "without a frame of waiting";
  });
  // The seesaw is finished in the first saved game, so its row below would have nothing to do.
  // Emptying the folder lets the second session begin with an unbuilt map.
  std::filesystem::remove_all(data);
  In("MainMap", [&](Driver& play) {
    DataManager::SaveData(PetTypes::RecordKey("retriever"), PetData());  // lives here from the next visit on
    SavedStats::SetStat(std::string("retriever_") + Stats::PREVIOUSLY_HATCHED, 1);
    const std::string sad = "adult00unhappyCondition";
    std::size_t before = 0;
    const auto count = [] { return MapManager::instance->pets.size(); };
    // Looks the pet up at each use, since the retriever saved above appears only once the scene
    // has begun anew, and a reference taken now would not survive that. The rows that use it stand
    // behind the buildings and the date for this reason.
    const auto dog = []() -> MapPetBehaviour& { return *MapManager::instance->GetActivePetsList().at(0); };
    Try(play, {Coins(),
               {"General", "Build cats' room", isFinished(MapObjectEnum::CatsRoom)},
               {"General", "Build bunnies' room", isFinished(MapObjectEnum::BunniesRoom)},
               {"General", "Build tree slide", isFinished(MapObjectEnum::TreeSlide)},
               {"General", "Build seesaw", isFinished(MapObjectEnum::Seesaw)},
               {"General", "Build Ferris wheel", isFinished(MapObjectEnum::FerrisWheel)},
               Date(play),
               {"Pets", "Walk", [&] { return dog().IsPetWalkingOrFlying(); }, [&] { dog().SetToIdle(true); }},
               {"Pets", "Animate", [&] { return dog().petAnimationsController->GetCurrentAnimationName(0) != sad; },
                [&] { dog().petAnimationsController->SetAnimation(sad, 0); }},
               {"Pets", "Add pet", [&] { return count() > before; }, [&] { before = count(); }},
               {"Pets", "Remove pet", [&] { return count() == before; }}});
  });
}

TEST_F(Cheats, OfTheGarden) {
  In("Sanctuary", [](Driver& play) {
    const auto radishes = [] { return SanctuaryDataController::instance->GetPlantsAmount(PlantEnum::Radish); };
    const auto isRipe = [] { return SanctuaryDataController::instance->GetPlantingSpotInfo(1).timeLeft <= 0; };
    // Bed 1 gets a radish with 1000 left to grow, so that it is unripe when its row comes.
    SanctuaryDataController::instance->Planted(1, PlantEnum::Radish, 1000);
    SanctuaryDataController::instance->UpdatePlantingSequence(1, Sanctuary::PlantingSequence::Growing1);  // from the next visit on
    Try(play, {Coins(),
               {"General", "Add vegetables", [&, before = radishes()] { return radishes() == before + 10; }},
               {"General", "Unlock all companions", HasCompanions},
               {"General", "Unlock all clothes", [] { return Has("hat-18 (Christmas)"); }},
               Date(play),
               {"General", "Grow all beds", isRipe},
               Lessons(Stats::SANCTUARY_TUTORIAL_PROGRESS, static_cast<int>(Sanctuary::SanctuaryTutorial::FinishTutorial))});
  });
}

// The first session flips the switches on the console's page and saves; the second starts from
// that saved game and finds them as they were left.
TEST_F(Cheats, AreSwitchedOnTheConsolesPageAndStaySo) {
  // A canvas that does not exist and one that is inactive both count as unseen, so the lookup
  // comes before the question.
  const auto isSeen = [](Driver& play, const char* name) { return play.Find(name) && play.Find(name)->IsActive(); };
  In("DogRoom", [&](Driver& play) {
    // In has switched the cheats on, and the loop below expects all its canvases to be unseen at
    // first.
    CheatsController::instance->DisableCheats();
    DebugConsole::instance->Show();
    engine::Object& page = OpenTab(play, "Settings");
    const auto turn = [&](const char* name) {
      auto* toggle = FindControl<engine::Toggle>(page, name);
      ASSERT_TRUE(toggle) << name;
      toggle->Set(!toggle->on);
      play.Frames(2);
    };
    const std::pair<const char*, const char*> switches[] = {{"Cheats", "Cheats"},
                                                            {"Age changer", "Age Changer"},
                                                            {"Marketing (hide the interface)", "Marketing"},
                                                            {"FPS tracking", "FPS Tracking"},
                                                            {"Skeleton animations", "Skeleton Animations"},
                                                            {"Camera settings", "Camera Settings"}};
    for (const auto& [name, canvas] : switches) {
      EXPECT_FALSE(isSeen(play, canvas)) << canvas;
      turn(name);
      EXPECT_TRUE(isSeen(play, canvas)) << canvas;
    }
    // Both have just been switched on, yet at most one of the two may have its page unfolded.
    EXPECT_FALSE(play.Find("FPS Tracking/Panel/Page")->IsActive() && play.Find("Age Changer/Panel/Page")->IsActive())
        << "one over the other";
    turn("Interstitials in the game");
    EXPECT_FALSE(GameManager::showInterstitials);
    Film(play, "Settings");
    DebugConsole::instance->Close();

    play.Tap("Marketing/Hide");
    Film(play, "Marketing");
    const engine::Canvas& wishes = *FirstPet().object().GetInChildren<engine::Canvas>(true);
    // All three have to be hidden, as a single true would fail the check. The pet's wishes are on
    // a canvas of its own, not on the HUD, and so are looked at separately.
    EXPECT_FALSE(isSeen(play, "Cheats") || play.Find("HUD/Frame")->IsActive() || wishes.IsEnabled());
    play.Tap("Marketing/Hide");
    EXPECT_TRUE(isSeen(play, "Cheats") && play.Find("HUD/Frame")->IsActive() && wishes.IsEnabled());

    ASSERT_TRUE(PressButton(play, *play.Find("Age Changer"), "Expand"));
    auto* size = FindControl<engine::InputField>(*play.Find("Age Changer"), "Size in %");
    // Calls the handler as if typing had ended, three times in a row. What counts is the end: the
    // text in between does no harm, and 150 is brought down to 100.0.
    for (const char* typed : {"50", "letters", "150"}) size->onEndEdit(typed);
    play.Frames(2);
    EXPECT_EQ(size->value, "100.0");
    ASSERT_TRUE(PressButton(play, *play.Find("Age Changer"), "Adult"));
    EXPECT_EQ(FirstPet().stage, PetTypes::Stage::Adult);
    ASSERT_TRUE(PressButton(play, *play.Find("Age Changer"), "Child"));
    EXPECT_EQ(FirstPet().stage, PetTypes::Stage::Child);
    auto* age = FindControl<engine::Slider>(*play.Find("Age Changer"), "Age");
    // The slider's range depends on the stage: a child's ends at 0.5, so 0.4 lies within it and
    // must reach the pet unchanged.
    EXPECT_EQ(age->max, 0.5f);
    age->Set(0.4f);
    EXPECT_EQ(FirstPet().GetAgeAlpha(false), 0.4f);
    // Written out explicitly, because the next session knows the switches from the saved game
    // alone.
    DataHandler::instance->SaveAllData();
  });
  // Does not go through In, which would enable the cheats itself and so prove nothing about what
  // was saved.
  Session([&] {
    GiveConsole();
    Driver play({.draw = false, .scene = "Match2", .seed = 5, .data = data});
    play.Frames(5);
    EXPECT_FALSE(GameManager::showInterstitials);
    ASSERT_TRUE(isSeen(play, "Cheats")) << "without the console";
    EXPECT_FALSE(Panel(play).IsActive());
    play.Tap("Cheats/Frame/Button");
    play.Frames(2);
    FindControl<engine::InputField>(Panel(play), "Level")->Set("12");
    ASSERT_TRUE(PressButton(play, Panel(play), "Start this level"));
    // The field counts levels from 1 and the manager from 0, so 12 becomes 11.
    EXPECT_EQ(Match2::LevelManager::instance->currentLevel, 11);
  });
}

// What developers put on objects while they build a level.
TEST_F(Cheats, HelpToBuildLevels) {
  // The helpers work while frames pass: objects are put together by hand, a few frames run, and
  // then the result is read.
  Session([&] {
    Driver play({.draw = false, .scene = "Playground", .seed = 5});
    engine::Object& level = engine::Object::Create("Level");
    engine::Object& picture = engine::Object::Create("Something", &level);
    auto& renderer = picture.Add<engine::SpriteRenderer>();
    renderer.sprite = engine::Asset<engine::Sprite>("room/ball");
    renderer.order = 7;
    picture.SetPosition({-0.3f, 0.5f, 4});
    level.Add<SpritePositionSetter>();
    level.Add<ContentRenamer>().renameTo = "Star";
    // The numbering starts at 1, so the one object listed here becomes "Star 1".
    level.Get<ContentRenamer>()->contentToRename = {engine::Ref(level)};
    play.Frames(3);
    EXPECT_EQ(level.Name(), "Star 1");
    EXPECT_EQ(picture.Name(), "room/ball");
    EXPECT_EQ(renderer.mask, engine::MaskUse::VisibleInside);
    // The depth follows from the drawing order: 7 times -0.00001 is -0.00007, and the 4 set above
    // is overwritten.
    EXPECT_FLOAT_EQ(picture.Position().z, -0.00007f);
    // Three frames have passed, so exactly one of each also shows that the parts are not added
    // again in each frame.
    EXPECT_EQ(picture.GetAll<FindBunnies::Clickable>().size(), 1u);
    ASSERT_EQ(picture.GetAll<engine::Collider>().size(), 1u);
    EXPECT_NEAR(picture.Get<engine::Collider>()->size.x, renderer.Bounds().max.x - renderer.Bounds().min.x, 0.001f);

    // Switched off so that the other helper alone decides the position, including a depth of 0.
    level.Get<SpritePositionSetter>()->SetEnabled(false);
    picture.Add<TargetPositionSetter>();
    play.Frames(2);
    // Both results are whole multiples of 0.21875, with the fraction dropped towards zero: -0.3 is
    // about -1.37 steps and becomes -1, 0.5 is about 2.29 steps and becomes 2. Rounding down would
    // have given -2 for the first.
    EXPECT_EQ(picture.Position(), Vec3(-0.21875f, 0.4375f, 0)) << "towards the middle";
  });
}

// Unlike In, this session is given no console. Even a saved game that says the cheats are enabled
// must not bring them back.
TEST_F(Cheats, StandInNoPlayersGame) {
  Session([&] {
    Driver play({.draw = false, .scene = "DogRoom", .seed = 5, .data = data});
    SavedStats::SetStat(Stats::CHEATS_ENABLED, 1);
    // The scene is loaded again so that it starts with the stat already set.
    engine::Scenes::Load("DogRoom");
    play.Frames(5);
    EXPECT_FALSE(CheatsController::instance);
    EXPECT_FALSE(play.Find("Managers/Cheats"));
    EXPECT_FALSE(play.Find("Cheats"));
  });
}
