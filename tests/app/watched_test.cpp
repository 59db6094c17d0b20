// A play that watches itself: whatever shows on the screen answers the finger there. In all places, early in the game and when everything
// is there, with each panel open, in windows of all shapes.

#include "engine/draw/window.h"
#include "game/core/panels/buttons_controller.h"
#include "game/core/panels/folding_button.h"
#include "game/core/panels/panels_controller.h"
#include "game/core/room_contract.h"
#include "game/core/save/data_manager.h"
#include "game/core/save/player_controller.h"
#include "game/core/save/saved_stats.h"
#include "game/core/session/game_manager.h"
#include "game/core/session/scenes_management.h"
#include "game/core/stats.h"
#include "game/core/view/camera_movement_controller.h"
#include "game/economy/shop_controller.h"
#include "game/minigames/find_bunnies/camera_movement_controller.h"
#include "game/minigames/find_bunnies/level_manager.h"
#include "game/pets/pet_data.h"
#include "game/pets/room_pet_behaviour.h"
#include "game/room/toys/scratcher_controller.h"
#include "game/sanctuary/garden/sanctuary_data.h"
#include "game/world/map/map_manager.h"
#include "support/gifts.h"
#include "support/session.h"
#include "support/watcher.h"

namespace {

// A window to look at. The name is also what SHAPE is compared with, and it goes into the
// messages.
struct Shape {
  const char* name;
  int width;  // of 1080 in height
};
// Each width is 1080 times the ratio: 4:3 gives 1440 and 22:9 gives 2640. The first one is what a
// run without SHAPE looks at.
constexpr Shape kShapes[] = {{"16:9", 1920}, {"4:3", 1440}, {"3:2", 1620}, {"16:10", 1728}, {"22:9", 2640}};

// Holds the steps that the tests below share: enter a place, unlock what belongs to it, look at
// it, then open and close its panels one after another.
class WatchedPlaces : public testing::Test {
 protected:
  const TemporaryFolder data{"watched"};

  // Static, so they add up over all places that are looked at in one run of the program.
  static inline int looks = 0, things = 0;
  static std::string Here() { return engine::Scenes::Active().Name(); }

  // Loads the place even when it's the current one, which gives a fresh start. Anything found
  // before this call belongs to the old scene and has to be looked up again.
  static void Enter(engine::Driver& play, Scenes place) {
    ScenesManagement::instance->LoadScene(place, false);
    // The scene can be active while the fade still covers it, so both have to be settled before
    // anything is looked at.
    ASSERT_TRUE(play.WaitUntil([&] { return ScenesManagement::IsActiveScene(place) && !ScenesManagement::instance->IsFading(); }, 10));
    play.Wait(2);
  }
  // Writes its stats and records into the save, and nothing here takes them back. It can be called
  // in any place, as it asks for a controller before using it.
  static void UnlockAll() {
    for (int i = 0; i < 12; ++i) {
      const std::string breed = EnumName(static_cast<PetTypes::Breed>(i));
      SavedStats::SetStat(breed + "_" + Stats::PREVIOUSLY_HATCHED, 1);
      SavedStats::SetStat(breed + "_" + Stats::HATCH_CONFIRMED, 1);
      // Only a breed without a record gets an empty one, so a pet that has been played with keeps
      // its own.
      if (!DataManager::LoadData<PetData>(PetTypes::RecordKey(breed))) DataManager::SaveData(PetTypes::RecordKey(breed), PetData());
    }
    SavedStats::SetStat(Stats::TUTORIAL_PROGRESS, 100);
    SavedStats::SetStat(Stats::SANCTUARY_TUTORIAL_PROGRESS, 5);
    for (const char* shown : {Stats::DRESSUP_PANEL_SHOWN, Stats::DECOR_PANEL_SHOWN, Stats::SANCTUARY_PANEL_SHOWN})
      SavedStats::SetStat(shown, 1);
    UnlockVillage();
    PlayerController::instance->PerformMoneyAddition(5000);
    // These controllers, like the level setter below, aren't there in every place, so each is used
    // only if it exists.
    if (SanctuaryDataController::instance) SanctuaryDataController::instance->UnlockAllCompanions();
    if (ShopController::instance) ShopController::instance->UnlockAllClothes();
    if (RoomContract::setLevel) RoomContract::setLevel(10);
  }
  static void UnlockVillage() {
    for (MapObjectEnum one : {MapObjectEnum::CatsRoom, MapObjectEnum::BunniesRoom, MapObjectEnum::TreeSlide, MapObjectEnum::Seesaw,
                              MapObjectEnum::FerrisWheel}) {
      // Bought, unlocked and built are three separate records, and a ride or house has to have all
      // of them to stand finished in the village.
      PlayerController::player->AddPurchasedItem(EnumName(one));
      PlayerController::player->UnlockObject(one, 0);
      PlayerController::player->SetMapObjectToBuilt(one);
    }
  }
  // Works on the loaded place, so it comes after Enter, while UnlockAll comes before it.
  static void ShowAll() {
    OpenAllGifts();
    if (ButtonsController::instance) ButtonsController::instance->TryToEnableButtons();
  }
  static void WishForWater() {  // which stands furthest from where one comes in
    for (auto* pet : Pet::RoomPetBehaviour::PetsInRoom()) {
      Pet::PetNeed& thirst = *pet->GetNeed(PetTypes::State::Drinking);
      // The need is asked for by its index, which is its distance from the start of the list: the
      // third need gives 2. This holds only as long as GetNeed points into that same list.
      pet->SetNextNeedStats(static_cast<int>(&thirst - pet->needs.data()));
      thirst.value = 0;
    }
  }
  // Looks around once and fails with all that the watcher has to tell. The where text also names
  // the picture, so each look at a place needs its own, or a later picture replaces an earlier
  // one.
  static void Look(engine::Driver& play, const std::string& where, const Object* drawer = nullptr) {
    Watcher watcher(drawer);
    watcher.LookAround(play);
    EXPECT_TRUE(watcher.Told().empty()) << Here() << ", " << where << ":\n" << watcher;
    looks += watcher.Looks(), things += watcher.Things();
    if (const char* film = std::getenv("PETS_FILM")) play.Picture(engine::Format("{0}/{1} {2}.png", film, Here(), where));
  }
  static void LookAtPanels(engine::Driver& play, const std::string& when) {
    // A copy, since the end screens are added to it and the controller's own list has to stay as
    // it is.
    std::vector<Ref<Object>> panels = PanelsController::instance->panels;
    if (const Object* screens = play.Find("End Screens"))
      for (const auto& one : screens->Children()) panels.push_back(one);
    for (const Ref<Object>& panel : panels) {
      // A panel may have gone with what was closed before it. One that is open already was on the
      // screen in the look before.
      if (!panel || panel->IsActive()) continue;
      // The parent goes into the name because many panels are just called Panel: "Shop/Panel" is
      // also the key under which Open finds the way.
      const std::string name = panel->Parent()->Name() + "/" + panel->Name();
      if (!Open(play, *panel, name)) continue;
      play.Wait(3);
      // In the meantime the panel may have closed itself or gone altogether, so it's asked again
      // before the look and once more before closing.
      if (panel && panel->IsActiveInHierarchy()) Look(play, when + " " + panel->Parent()->Name() + " " + panel->Name());
      if (panel) Close(play, *panel, name);
    }
  }
  // As a player does, if the way there is open already. What greets the player or ends a game opens by itself.
  static bool Open(engine::Driver& play, Object& panel, const std::string& name) {
    // Leads from a panel to the button that opens it. A panel that isn't listed here is simply
    // switched on.
    static const std::map<std::string, std::string> kWays = {{"Games/Panel", "HUD/Frame/Games"},
                                                             {"Shop/Panel", "HUD/Frame/Eggs"},
                                                             {"Recipes/Panel", "HUD/Frame/Recipes"},
                                                             {"Seed Shop/Panel", "HUD/Frame/Seeds"},
                                                             {"End Screens/Pause", "HUD/Frame/Pause"},
                                                             {"Popups/Cats", "Houses/Cats/Work/Site/Button"},
                                                             {"Popups/Bunnies", "Houses/Bunnies/Work/Site/Button"},
                                                             {"Popups/Ferris Wheel", "Rides/Ferris Wheel/Work/Site/Button"},
                                                             {"Popups/Seesaw", "Rides/Seesaw/Work/Site/Button"},
                                                             {"Popups/Tree Slide", "Rides/Tree Slide/Work/Site/Button"}};
    const auto way = kWays.find(name);
    if (way == kWays.end()) return panel.SetActive(true), true;
    const Object* button = play.Find(way->second);
    // Without a visible button a player couldn't get there now, so the panel is passed over and
    // that isn't a failure.
    if (!button || !button->IsActiveInHierarchy()) return false;
    // A button outside any canvas stands in the world and may be off the screen, so the camera
    // goes there first. One on a canvas doesn't move with the world.
    if (!button->GetInParents<engine::Canvas>()) CameraMovementController::instance->UpdateHorizontalPosition(button->Position().x);
    play.Wait(1);
    play.Tap(way->second);
    play.Frames(2);
    EXPECT_TRUE(panel.IsActiveInHierarchy()) << Here() << ": " << way->second << " doesn't open " << name;
    return panel.IsActiveInHierarchy();
  }
  // Tries the ways out that a player has and expects each tap to close the panel. Once it's closed
  // its other buttons no longer show, so the loop passes them by.
  static void Close(engine::Driver& play, Object& panel, const std::string& name) {
    for (const char* way : {"Close", "Panel/Close", "Panel/Play"}) {
      const Object* button = panel.Find(way);
      if (!button || !button->IsActiveInHierarchy() || !button->Get<Button>()) continue;
      play.Tap(name + "/" + way);
      play.Wait(1);
      EXPECT_FALSE(panel.IsActive()) << Here() << ": " << name << "/" << way << " doesn't close it";
    }
    // Also closes a panel that has none of these buttons, since it would otherwise cover whatever
    // is looked at next.
    panel.SetActive(false);
    play.Wait(0.5f);
  }
  // What a button leads to, in a place that is entered anew for it.
  static void LookBehindButtons(engine::Driver& play, const std::string& when) {
    // Folded buttons would close again before the look is over, so they are held open.
    for (auto* fold : engine::Scenes::Active().GetAll<FoldingButton>()) fold->HoldOpen(true);
    play.Wait(1);
    Look(play, when + " unfolded", play.Find("HUD"));
    for (const char* name : {"HUD/Frame/Looks/Confetti", "HUD/Frame/Looks/Decor", "HUD/Frame/Dress Up", "HUD/Frame/Wardrobe",
                             "HUD/Frame/Gear", "HUD/Frame/Pause"}) {
      // Entering anew clears away what the button before has opened. That is why the button is
      // looked up, and the folds are opened, again for each name.
      Enter(play, ScenesManagement::GetCurrentScene());
      OpenAllGifts();
      const Object* button = play.Find(name);
      // Asks only whether the button itself is active, not its parents: it may sit in a fold that
      // is still closed and is opened on the next line.
      if (!button || !button->IsActive() || !button->Get<Button>()) continue;
      for (auto* fold : engine::Scenes::Active().GetAll<FoldingButton>()) fold->HoldOpen(true);
      play.Wait(1);
      play.Tap(name);
      play.Wait(3);
      Look(play, when + " " + button->Name(), button->Name() == "Confetti" ? play.Find("Confetti/Drawer") : nullptr);
    }
  }
};

// SHAPE=4:3 looks at another window, SHAPE=all at every one: that takes minutes. SEED=7 looks on another day, when pets are elsewhere.
class Watched : public WatchedPlaces, public testing::WithParamInterface<const char*> {};

// Goes through one place twice, early and with everything unlocked, and in each round through the
// chosen window shapes. Every shape gets the place itself and then its panels.
TEST_P(Watched, Answers) {
  Session([&] {
    const char* day = std::getenv("SEED");
    // The same seed gives the same day, so a failure can be played again. SEED has to be a number,
    // as stoul throws on anything else.
    engine::Driver play(
        {.draw = std::getenv("PETS_FILM") != nullptr, .scene = GetParam(), .seed = day ? std::stoul(day) : 5, .data = data});
    play.Wait(1.6f);
    // Not every place has the club's start screen, so the button is tapped only where it is.
    if (play.Find("Club/Frame/Bar/PlayButton")) play.Tap("Club/Frame/Bar/PlayButton");
    play.WaitUntil([] { return !GameManager::instance->IsGamePaused(); }, 3);
    const Scenes place = ScenesManagement::GetCurrentScene();
    const char* wish = std::getenv("SHAPE");
    // Held as a string so that the comparison below goes by the text and not by the address.
    const std::string only = wish ? wish : "16:9";
    // Early has to come first: unlocking is written into the save, and there is no way back to an
    // early game within the session.
    for (const bool unlocked : {false, true}) {
      for (const Shape& shape : kShapes) {
        if (only != "all" && shape.name != only) continue;
        // The window changes before the place is entered, so the place is loaded in its new shape.
        engine::Window::Resize(shape.width, 1080);
        play.Wait(1);
        if (unlocked) UnlockAll();
        Enter(play, place);
        // Gifts, buttons and thirsty pets belong to the loaded place, so this comes after Enter.
        // The wait gives the pets time to set out.
        if (unlocked) ShowAll(), WishForWater(), play.Wait(2);
        const std::string when = std::string(shape.name) + (unlocked ? " all" : " early");
        Look(play, when);
        LookAtPanels(play, when);
        if (unlocked) LookBehindButtons(play, when);
      }
    }
    std::cout << Here() << ": " << things << " things in " << looks << " looks\n";
  });
}
// The scene's name becomes the end of the test's name, so a single place can be run with the
// filter Watched.Answers/DogRoom.
INSTANTIATE_TEST_SUITE_P(, Watched,
                         testing::Values("DogRoom", "CatRoom", "BunnyRoom", "MainMap", "BubbleShooter", "FindBunnies", "FindMissingObjects",
                                         "Jumper", "Match2", "Runner", "Sanctuary"),
                         [](const auto& scene) { return std::string(scene.param); });

// Tries the watcher itself, on scenes that are hard to see and on faults that are built on purpose
// and must be told.
class WatcherTest : public WatchedPlaces {
 protected:
  // A line begins with the thing that doesn't answer and names further on what took the finger.
  // Both have to be in the same line.
  static bool Tells(const Watcher& watcher, const std::string& who, const std::string& other) {
    return std::ranges::any_of(watcher.Told(),
                               [&](const std::string& line) { return line.starts_with(who) && line.find(other) != line.npos; });
  }
};

// It lies over the room for days, and has its own season.
TEST_F(WatcherTest, FindsEveryCardOfTheCalendar) {
  Session([&] {
    engine::Driver play({.draw = std::getenv("PETS_FILM") != nullptr, .scene = "CatRoom", .seed = 5, .data = data});
    play.Wait(1.6f);
    play.Tap("Club/Frame/Bar/PlayButton");
    play.Wait(1);
    UnlockAll();
    // The winter calendar needs a day in December, set before the place is entered, which is when
    // the calendar is decided on.
    GameManager::instance->SetNowDateTime(2026, 12, 5);
    for (const Shape& shape : kShapes) {
      engine::Window::Resize(shape.width, 1080);
      Enter(play, Scenes::CatRoom);
      OpenAllGifts();  // without the daily bonus before it
      play.Frames(2);
      // The calendar may have opened by itself on entering, and then it needs no tap.
      if (!play.Find("Calendar/Winter")->IsActive()) play.Tap("HUD/Frame/Calendar");
      EXPECT_TRUE(play.WaitUntil([&] { return play.Find("Calendar/Winter")->IsActive(); }, 5));
      play.Wait(2);
      Look(play, std::string(shape.name) + " calendar");
    }
  });
}

// Some show no more than an ear or their feet.
TEST_F(WatcherTest, FindsWhoeverHidesAtTheFair) {
  Session([&] {
    engine::Driver play({.draw = std::getenv("PETS_FILM") != nullptr, .scene = "FindBunnies", .seed = 5, .data = data});
    play.Wait(1.6f);
    play.Tap("Club/Frame/Bar/PlayButton");
    play.Wait(1);
    // Kept as a number, because every Enter in the loop loads the scene again and with it another
    // level manager.
    const int levels = static_cast<int>(FindBunnies::LevelManager::instance->levels.size());
    for (int level = 0; level < levels; ++level) {
      // The level is read from this stat as the scene loads, so it's written before Enter.
      SavedStats::SetStat(Stats::CURRENT_FIND_BUNNIES_LEVEL, level);
      Enter(play, Scenes::FindBunnies);
      // The camera takes no orders until the opening of the level is over, and moving it to a
      // bunny sooner might be lost.
      play.WaitUntil([] { return !FindBunnies::CameraMovementController::instance->GetBlockInput(); }, 10);
      // One watcher for the whole level: it gathers what it sees from bunny to bunny, and what it
      // has to tell is checked once at the end.
      Watcher watcher(play.Find("Fair/Friends"));
      for (const auto& bunny : FindBunnies::LevelManager::instance->BunniesInLevel()) {
        FindBunnies::CameraMovementController::instance->MoveCameraToBunny(*bunny);
        play.Wait(1.5f);
        watcher.Look();
        EXPECT_TRUE(watcher.HasSeen(bunny->object())) << "level " << level << ": nothing is seen of " << bunny->Name();
      }
      EXPECT_TRUE(watcher.Told().empty()) << "level " << level << ":\n" << watcher;
    }
  });
}

// The wheel's price once paid for taps on the seesaw's marker beside it.
TEST_F(WatcherTest, TellsOfAButtonThatReachesOverItsNeighbour) {
  Session([&] {
    engine::Driver play({.draw = std::getenv("PETS_FILM") != nullptr, .scene = "MainMap", .seed = 5, .data = data});
    play.Wait(1.6f);
    play.Tap("Club/Frame/Bar/PlayButton");
    play.Wait(1);
    UnlockVillage();
    Enter(play, Scenes::MainMap);
    // Clicked directly, without a finger, since only the decor mode behind it matters here.
    play.Find("HUD/Frame/Looks/Decor")->Get<Button>()->Click();
    play.Wait(2);
    Object& buy = *play.Find("Decor Mode/Interface/Frame/Buy");
    buy.SetActive(true);
    play.Frames(2);
    // Button and click bounds both grow to 230 by 230, so that Buy reaches over the marker beside
    // it. This builds the fault that the watcher has to tell.
    buy.Rectangle()->SetSize({230, 230});
    buy.Find("Generated Click Bounds")->Rectangle()->SetSize({230, 230});
    // Markers move with the camera and Buy doesn't, so the seesaw has to be brought into view for
    // the two to meet.
    CameraMovementController::instance->UpdateHorizontalPosition(play.Find("Rides/Seesaw")->Position().x);
    play.Frames(2);
    Watcher watcher;
    watcher.Look();
    EXPECT_TRUE(Tells(watcher, "Decor Mode/Markers/Ride_Marker", "Frame/Buy")) << watcher;
    if (const char* film = std::getenv("PETS_FILM")) play.Picture(std::string(film) + "/buy.png");
  });
}

// Its touch area covers the air between rope and post.
TEST_F(WatcherTest, TellsOfAToyThatCannotBeTakenAgain) {
  Session([&] {
    engine::Driver play({.draw = std::getenv("PETS_FILM") != nullptr, .scene = "CatRoom", .seed = 5, .data = data});
    play.Wait(1.6f);
    play.Tap("Club/Frame/Bar/PlayButton");
    play.Wait(1);
    SavedStats::SetStat(Stats::TUTORIAL_PROGRESS, 100);
    Enter(play, Scenes::CatRoom);
    OpenAllGifts();
    play.Wait(1);
    Object& scratcher = *engine::Scenes::Active().Get<ScratcherController>()->object().Find("Look/Touch");
    auto& area = *scratcher.Get<Collider>();
    // Size and center are changed while the collider is off, so that it comes back with both at
    // once.
    area.SetEnabled(false);
    // The area is 6 wide and 5 high around a center at 2.4, so it reaches from -3 to 3 across and
    // from -0.1 to 4.9 upwards.
    area.size = {6, 5, 0.1f}, area.center = {0, 2.4f, 0};
    area.SetEnabled(true);
    Object* toy = play.Find("Toys/Bubble Machine");
    ASSERT_TRUE(toy);
    // At -2.2 across, the toy lies within the 3 that the area reaches to that side, so a finger on
    // the toy meets the scratcher.
    toy->SetPosition(scratcher.Position() + Vec3(-2.2f, 0, 1));
    CameraMovementController::instance->UpdateHorizontalPosition(scratcher.Position().x);
    play.Wait(1);
    Watcher watcher;
    watcher.LookAround(play);
    if (const char* film = std::getenv("PETS_FILM")) play.Picture(std::string(film) + "/scratcher.png");
    // The toy has to be the one that doesn't answer and the scratcher the one that took the
    // finger. The other way round wouldn't count.
    EXPECT_TRUE(Tells(watcher, "Toys/Bubble Machine", "Scratcher")) << watcher;
  });
}

}  // namespace
