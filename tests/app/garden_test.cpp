// The secret garden: what is sown there can always be harvested, whenever the player leaves, and its parts go round for ever.

#include "engine/draw/window.h"
#include "engine/input/hit.h"
#include "engine/play/driver.h"
#include "game/core/save/data_manager.h"
#include "game/core/save/player_controller.h"
#include "game/core/save/saved_stats.h"
#include "game/core/session/game_manager.h"
#include "game/core/session/scenes_management.h"
#include "game/core/stats.h"
#include "game/core/view/camera_movement_controller.h"
#include "game/pets/pet_data.h"
#include "game/pets/pet_types.h"
#include "game/sanctuary/companions/sanctuary_companion_controller.h"
#include "game/sanctuary/garden/gathering.h"
#include "game/sanctuary/garden/planting_spot.h"
#include "game/sanctuary/garden/room_modules.h"
#include "game/sanctuary/garden/sanctuary_manager.h"
#include "game/sanctuary/pets/sanctuary_pet.h"
#include "support/session.h"

using Sanctuary::SanctuaryTutorial;

namespace {

// Each test builds its own Driver from Options, steers the game through scene paths as a finger
// would, and then compares saved data or what is visible. The folder belongs to the fixture and
// not to the Driver, so a second Driver within one test goes on from what the first one saved.
class Garden : public testing::Test {
 protected:
  const TemporaryFolder data{"garden"};

  // The seed is fixed so that one run can be compared with the next. Drawing is switched on only
  // when PETS_FILM is set, since only then are pictures written.
  engine::ProgramOptions Options() const {
    return {.draw = std::getenv("PETS_FILM") != nullptr, .scene = "Sanctuary", .seed = 5, .data = data};
  }
  // An ASSERT in here leaves only this function and not the test that called it. A game that stays
  // paused therefore shows up as this failure first and then as others that follow from it.
  static void BeginToPlay(engine::Driver& play) {
    play.Wait(1.6f);
    play.Tap("Club/Frame/Bar/PlayButton");
    ASSERT_TRUE(play.WaitUntil([] { return !GameManager::instance->IsGamePaused(); }, 3));
    play.Wait(0.5f);
  }
  // The counter is shared by the tests that run in one process, so the number in front keeps their
  // pictures in the order they were taken. PETS_FILM holds the folder they go to; without it
  // nothing is written and the counter stands still.
  static void Picture(engine::Driver& play, const std::string& name) {
    static int n = 0;
    if (const char* film = std::getenv("PETS_FILM")) play.Picture(engine::Format("{0}/{1:00}-{2}.png", film, ++n, name));
  }
  // The place is given in the object's own coordinates and goes through world space to the screen.
  // The point holds for this moment only and must be asked for again once the camera or the object
  // has moved. The path has to exist, for the result of Find is used unchecked.
  static Vec2 OnScreen(engine::Driver& play, const std::string& object, Vec3 place = {0, 0, 0}) {
    return Vec2(Camera::Main()->WorldToScreen(play.Find(object)->ToWorld(place)));
  }
  // Looks at the parents too: an active object under a hidden panel counts as not shown.
  static bool IsShown(engine::Driver& play, const std::string& object) { return play.Find(object)->IsActiveInHierarchy(); }
  static int Radishes() { return SanctuaryDataController::instance->GetPlantsAmount(PlantEnum::Radish); }
  static SanctuaryTutorial Step() { return static_cast<SanctuaryTutorial>(SavedStats::GetStat(Stats::SANCTUARY_TUTORIAL_PROGRESS, 5)); }
  static Sanctuary::PlantingSpot& Bed(engine::Driver& play) { return *play.Find("Beds/2")->Get<Sanctuary::PlantingSpot>(); }
  // What the lesson wants next, as a child does it that follows the hand.
  static void DoNext(engine::Driver& play) {
    // One call makes one tap at most, so steps that begin with a panel need two calls: in BuySeeds
    // the first opens the shop by the bed, the next one buys the radish. Callers repeat it with a
    // pause in between and judge by the saved progress whether anything came of it.
    switch (Step()) {
      case SanctuaryTutorial::BuySeeds:
        if (!IsShown(play, "Seed Shop/Panel")) TapBed(play, "Beds/2");
        else play.Tap("Seed Shop/Panel/Cards/Radish");
        break;
      case SanctuaryTutorial::GatherPlant: TapBed(play, "Beds/2"); break;
      case SanctuaryTutorial::ChooseEgg:
        if (!IsShown(play, "Recipes/Panel")) play.TapAt(OnScreen(play, "Machine/Stage/Hint"));
        else play.Tap("Recipes/Panel/Cards/frog1");
        break;
      case SanctuaryTutorial::HatchEgg: play.TapAt(OnScreen(play, "Machine/Stage/1", {0, 0.8f, 0})); break;
      case SanctuaryTutorial::ChooseCompanion: play.Tap("Wardrobe/Interface/Frame/Tray/Friends/Cards/Frog1"); break;
      case SanctuaryTutorial::FinishTutorial: break;
    }
  }
  // Changes saved values only. The scene that is already running was built before them, so whoever
  // calls this has to reload it afterwards.
  static void BeginTheLesson() {
    SavedStats::SetStat(Stats::SANCTUARY_PANEL_SHOWN, 1);
    SavedStats::SetStat(Stats::SANCTUARY_TUTORIAL_PROGRESS, 0);
    SavedStats::SetStat(std::string("retriever_") + Stats::HATCH_CONFIRMED, 1);
    DataManager::SaveData(PetTypes::RecordKey("retriever"), PetData());
  }
  static void TapBed(engine::Driver& play, const std::string& bed) { play.TapAt(OnScreen(play, bed)); }
};

}  // namespace

TEST_F(Garden, ASeedBecomesAVegetableWithToolsOnTheBed) {
  engine::Driver play(Options());
  BeginToPlay(play);
  Picture(play, "garden");
  // The balance is read after the 100 coins have come in, so the price check below holds whatever
  // the player began with.
  PlayerController::instance->IncreaseMoney(100, false);
  const int coins = PlayerController::player->GetMoney();
  TapBed(play, "Beds/3");
  ASSERT_TRUE(IsShown(play, "Seed Shop/Panel"));
  play.Wait(1);
  Picture(play, "shop");
  play.Tap("Seed Shop/Panel/Cards/Corn");
  EXPECT_EQ(PlayerController::player->GetMoney(), coins - 5);
  EXPECT_FALSE(IsShown(play, "Seed Shop/Panel"));
  // The shovel comes twice, before the seeds and after them. Each round waits until the bed shows
  // the next tool, and that is how the test sees that the one before has done its work.
  for (const char* tool : {"Shovel", "Seeds", "Shovel", "Can"}) {
    const std::string handle = "Beds/3/Look/" + std::string(tool);
    ASSERT_TRUE(play.WaitUntil([&] { return IsShown(play, handle); }, 5)) << tool;
    Picture(play, tool);
    // The tool is grasped a little below its origin. Both moves count from this same point: the
    // first small one takes it up, the second carries it 120 by 190 away, where it is held for 0.4
    // seconds to work before it is let go.
    const Vec2 from = OnScreen(play, handle, {0, -0.6f, 0});
    play.Press(from);
    play.MoveTo(from + Vec2(-30, -20));
    play.Frames(2);
    Picture(play, "held");
    play.MoveTo(from + Vec2(-120, -190));
    play.Wait(0.4f);
    Picture(play, "works");
    play.Release();
    play.Wait(0.4f);
    Picture(play, "works-on");
  }
  ASSERT_TRUE(play.WaitUntil([&] { return IsShown(play, "Beds/3/Timer"); }, 8));
  play.Wait(2);
  Picture(play, "grows");
  // The plant can be seen some time before the harvest is tried, so it gets 6 more seconds after
  // it has appeared.
  ASSERT_TRUE(play.WaitUntil([&] { return IsShown(play, "Beds/3/Look/Plant"); }, 20));
  play.Wait(6);
  Picture(play, "ripe");
  TapBed(play, "Beds/3");
  play.Wait(1);
  Picture(play, "harvest");
  play.Wait(2);
  EXPECT_EQ(SanctuaryDataController::instance->GetPlantsAmount(PlantEnum::Corn), 1);
  Picture(play, "again");
  // The same tap that harvested a moment ago now opens the shop, which shows that the bed is empty
  // again.
  TapBed(play, "Beds/3");
  EXPECT_TRUE(IsShown(play, "Seed Shop/Panel"));
  EXPECT_TRUE(play.WaitUntil([&] { return !IsShown(play, "HUD/Frame/Tray"); }, 2));
}

TEST_F(Garden, SeedsForARecipeAreSownBesideIt) {
  engine::Driver play(Options());
  BeginToPlay(play);
  PlayerController::instance->IncreaseMoney(100, false);
  const int coins = PlayerController::player->GetMoney();
  // Buying names no bed; the list states the order in which they are expected to fill. The panel
  // closes after each purchase, so every round has to open it anew.
  for (const char* bed : {"Beds/1", "Beds/2", "Beds/3", "Beds/4"}) {
    play.Tap("HUD/Frame/Recipes");
    play.Wait(1);
    Picture(play, "seeds-beside-recipes");
    play.Tap("Recipes/Panel/Seeds/Peas/Bag");
    play.Wait(1);
    EXPECT_FALSE(IsShown(play, "Recipes/Panel"));
    EXPECT_TRUE(play.Find(bed)->Get<Sanctuary::PlantingSpot>()->HasPlant()) << bed;
  }
  // Four bags at 5 coins each make 20.
  EXPECT_EQ(PlayerController::player->GetMoney(), coins - 4 * 5);
  play.Tap("HUD/Frame/Recipes");
  play.Wait(1);
  Picture(play, "no-bed-is-empty");
  // With the four beds taken there is nowhere left to sow, so the bag must be gone and not sell a
  // seed for nothing.
  EXPECT_FALSE(IsShown(play, "Recipes/Panel/Seeds/Peas/Bag"));
}

TEST_F(Garden, TheLessonLeadsFromTheFirstSeedToTheFirstFriend) {
  engine::Driver play(Options());
  BeginTheLesson();
  ScenesManagement::instance->ReloadCurrentScene();
  play.Wait(1);
  BeginToPlay(play);
  // Starts with a step that the lesson doesn't begin with, so the first round already sees a
  // change and takes its picture.
  SanctuaryTutorial shown = SanctuaryTutorial::FinishTutorial;
  // A round waits twice for half a second, which gives the lesson about two minutes. The loop also
  // ends when they are over, so only the check after it tells success from running out of time.
  for (int second = 0; second < 120 && !Sanctuary::SanctuaryManager::IsTutorialFinished(); ++second) {
    // The exchange hands back the step of the round before while it stores the present one, so
    // this picture is taken only when the two differ.
    if (std::exchange(shown, Step()) != Step()) Picture(play, EnumName(Step()));
    DoNext(play);
    play.Wait(0.5f);
    Picture(play, "lesson");
    play.Wait(0.5f);
  }
  EXPECT_TRUE(Sanctuary::SanctuaryManager::IsTutorialFinished());
  play.Wait(8);
  Picture(play, "free");
  EXPECT_TRUE(CameraMovementController::CanMove());
  for (const char* free : {"HUD/Frame/Seeds", "HUD/Frame/Recipes", "HUD/Frame/Wardrobe"})
    EXPECT_TRUE(play.Find(free)->Get<engine::Button>()->interactable) << free;
  EXPECT_TRUE(IsShown(play, "HUD/Frame/Next"));
}

// The program ends after every step and begins anew: nothing is lost, nobody is locked in.
TEST_F(Garden, TheLessonEndsWhoeverLeavesInBetween) {
  // A fingerprint of the saved progress. Any difference counts, also one within a step of the
  // lesson, such as a bed that has come to its next planting sequence.
  const auto held = [] {
    const SanctuaryData& data = SanctuaryDataController::instance->GetSanctuaryData();
    std::string all = EnumName(Step());
    for (const auto& bed : data.plantingSpotsData) all += EnumName(bed.seedName) + EnumName(bed.lastPlantingSequence);
    for (const auto& basket : data.basketsData) all += EnumName(basket.companion);
    return all + std::to_string(Radishes()) + std::to_string(data.companionsData.size());
  };
  const std::filesystem::path over = std::filesystem::path(data) / "over";
  int sessions = 0;
  // The end is told by a folder on disk that the loop looks for before each session; nothing
  // relies on the body changing a captured variable. If the eighth session finishes the lesson,
  // the count is 8 when the loop stops.
  for (; sessions < 40 && !std::filesystem::exists(over); ++sessions)
    Session([&] {
      engine::Driver play(Options());
      // Only the first session sets the lesson back. Done again later, it would wipe out the very
      // progress that has to survive.
      if (sessions == 0) {
        BeginTheLesson();
        ScenesManagement::instance->ReloadCurrentScene();
        play.Wait(1);
      }
      BeginToPlay(play);
      // Taken after loading, so that what the game restores by itself at the start isn't mistaken
      // for progress.
      const std::string before = held();
      for (int second = 0; second < 60 && held() == before; ++second) {
        DoNext(play);
        play.Wait(1);
      }
      EXPECT_NE(held(), before) << "nothing goes on";
      // The first session ends 3 seconds after the change, the eleventh 0.4 * 10 + 3 = 7 seconds
      // after it, so the game is cut off at different moments of whatever follows.
      play.Wait(0.4f * static_cast<float>(sessions));  // and leaves now sooner, now later
      play.Wait(3);                                    // a harvest that is left at once is done again
      if (Sanctuary::SanctuaryManager::IsTutorialFinished()) std::filesystem::create_directory(over);
    });
  EXPECT_LT(sessions, 40);
  // Fewer than four sessions would mean that the lesson was hardly interrupted, and the test would
  // prove little.
  EXPECT_GT(sessions, 3);
  Session([&] {  // and the next day all is free
    engine::Driver play(Options());
    BeginToPlay(play);
    EXPECT_TRUE(CameraMovementController::CanMove());
    EXPECT_TRUE(IsShown(play, "HUD/Frame/Next"));
    EXPECT_TRUE(play.Find("HUD/Frame/Recipes")->Get<engine::Button>()->interactable);
  });
}

TEST_F(Garden, GoesRoundForEverAndTakesItsFriendsAlong) {
  engine::Driver play(Options());
  SanctuaryDataController::instance->UnlockAllCompanions();
  ScenesManagement::instance->ReloadCurrentScene();
  play.Wait(1);
  BeginToPlay(play);
  play.Wait(1);
  // The ring and the friends are fetched only after the reload, so they belong to the scene that
  // is played from here on.
  const auto& ring = *Sanctuary::RoomModules::instance;
  const auto friends = engine::Scenes::Active().GetAll<Companion::SanctuaryCompanionController>();
  EXPECT_GT(friends.size(), 3u);
  const auto count = [] { return engine::Scenes::Active().GetAll<engine::Component>(true).size(); };
  // Taps once for each part, which makes one full round. After every tap another part must be
  // current and the camera must have reached its x within 0.65 seconds.
  const auto round = [&](int step) {
    for (std::size_t part = 0; part < ring.modules.size(); ++part) {
      const Object* before = &ring.CurrentModule()->object();
      play.Tap(step > 0 ? "HUD/Frame/Next" : "HUD/Frame/Previous");
      play.Wait(0.65f);
      EXPECT_NE(&ring.CurrentModule()->object(), before);
      EXPECT_NEAR(ring.CurrentModule()->object().Position().x, CameraMovementController::instance->GetCurrentPosition().x, 0.1f);
      Picture(play, "part");
    }
  };
  // This round isn't measured: whatever is made once on the way belongs to the numbers taken next.
  round(1);
  const std::size_t objects = count();
  const int tweens = engine::Tweens::RunningCount();
  // The tenth and the twentieth round go backwards, the other 23 forwards. One object left over in
  // each round would make 25 and break the limit of 20, while things that come and go have room.
  for (int i = 0; i < 25; ++i) round(i % 10 == 9 ? -1 : 1);
  EXPECT_LE(count(), objects + 20);
  EXPECT_LE(engine::Tweens::RunningCount(), tweens + 20);
  for (const auto* one : friends) {
    const Sanctuary::Module* home = nullptr;
    // Climbs from the friend towards the root and stops at the nearest Module. Without one the
    // test ends, because the home's position is read next.
    for (const Object* above = &one->object(); above && !home; above = above->Parent()) home = above->Get<Sanctuary::Module>();
    ASSERT_TRUE(home) << one->Name();
    EXPECT_NEAR(one->animControl->object().Position().x, home->object().Position().x, 12) << one->Name() << " was left behind";
  }
}

TEST_F(Garden, FriendsOnTheGroundNeverRestInEachOther) {
  engine::Driver play(Options());
  SanctuaryDataController::instance->UnlockAllCompanions();
  ScenesManagement::instance->ReloadCurrentScene();
  play.Wait(1);
  BeginToPlay(play);
  auto friends = engine::Scenes::Active().GetAll<Companion::SanctuaryCompanionController>();
  // The rule holds on the ground only, so those that fly are taken out. The check after it makes
  // sure that enough are left for the test to mean something.
  std::erase_if(friends, [](const auto* one) { return one->Flies(); });
  ASSERT_GT(friends.size(), 3u);
  for (int second = 0; second < 180; ++second) {
    play.Wait(1);
    for (const auto* one : friends)
      for (const auto* other : friends) {
        // Only two that both idle are compared, for one that walks may pass another. A friend must
        // not be compared with itself, since that distance is 0.
        if (one == other || !one->IsState({PetTypes::State::Idling}) || !other->IsState({PetTypes::State::Idling})) continue;
        ASSERT_GT(std::abs(one->Position().x - other->Position().x), 0.8f) << one->Name() << " and " << other->Name();
      }
  }
}

TEST_F(Garden, PetsDressUpAndChooseTheirFriends) {
  engine::Driver play(Options());
  BeginToPlay(play);
  for (const char* breed : {"retriever", "dalmatian", "orangeCat", "greyBunny"}) {
    SavedStats::SetStat(std::string(breed) + "_" + Stats::HATCH_CONFIRMED, 1);
    DataManager::SaveData(PetTypes::RecordKey(breed), PetData());
  }
  PlayerController::player->AddPurchasedItem("dalmatian");
  PlayerController::player->AddPurchasedItem("CatsRoom");
  PlayerController::player->AddPurchasedItem("BunniesRoom");
  SavedStats::SetStat(Stats::SANCTUARY_PANEL_SHOWN, 1);
  // Puts the player right before the choice instead of playing up to it: basket 1 is asked for,
  // given the frog's recipe and hatched, in this order, and the reload then builds the scene from
  // what was saved.
  SavedStats::SetStat(Stats::SANCTUARY_TUTORIAL_PROGRESS, static_cast<int>(SanctuaryTutorial::ChooseCompanion));
  SanctuaryDataController::instance->GetUnlockedBasketInfo(1);
  RecipeInfoSO recipe;
  recipe.Breed = CompanionBreed::Frog1;
  SanctuaryDataController::instance->Incubated(1, recipe);
  SanctuaryDataController::instance->HatchedEgg(1);
  ScenesManagement::instance->ReloadCurrentScene();
  play.Wait(1);
  BeginToPlay(play);
  play.Wait(1);
  Picture(play, "wardrobe");
  for (const char* first : {"retriever", "orangeCat", "greyBunny"})  // nobody ever bought them
    EXPECT_TRUE(IsShown(play, std::string("Wardrobe Corner/Pets/") + first)) << first;
  play.Tap("Wardrobe/Interface/Frame/Tray/Friends/Cards/Frog1");
  for (int i = 0; i < 12; ++i) {
    play.Wait(0.5f);
    Picture(play, "joy");
  }
  EXPECT_TRUE(Sanctuary::SanctuaryManager::IsTutorialFinished());
  // At 4 to 3 the window is narrower than the 16 to 9 restored below, so the interface has less
  // room beside the friend. The frames let the layout follow.
  engine::Window::Resize(1440, 1080);
  play.Frames(5);
  // The cast gives null when nothing is attached as well as when the companion is of another kind;
  // the ASSERT stops the test before its position is read.
  const auto* frog = dynamic_cast<Companion::PetCompanionController*>(
      play.Find("Wardrobe Corner/Pets/retriever")->Get<SanctuaryPet>()->GetAttachedCompanion());
  ASSERT_TRUE(frog);
  for (const float height : {0.2f, 0.8f})
    EXPECT_FALSE(engine::HitInterface(Vec2(Camera::Main()->WorldToScreen(frog->Position() + Vec3(0, height, 0)))).object)
        << "buttons hide the friend on a tablet";
  engine::Window::Resize(1920, 1080);
  play.Frames(5);
  play.Tap("Wardrobe/Interface/Frame/Tabs/Pets");
  play.Wait(0.5f);
  play.Tap("Wardrobe/Interface/Frame/Tray/Pets/Cards/dalmatian");
  play.Wait(0.5f);
  Picture(play, "next");
  play.Wait(1.5f);
  Picture(play, "next");
  // Going on to the next part must put the wardrobe's interface away, and its button must bring it
  // back from there.
  play.Tap("HUD/Frame/Next");
  ASSERT_TRUE(play.WaitUntil([&] { return !IsShown(play, "Wardrobe/Interface/Frame"); }, 3));
  play.Wait(1);
  play.Tap("HUD/Frame/Wardrobe");
  EXPECT_TRUE(play.WaitUntil([&] { return IsShown(play, "Wardrobe/Interface/Frame"); }, 3));
  play.Wait(1);
  Picture(play, "back");
}
