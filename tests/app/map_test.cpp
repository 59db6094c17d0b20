// The village on the map: houses are bought, built and entered, whatever happens in between; pets and the raccoon get on with each other.

#include "engine/draw/window.h"
#include "engine/play/driver.h"
#include "engine/skeleton/data.h"
#include "game/core/save/data_manager.h"
#include "game/core/save/player_controller.h"
#include "game/core/save/saved_stats.h"
#include "game/core/session/game_manager.h"
#include "game/core/session/scenes_management.h"
#include "game/core/skeleton/animations_controller.h"
#include "game/core/stats.h"
#include "game/core/view/camera_movement_controller.h"
#include "game/economy/confetti_controller.h"
#include "game/economy/confetti_handler.h"
#include "game/pets/pet_data.h"
#include "game/world/map/activity_object_handler.h"
#include "game/world/map/map_manager.h"
#include "game/world/map/map_pet_behaviour.h"
#include "game/world/map/racoon_behaviour.h"
#include "game/world/map/room_handler.h"
#include "support/session.h"

using State = PetTypes::State;

namespace {

// Plays the map as a child would and checks houses, rides, pets, raccoon and camera. A test
// usually starts a Driver, gets past the start screen with BeginToPlay, writes progress with
// HatchPets, BuildAll or the player's money, and calls ComeBack, because the map takes up that
// progress when it is loaded. Objects are then found by their path and tapped by path or at a
// screen point worked out from their place in the world, so the camera has to be moved there
// first.
class Map : public testing::Test {
 protected:
  // Shared by all sessions of one test, which is how a game that was quit finds its saves when it
  // is started again.
  const TemporaryFolder data{"map"};

  // The seed is fixed, so that the pets' random choices can be repeated. Pictures are drawn only
  // if PETS_FILM is set.
  engine::ProgramOptions Options(unsigned seed = 5) const {
    return {.draw = std::getenv("PETS_FILM") != nullptr, .scene = "MainMap", .seed = seed, .data = data};
  }
  // Waits up to 10 seconds for the scene and reports the outcome, so the caller has to check the
  // result.
  static bool IsIn(engine::Driver& play, const char* scene) {
    return play.WaitUntil([&] { return engine::Scenes::Active().Name() == scene; }, 10);
  }
  // The game stays paused behind the start screen until the play button is tapped. The first wait
  // gives that button time to be there.
  static void BeginToPlay(engine::Driver& play) {
    play.Wait(1.6f);
    play.Tap("Club/Frame/Bar/PlayButton");
    ASSERT_TRUE(play.WaitUntil([] { return !GameManager::instance->IsGamePaused(); }, 3));
    play.Wait(0.5f);
  }
  // The map anew, as after a visit elsewhere.
  static void ComeBack(engine::Driver& play) {
    ScenesManagement::instance->LoadScene(Scenes::MainMap, false);
    play.Wait(1);
  }
  // Takes the first breeds in the order of the enum, so count mustn't exceed their number. Those
  // at odd places become adults, the others stay children: with 4, numbers 1 and 3 are grown up.
  static void HatchPets(int count) {
    for (int i = 0; i < count; ++i) {
      const std::string breed = EnumName(static_cast<PetTypes::Breed>(i));
      DataManager::SaveData(PetTypes::RecordKey(breed), PetData());
      SavedStats::SetStat(breed + "_" + Stats::PREVIOUSLY_HATCHED, 1);
      SavedStats::SetStat(breed + "_" + Stats::ADULT_TRANSITION_CONFIRMED, i % 2);
    }
  }
  // Buys, unlocks with no building time and marks as built, for each house and ride in the list.
  // The dogs' house isn't in it: tests tap its building in a new game too.
  static void BuildAll() {
    for (MapObjectEnum one : {MapObjectEnum::CatsRoom, MapObjectEnum::BunniesRoom, MapObjectEnum::TreeSlide, MapObjectEnum::Seesaw,
                              MapObjectEnum::FerrisWheel}) {
      PlayerController::player->AddPurchasedItem(EnumName(one));
      PlayerController::player->UnlockObject(one, 0);
      PlayerController::player->SetMapObjectToBuilt(one);
    }
  }
  // Moves the camera sideways to the object and lets two frames pass, so that screen points worked
  // out afterwards fit the new view.
  static void LookAt(engine::Driver& play, const char* object) {
    CameraMovementController::instance->UpdateHorizontalPosition(play.Find(object)->Position().x);
    play.Frames(2);
  }
  // Hands the name back by reference, so compare it before the map is loaded again.
  static const std::string& SkinOf(engine::Driver& play, const char* thing) {
    return play.Find(thing)->Get<engine::WorldSkeleton>()->Pose().SkinName();
  }
  static void Picture(engine::Driver& play, const std::string& name) {
    // Counts through all tests of one run, so the files sort in the order in which they were
    // taken, and two pictures of the same name don't overwrite each other.
    static int n = 0;
    if (const char* film = std::getenv("PETS_FILM")) play.Picture(engine::Format("{0}/{1:00}-{2}.png", film, ++n, name));
  }
  // An object that isn't found counts as hidden, and so does one whose parent is switched off.
  static bool IsShown(engine::Driver& play, const char* object) {
    const Object* found = play.Find(object);
    return found && found->IsActiveInHierarchy();
  }
};

}  // namespace

// Three sessions share one folder: the house is bought in the first, finished with the hammer in
// the second and entered in the third. Each ends right after its step, so the next one has just
// the save to go by.
TEST_F(Map, AHouseIsBuiltStepByStepThoughTheGameIsQuitAfterEach) {
  Session([&] {
    engine::Driver play(Options());
    BeginToPlay(play);
    HatchPets(2);
    PlayerController::player->IncreaseMoneyBy(1000);
    ComeBack(play);
    LookAt(play, "Houses/Cats");
    const int before = PlayerController::player->GetMoney();
    play.Tap("Houses/Cats/Work/Site/Button");
    play.Wait(1);
    EXPECT_TRUE(IsShown(play, "Popups/Cats"));
    play.Tap("Popups/Cats/Buy");
    play.Frames(2);
    EXPECT_LT(PlayerController::player->GetMoney(), before);
    // Paying starts the work; the house counts as built only after the hammer.
    EXPECT_FALSE(PlayerController::instance->IsMapObjectBuilt(MapObjectEnum::CatsRoom));
  });
  Session([&] {  // in another century
    engine::Driver play(Options());
    BeginToPlay(play);
    // The last save seems to lie in the future and the building time is huge, as when the clock
    // has been set back since. The hammer must still appear within 2 seconds, or the child would
    // wait for years.
    SavedStats::SetStringStat(PlayerController::MAP_SAVE_DATE_KEY, "01/01/2099 00:00:00");
    PlayerController::player->SetBuildTime(MapObjectEnum::CatsRoom, 1e9f);
    ComeBack(play);
    LookAt(play, "Houses/Cats");
    EXPECT_FALSE(IsShown(play, "Popups/Cats"));
    EXPECT_TRUE(IsShown(play, "Houses/Cats/Work/Site"));
    ASSERT_TRUE(play.WaitUntil([&] { return IsShown(play, "Houses/Cats/Work/Hammer"); }, 2));
    play.Wait(3);
    play.Tap("Houses/Cats/Work/Hammer");
    // Just one frame after the tap the game is quit, so the house has to be saved as built at the
    // tap and not at the end of some animation.
    play.Frames(1);
  });
  Session([&] {
    engine::Driver play(Options());
    BeginToPlay(play);
    LookAt(play, "Houses/Cats");
    EXPECT_TRUE(IsShown(play, "Houses/Cats/Building"));
    for (const char* gone : {"Houses/Cats/Work/Site", "Houses/Cats/Work/Hammer", "Houses/Cats/Work/Timer"})
      EXPECT_FALSE(IsShown(play, gone)) << gone;
    play.Tap("Houses/Cats/Building/Look/Button");
    // The first tap has already chosen the cats' house, so this second one mustn't change where
    // the child arrives.
    play.Tap("Houses/Dogs/Building/Look/Button");  // too late
    EXPECT_TRUE(IsIn(play, "CatRoom"));
  });
}

TEST_F(Map, AHandBeckonsToAHouseWhileTheCoinsReach) {
  Session([&] {
    engine::Driver play(Options());
    BeginToPlay(play);
    HatchPets(1);
    ComeBack(play);
    // Looked up after ComeBack, as the objects of the earlier map are gone with it.
    const Object& hand = *play.Find("Houses/Cats/Work/Hand");
    EXPECT_FALSE(hand.IsActive());
    // The hand answers to the change of money itself, since no frame passes before the checks.
    // With 80 more coins it shows, and with 30 of them spent it goes, so what it beckons to costs
    // more than the 50 that are left over.
    PlayerController::instance->PerformMoneyAddition(80);  // from the trash, say
    EXPECT_TRUE(hand.IsActive());
    EXPECT_TRUE(PlayerController::instance->PerformPurchase(30));  // for a cannon
    EXPECT_FALSE(hand.IsActive());
  });
}

TEST_F(Map, ShowsWhoHasHatchedAndIsAwake) {
  Session([&] {
    engine::Driver play(Options());
    BeginToPlay(play);
    // Four pets have hatched, and the saves below put one to bed and one to sleep. The cockapoo
    // has a record but no hatched stat. So five are unlocked, yet only the retriever and the
    // pomeranian walk about.
    HatchPets(4);
    PetData dressed;
    dressed.attachments = {"hat-1"};
    DataManager::SaveData("retriever_Data", dressed);
    PetData inBed = dressed;
    inBed.bedPositionIndex = 2;
    DataManager::SaveData("dalmatian_Data", inBed);
    PetData asleep = dressed;
    asleep.sleepTime = 1e6f;
    DataManager::SaveData("bernese_Data", asleep);
    DataManager::SaveData("cockapoo_Data", PetData());  // still an egg
    ComeBack(play);
    const auto pets = MapManager::instance->GetActivePetsList();
    std::vector<std::string> names;
    for (const MapPetBehaviour* pet : pets) names.push_back(pet->Name());
    EXPECT_EQ(names, (std::vector<std::string>{"retriever", "pomeranian"}));
    EXPECT_EQ(MapManager::instance->GetUnlockedPetsCount(), 5);
    // The stages come from HatchPets: the retriever is at an even place and the pomeranian at an
    // odd one.
    EXPECT_EQ(pets.at(0)->stage, PetTypes::Stage::Child) << "nobody has celebrated yet";
    EXPECT_EQ(pets.at(1)->stage, PetTypes::Stage::Adult);
    const float middle = Camera::Main()->object().Position().x;
    for (MapPetBehaviour* pet : pets) pet->SetPosition({middle, 0, 4});  // whoever is seen outside doesn't come to the door
    play.Tap("Houses/Dogs/Building/Look/Button");
    play.Wait(0.3f);
    engine::WorldSkeleton& comes = *play.Find("Houses/Dogs/Building/Resident/Pet")->Get<engine::WorldSkeleton>();
    EXPECT_TRUE(comes.IsEnabled());
    // Whoever comes to the door must be one of the two at home, and in its own stage. Which of
    // them it is stays open.
    EXPECT_TRUE(comes.Pose().SkinName().starts_with("dalmatianAdult") || comes.Pose().SkinName().starts_with("berneseChild"))
        << comes.Pose().SkinName() << " is at home";
    // One replaced part stands for the one attachment that was saved.
    EXPECT_EQ(comes.Pose().Skin()->replaced.size(), 1u) << "came to the door without its hat";
  });
}

// In a new game the door still opens at a tap, but the pet's skeleton behind it stays switched
// off, as there is nobody to show.
TEST_F(Map, NobodyLooksOutBeforeTheFirstEggHasHatched) {
  Session([&] {
    engine::Driver play(Options());
    BeginToPlay(play);
    play.Tap("Houses/Dogs/Building/Look/Button");
    play.Wait(0.3f);
    EXPECT_TRUE(IsShown(play, "Houses/Dogs/Building/Resident"));
    EXPECT_FALSE(play.Find("Houses/Dogs/Building/Resident/Pet")->Get<engine::WorldSkeleton>()->IsEnabled());
  });
}

TEST_F(Map, RidesAreSeenThoughEverybodyIsThere) {
  Session([&] {
    engine::Driver play(Options());
    BeginToPlay(play);
    HatchPets(static_cast<int>(engine::EnumEntries<PetTypes::Breed>().size()));
    BuildAll();
    ComeBack(play);
    // Gives the pets time to spread out before they are counted.
    play.Wait(10);
    int stand = 0, hide = 0;
    for (int second = 0; second < 60; ++second) {
      play.Wait(1);
      for (const MapPetBehaviour* pet : MapManager::instance->GetActivePetsList()) {
        if (pet->GetCurrentState() != State::Idling) continue;
        ++stand;
        for (const auto& ride : MapManager::instance->actionObjects) {
          const Vec3 way = ride->object().Position() - pet->Position();
          // Counts a resting pet that stands in front of a ride: less than 1.5 units to its side
          // and up to 3 nearer to the viewer, as a smaller z is in front. A pet before two rides
          // counts twice.
          hide += std::abs(way.x) < 1.5f && way.z > 0 && way.z < 3;
        }
      }
    }
    // Without enough resting pets the share below would say nothing. With 400 rests, fewer than 20
    // may hide a ride.
    EXPECT_GT(stand, 200) << "nobody rests";
    EXPECT_LT(hide, stand / 20);
  });
}

TEST_F(Map, TheGardenGateRattlesUntilTheGardenWasIntroduced) {
  engine::Driver play(Options());
  BeginToPlay(play);
  LookAt(play, "Surprises/Garden Gate");
  auto& gate = *play.Find("Surprises/Garden Gate/Look")->Get<AnimationsController>();
  // Aims 2 units above the foot of the gate and works the point out anew at each tap, as it
  // depends on the camera.
  const auto tap = [&] {
    play.TapAt(Vec2(Camera::Main()->WorldToScreen(play.Find("Surprises/Garden Gate/Look")->ToWorld({0, 2, 0}))));
    play.Wait(0.2f);
  };
  Picture(play, "gate");
  EXPECT_FALSE(play.Find("Surprises/Garden Gate/Way In")->IsActive());
  tap();
  EXPECT_EQ(gate.GetCurrentAnimationName(0), "click");
  Picture(play, "gate-shut");
  // The click runs out and the gate is back at rest, still on the map: a shut gate leads nowhere.
  play.Wait(2);
  EXPECT_EQ(gate.GetCurrentAnimationName(0), "idle");
  EXPECT_EQ(engine::Scenes::Active().Name(), "MainMap");
  // The map isn't loaded again here, so the gate has to look at this stat when it is tapped.
  SavedStats::SetStat(Stats::SANCTUARY_PANEL_SHOWN, 1);
  tap();
  EXPECT_EQ(gate.GetCurrentAnimationName(0), "doorOpen");
  Picture(play, "gate-opens");
  play.Wait(0.4f);
  Picture(play, "gate-open");
  EXPECT_TRUE(IsIn(play, "Sanctuary"));
  play.Wait(1);
  Picture(play, "garden");
  ScenesManagement::instance->LoadScene("MainMap");
  EXPECT_TRUE(IsIn(play, "MainMap"));
  play.Wait(3);
  // Back on the map, the way in that was switched off at the start is lit.
  EXPECT_TRUE(play.Find("Surprises/Garden Gate/Way In/Lights")->IsActiveInHierarchy());
  LookAt(play, "Surprises/Garden Gate");
  play.Wait(3);
  Picture(play, "gate-lit");
}

TEST_F(Map, EverybodyRidesTheSeesawAndFindsAPlaceToRest) {
  Session([&] {
    engine::Driver play(Options());
    BeginToPlay(play);
    const auto breeds = static_cast<int>(engine::EnumEntries<PetTypes::Breed>().size());
    HatchPets(breeds);
    // HatchPets leaves every second pet a child; here all of them are made adults.
    for (int i = 0; i < breeds; ++i)
      SavedStats::SetStat(EnumName(static_cast<PetTypes::Breed>(i)) + "_" + Stats::ADULT_TRANSITION_CONFIRMED, 1);
    BuildAll();
    ComeBack(play);
    const auto pets = MapManager::instance->GetActivePetsList();
    std::vector<int> rides(pets.size());  // seconds
    constexpr int kSeconds = 300;
    int rests = 0;
    for (int second = 0; second < kSeconds; ++second) {
      play.Wait(1);
      for (std::size_t i = 0; i < pets.size(); ++i) {
        // Looks in once a second, so each hit stands for about a second of riding.
        rides[i] += pets[i]->GetCurrentState() == State::Seesaw;
        rests += pets[i]->GetCurrentState() == State::Idling;
      }
    }
    // No single pet may spend 150 or more of the 300 seconds on the seesaw.
    EXPECT_LT(*std::max_element(rides.begin(), rides.end()), kSeconds / 2) << "somebody lives there";
    // The share of all looks at all pets: with 20 pets there would be 6000, and more than 2100 of
    // them would have to find a pet at rest.
    EXPECT_GT(static_cast<float>(rests) / static_cast<float>(kSeconds * breeds), 0.35f) << "they walk from one full place to the next";
  });
}

// Minutes with everybody, picked up and put down at random: all go on walking, on the ground.
TEST_F(Map, NobodyGetsStuckOrFloats) {
  Session([&] {
    engine::Driver play(Options(11));
    BeginToPlay(play);
    HatchPets(23);
    SavedStats::SetStat(Stats::DOGS_ROOM_ENTER_TIMES, 1);
    BuildAll();
    ComeBack(play);
    const auto pets = MapManager::instance->GetActivePetsList();
    ASSERT_EQ(pets.size(), 23u);
    std::vector<Vec3> before(pets.size());
    std::vector<int> stayed(pets.size());
    for (int round = 0; round < 8; ++round) {
      for (int i = 0; i < 4; ++i) {
        MapPetBehaviour& pet = *Random::Pick(pets);
        CameraMovementController::instance->UpdateHorizontalPosition(pet.Position().x);
        play.Frames(2);
        const Vec2 at(Camera::Main()->WorldToScreen(pet.GetAnimControl()->object().ToWorld({0, 1, 0})));
        // The hand lets go anywhere within 300 pixels to the side and 100 up or down, so pets are
        // dropped in the air, beside houses and on rides alike.
        play.DragTo(at, at + Vec2(Random::Range(-300, 300), Random::Range(-100, 100)), 0.3f);
      }
      play.Wait(28);
      for (std::size_t i = 0; i < pets.size(); ++i) {
        // Counts rounds in a row without a move. The first has no earlier place to compare with,
        // so among eight rounds 7 is reached only by a pet that hasn't moved since then, more than
        // three minutes.
        stayed[i] = glm::distance(pets[i]->Position(), before[i]) < 0.01f ? stayed[i] + 1 : 0;
        EXPECT_LT(stayed[i], 7) << pets[i]->Name() << " has stood still for minutes as " << EnumName(pets[i]->GetCurrentState());
        before[i] = pets[i]->Position();
        // A busy pet may be up on a ride or in the hand, so only the others have to stand on the
        // ground.
        if (!pets[i]->IsBusy()) {
          EXPECT_NEAR(pets[i]->Position().y, 0, 0.01f) << pets[i]->Name();
        }
      }
    }
  });
}

TEST_F(Map, EveryVisitOfTheRaccoonEndsInTheCanThoughTheGameIsPaused) {
  Session([&] {
    engine::Driver play(Options());
    BeginToPlay(play);
    SavedStats::SetStat(Stats::DOGS_ROOM_ENTER_TIMES, 1);
    int number = 0;
    for (auto visit : {&RacoonBehaviour::StartTrashcanJumpSequence1, &RacoonBehaviour::StartTrashcanJumpSequence2,
                       &RacoonBehaviour::StartTrashcanJumpSequence3, &RacoonBehaviour::StartTrashcanJumpSequence4}) {
      // Tells in a failure which of the four visits it was.
      SCOPED_TRACE(++number);
      ComeBack(play);
      // Asks for inactive objects too, since he is switched off while he is away.
      Object& him = engine::Scenes::Active().GetAll<RacoonBehaviour>(true).at(0)->object();  // he may be in the can
      him.SetActive(true);
      auto& raccoon = *him.Get<RacoonBehaviour>();
      play.Frames(2);
      // He may have begun something by himself in the two frames before, so he is reset to start
      // each visit from the same state.
      raccoon.ResetBehaviour();
      (raccoon.*visit)();
      play.Wait(0.4f);
      GameManager::instance->SetGamePaused(true);
      play.Wait(0.2f);  // he brakes
      // Taken after he has had time to brake; from here on a paused raccoon mustn't move at all.
      const Vec3 at = him.Position();
      play.Wait(1);
      EXPECT_LT(glm::distance(him.Position(), at), 0.01f);
      GameManager::instance->SetGamePaused(false);
      // Both ends are right: he is switched off or he sits in the can. He has two minutes, for he
      // goes on from where the pause stopped him.
      EXPECT_TRUE(play.WaitUntil([&] { return !him.IsActive() || raccoon.IsInTrashcan(); }, 120));
    }
  });
}

TEST_F(Map, HousesAndRidesWearTheLookThatTheChildHasBought) {
  Session([&] {
    engine::Driver play(Options());
    BeginToPlay(play);
    HatchPets(2);
    BuildAll();
    // Adds just what is missing to 1000, whatever he had before, so that the money left at the end
    // can be checked to the coin.
    PlayerController::player->IncreaseMoneyBy(1000 - PlayerController::player->GetMoney());
    ComeBack(play);
    const auto pet = MapManager::instance->GetActivePetsList().at(0);
    play.Tap("HUD/Frame/Looks/Decor");
    ASSERT_TRUE(play.WaitUntil([&] { return IsShown(play, "Decor Mode/Interface/Frame/Exit"); }, 3));
    play.Wait(0.8f);
    // While decorating, the pets are lifted high above the map, where they can't catch a tap meant
    // for a house. Leaving the mode has to bring them down again.
    EXPECT_GT(pet->Position().y, 50) << "pets are out of the way";
    for (const char* thing : {"Houses/Cats/Building/Look", "Rides/Ferris Wheel/Ride/Look"}) {
      LookAt(play, thing);
      Picture(play, "decor");
      play.TapAt(Vec2(Camera::Main()->WorldToScreen(play.Find(thing)->ToWorld({0, 1.6f, 0}))));
      play.Wait(0.5f);
      ASSERT_TRUE(IsShown(play, "Decor Mode/Interface/Frame/Row/Cash1")) << thing;
      Picture(play, "looks");
      play.Tap("Decor Mode/Interface/Frame/Row/Cash1");
      play.Wait(0.3f);
      play.Tap("Decor Mode/Interface/Frame/Buy");
      play.Wait(0.3f);
      Picture(play, "bought");
    }
    // One look for the house and one for the ride, 120 and 60 coins together, leave 820.
    EXPECT_EQ(PlayerController::player->GetMoney(), 1000 - 120 - 60);
    play.Tap("Decor Mode/Interface/Frame/Exit");
    play.Wait(2);
    EXPECT_LT(pet->Position().y, 1);
    // Loaded anew, the looks can only come from what was saved. The dogs' house wasn't touched and
    // must still wear its default.
    ComeBack(play);
    EXPECT_EQ(SkinOf(play, "Houses/Cats/Building/Look"), "presetHouseCatCash1");
    EXPECT_EQ(SkinOf(play, "Houses/Dogs/Building/Look"), "presetHouseDogDefault");
    EXPECT_EQ(SkinOf(play, "Rides/Ferris Wheel/Ride/Look"), "presetFerrisWheelCash1");
    LookAt(play, "Houses/Cats");
    Picture(play, "back");
  });
}

TEST_F(Map, TheBallLiesWhereItWasLeft) {
  Session([&] {
    engine::Driver play(Options());
    BeginToPlay(play);
    LookAt(play, "Ball");
    Picture(play, "ball");
    // Aims at the part of the ball that turns, as the ball's own position lies on the ground.
    const Vec2 at(Camera::Main()->WorldToScreen(play.Find("Ball/Look/Turn")->Position()));
    play.DragTo(at, at + Vec2(220, 10), 0.6f);
    // Lets the ball roll out; a place taken while it still moves wouldn't be the one it is left
    // at.
    play.Wait(4);
    const Vec3 now = play.Find("Ball")->Position();
    EXPECT_GT(now.x, 10.6f);
    EXPECT_NEAR(now.y, 0, 0.05f);
    Picture(play, "ball");
    ComeBack(play);
    EXPECT_LT(glm::distance(play.Find("Ball")->Position(), now), 0.1f);
  });
}

// The nearest pet comes to a cannon that is tapped, others follow, and it fires over them.
TEST_F(Map, PetsGatherAroundACannon) {
  Session([&] {
    engine::Driver play(Options(3));
    BeginToPlay(play);
    HatchPets(8);
    SavedStats::SetStat(Stats::TUTORIAL_PROGRESS, 5);
    PlayerController::player->IncreaseMoneyBy(100);
    ComeBack(play);
    const auto pets = MapManager::instance->GetActivePetsList();
    CameraMovementController::instance->UpdateHorizontalPosition(19);
    play.Tap("HUD/Frame/Looks/Confetti");
    play.Wait(1);
    Picture(play, "drawer");
    // Two taps on the same drawer item, and yet exactly one cannon has to stand on the map
    // afterwards.
    for (int tap = 0; tap < 2; ++tap) play.Tap("Confetti/Drawer/Love"), play.Wait(0.3f);
    play.Tap("Confetti/Drawer/Close");
    play.Wait(1);
    const auto cannons = engine::Scenes::Active().GetAll<ConfettiHandler>();
    ASSERT_EQ(cannons.size(), 1u);
    // Keeps a handle of its own, which turns empty when the cannon is gone; the wait for that
    // below relies on it.
    const Ref<ConfettiHandler> cannon = cannons[0];
    Picture(play, "cannon");
    cannon->object().SetPosition({17, 0, 4});  // where there is room around it
    // Lines the eight pets up to the right of the cannon, from 2 units away to 7.6 for the last,
    // so that some are near enough to come in time.
    for (std::size_t i = 0; i < pets.size(); ++i)
      pets[i]->SetPosition(cannon->object().Position() + Vec3(2 + 0.8f * static_cast<float>(i), 0, 0));  // beside it
    play.TapAt(Vec2(Camera::Main()->WorldToScreen(cannon->animationsController->object().ToWorld({0, 0.9f, 0}))));
    // Keeps the largest number of pets seen at the cannon at one time. Pets come and go while it
    // gets ready, so a count at the moment of firing could miss them.
    std::size_t most = 0;
    EXPECT_TRUE(play.WaitUntil(
        [&] {
          std::size_t here = 0;
          for (const MapPetBehaviour* pet : pets) here += pet->GetCurrentState() == State::Confetti;
          most = std::max(most, here);
          return cannon->GetConfettiState();
        },
        40));
    EXPECT_GE(most, 2u);
    play.Wait(1.2f);
    Picture(play, "confetti");
    EXPECT_TRUE(play.WaitUntil([&] { return !cannon; }, 30)) << "it fires once";
    for (const MapPetBehaviour* pet : pets) EXPECT_NE(pet->GetCurrentState(), State::Confetti) << pet->Name();
  });
}

TEST_F(Map, SeesawAndSlideTakePetsAndLetThemGo) {
  Session([&] {
    engine::Driver play(Options());
    BeginToPlay(play);
    HatchPets(3);
    BuildAll();
    ComeBack(play);
    const auto pets = MapManager::instance->GetActivePetsList();
    ASSERT_EQ(pets.size(), 3u);
    // Whatever the pet is doing has to be cancelled first, so that it comes to the ride free, as
    // if dropped there by hand.
    const auto put = [](MapPetBehaviour& pet, State ride) {
      pet.CancelAllActions(false);  // as a hand does that takes it up
      pet.SnapToAction(*ActionControllerBase::GetSpecificAction(ride));
    };
    put(*pets[0], State::Seesaw);
    // The first rider must be on the seesaw before the second is put there.
    EXPECT_TRUE(play.WaitUntil([&] { return pets[0]->GetCurrentState() == State::Seesaw; }, 5));
    put(*pets[1], State::Seesaw);
    put(*pets[2], State::TreeSlide);
    LookAt(play, "Rides/Tree Slide");
    for (int i = 0; i < 5; ++i) play.Wait(1), Picture(play, "slide");
    LookAt(play, "Rides/Seesaw");
    for (int i = 0; i < 2; ++i) play.Wait(1), Picture(play, "seesaw");
    const auto rides = [](const MapPetBehaviour* pet) {
      return pet->GetCurrentState() == State::Seesaw || pet->GetCurrentState() == State::TreeSlide;
    };
    EXPECT_TRUE(rides(pets[0]) && rides(pets[1]));
    EXPECT_TRUE(play.WaitUntil([&] { return std::none_of(pets.begin(), pets.end(), rides); }, 60));
    for (const MapPetBehaviour* pet : pets) {
      // A ride lifts and moves its riders, so afterwards they must be on the ground and of one
      // size. Pet 0 is the measure, though pet 1 is an adult and the others are children.
      EXPECT_NEAR(pet->Position().y, 0, 0.01f) << pet->Name();
      EXPECT_NEAR(pet->object().WorldScale().x, pets[0]->object().WorldScale().x, 0.01f) << pet->Name();
    }
  });
}

TEST_F(Map, APlaneSaysHelloAtChristmas) {
  Session([&] {
    engine::Driver play(Options());
    BeginToPlay(play);
    EXPECT_FALSE(play.Find("Heaven/Plane")->IsActive()) << "it is autumn";
    // The date is changed after the map has been loaded, so it takes another load for the plane to
    // appear.
    GameManager::instance->SetNowDateTime(2026, 12, 24);
    ComeBack(play);
    Object& flyer = *play.Find("Heaven/Plane/Flyer");
    // The view runs from 0 to 1 both ways: the plane has to pass through the middle fifth of it,
    // in the upper half.
    const auto isInView = [&] {
      const Vec3 at = Camera::Main()->WorldToViewport(flyer.Position());
      return at.x > 0.4f && at.x < 0.6f && at.y > 0.5f && at.y < 1;
    };
    EXPECT_TRUE(flyer.IsActiveInHierarchy());
    EXPECT_TRUE(play.WaitUntil(isInView, 90));
    Picture(play, "plane");
  });
}

TEST_F(Map, LeadsANewChildHomeAndALonelyPetToTheChild) {
  Session([&] {
    engine::Driver play(Options());
    BeginToPlay(play);
    EXPECT_TRUE(IsShown(play, "Houses/Dogs/Work/Hand"));
    // Having been inside isn't enough to put the hand out. It goes when a pet has hatched, which
    // the next load shows.
    SavedStats::SetStat(Stats::DOGS_ROOM_ENTER_TIMES, 1);
    ComeBack(play);
    EXPECT_TRUE(IsShown(play, "Houses/Dogs/Work/Hand")) << "it went out again before the egg had hatched";
    HatchPets(1);
    ComeBack(play);
    EXPECT_FALSE(IsShown(play, "Houses/Dogs/Work/Hand"));
    const MapPetBehaviour& pet = *MapManager::instance->GetActivePetsList().at(0);
    // Leaves a margin of 0.05 at each side, so a pet that is half out of the picture doesn't count
    // as seen.
    const auto isSeen = [&] { return std::abs(Camera::Main()->WorldToViewport(pet.Position()).x - 0.5f) < 0.45f; };
    int gone = 0;  // of twelve minutes
    for (const char* place : {"Surprises/Bus Stop", "Houses/Dogs", "Houses/Bunnies"}) {
      LookAt(play, place);
      EXPECT_TRUE(play.WaitUntil(isSeen, 8)) << place;
      // Three places of 240 seconds make 720 looks. Fewer than 55 may find the pet out of view,
      // which is under 8 in 100.
      for (int second = 0; second < 240; ++second) play.Wait(1), gone += !isSeen();
    }
    EXPECT_LT(gone, 55) << "seconds: it doesn't stay with the child";
  });
}

// Redecorating at the far end, where nothing stands yet.
TEST_F(Map, ShowsWhatCanBePaintedAndNoHandThatNothingAnswers) {
  engine::Driver play(Options());
  BeginToPlay(play);
  HatchPets(1);
  SavedStats::SetStat(Stats::DOGS_ROOM_ENTER_TIMES, 1);
  PlayerController::instance->IncreaseMoney(1000, false);
  ComeBack(play);
  LookAt(play, "Surprises/Garden Gate");
  // With 1000 coins the hand beckons to the tree slide, which isn't built yet.
  EXPECT_TRUE(IsShown(play, "Rides/Tree Slide/Work/Hand"));
  play.Tap("HUD/Frame/Looks/Decor");
  play.Wait(2.5f);
  // Decorating takes the camera to the dogs' house, the one that can be painted already. The hand
  // has to go meanwhile, as a tap on it would have no effect in this mode, and come back on
  // leaving.
  EXPECT_NEAR(Camera::Main()->WorldToViewport(play.Find("Houses/Dogs")->Position()).x, 0.5f, 0.35f);
  EXPECT_FALSE(IsShown(play, "Rides/Tree Slide/Work/Hand"));
  play.Tap("Decor Mode/Interface/Frame/Exit");
  play.Wait(2.5f);
  EXPECT_TRUE(IsShown(play, "Rides/Tree Slide/Work/Hand"));
}

TEST_F(Map, OpensOnTheDogsWholeHouseInEveryShapeOfWindow) {
  for (const int width : {1440, 1920, 2640})
    Session([&] {
      engine::ProgramOptions options = Options();
      options.width = width;
      engine::Driver play(options);
      // BeginToPlay is left out on purpose of the check: the house has to be in view before
      // anything is tapped.
      play.Wait(1);  // behind the start screen
      // Gives where a spot on the ground at depth 6.5 lies across the window, with 0 at the left
      // edge and 1 at the right.
      const auto at = [](float x) { return Camera::Main()->WorldToViewport({x, 0, 6.5f}).x; };
      const float house = play.Find("Houses/Dogs")->Position().x;
      EXPECT_GT(at(house - 3), 0) << width;
      EXPECT_LT(at(house + 3), 1) << width;
      // The point where the land ends may touch the left edge but not come into view, however wide
      // the window is.
      EXPECT_LE(at(-1.5f), 0) << width << ": the land ends there";
    });
}

TEST_F(Map, OpensWhereThePlayerWentIn) {
  for (const int width : {1440, 1920, 2640})
    Session([&] {
      engine::ProgramOptions options = Options();
      options.width = width;
      engine::Driver play(options);
      BeginToPlay(play);
      HatchPets(12);
      BuildAll();
      SavedStats::SetStat(Stats::SANCTUARY_PANEL_SHOWN, 1);
      constexpr std::pair<Scenes, const char*> kDoors[] = {{Scenes::CatRoom, "Houses/Cats"},
                                                           {Scenes::BunnyRoom, "Houses/Bunnies"},
                                                           {Scenes::Sanctuary, "Surprises/Garden Gate"},
                                                           {Scenes::DogRoom, "Houses/Dogs"}};
      // Visits the places in this order within one game, so each return starts from where the last
      // one left the camera. The dogs' house comes at the end, after the view has been far away.
      for (const auto& [place, door] : kDoors) {
        ScenesManagement::instance->LoadScene(place, false);
        ASSERT_TRUE(IsIn(play, EnumName(place).c_str()));
        play.Wait(1);
        ComeBack(play);
        ASSERT_TRUE(IsIn(play, "MainMap"));
        play.Wait(0.5f);
        Picture(play, EnumName(place) + std::to_string(width));
        const Vec3 at = play.Find(door)->Position();
        // Both sides of the door, 2 units to the left and right, have to be within the window and
        // not just its middle.
        for (const float side : {-2.0f, 2.0f})
          EXPECT_NEAR(Camera::Main()->WorldToViewport(at + Vec3(side, 0, 0)).x, 0.5f, 0.49f) << door << " at " << width;
        const auto pets = MapManager::instance->GetActivePetsList();
        // At least one pet has to be in view, so that the child doesn't come out to an empty
        // street.
        EXPECT_TRUE(std::any_of(
            pets.begin(), pets.end(),
            [](const MapPetBehaviour* pet) { return std::abs(Camera::Main()->WorldToViewport(pet->Position()).x - 0.5f) < 0.5f; }))
            << "nobody is at " << door;
      }
    });
}

TEST_F(Map, IsSeenAsBeforeOnceTheWindowIsAsBefore) {
  engine::Driver play(Options());
  BeginToPlay(play);
  const auto view = [] { return Camera::Main()->object().Position().x; };
  const float before = view();
  engine::Window::Resize(2640, 1080);
  play.Frames(5);
  // The left end of the land stays out of view, so a wider window has to move the camera to the
  // right.
  EXPECT_GT(view(), before + 1) << "what lies beyond the dogs' house";
  engine::Window::Resize(1920, 1080);
  play.Frames(5);
  // Going back to the old size has to undo that shift, or each resize would push the view a little
  // further.
  EXPECT_NEAR(view(), before, 0.01f);
}
