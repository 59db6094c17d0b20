// Magic broken off by a pause, or by leaving the room, in the middle of every power: it goes on or is over, and the pet is whole.

#include "game/core/save/saved_stats.h"
#include "game/core/session/scenes_management.h"
#include "game/core/session/start_screen_controller.h"
#include "game/core/stats.h"
#include "game/room/powers/multi_bunny_controller.h"
#include "support/magic.h"
#include "support/session.h"

namespace {

using Pet::RoomPetBehaviour;
using Breed = PetTypes::Breed;
using State = PetTypes::State;

// One row for each magic. The room is used both as the scene to load and as the name of a Scenes
// value, so it must match both. The egg may be empty but not null, because its first character is
// read.
struct Power {
  Breed breed;
  const char* room;
  const char* egg;  // it isn't there before somebody brings it; "": it is
  void (*begin)(RoomPetBehaviour&);
};

void Special(RoomPetBehaviour& pet) { EXPECT_TRUE(pet.StartSpecialActionSequence()); }
// Always 14 to the side, turning back beyond x = 10: from 4 it goes to 18, from 12 to -2.
void GoFar(RoomPetBehaviour& pet) {
  pet.SetState(State::Walking);
  pet.WalkToTarget({pet.Position().x + (pet.Position().x > 10 ? -14 : 14), 0, 2});
}
void Vanish(RoomPetBehaviour& pet) { pet.PerformTeleport(2); }

const Power kPowers[] = {
    {Breed::galaxyCat, "CatRoom", "", GoFar},
    {Breed::rainbowCorgi, "DogRoom", "", Vanish},
    {Breed::portoDog, "DogRoom", "", Special},
    {Breed::huskyDog, "DogRoom", "Friends/Husky", GoFar},
    {Breed::glitterBunny, "BunnyRoom", "", Special},
    {Breed::multiBunny, "BunnyRoom", "", Special},
    {Breed::easterBunny, "BunnyRoom", "Friends/Easter Bunny", Special},
};

// Every test runs Prepare, then Begin, then a break, and at last Prepare again before ExpectWhole.
// Prepare skips what has already been done, so it can be repeated on a pet that has hatched or
// grown up.
class BrokenMagic : public testing::TestWithParam<Power> {
 protected:
  const TemporaryFolder data{"broken-magic"};

  // The child taps on whom it sees twice.
  static bool IsAtRest(RoomPetBehaviour& pet) {
    // This doesn't only ask: each call also taps the running clones. Waiting for rest therefore
    // ends a split that would otherwise stand in the way.
    PointerEvent finger;
    for (MultiBunnyClone* clone : engine::Scenes::Active().GetAll<MultiBunnyClone>())
      if (clone->IsRunning()) clone->OnPointerDown(finger);  // the real one takes the others with it
    return pet.GetCurrentState() == State::Idling;
  }
  // Ready for its magic, and nobody disturbs it.
  RoomPetBehaviour& Prepare(engine::Driver& play) const {
    if (*GetParam().egg) play.Find(GetParam().egg)->SetActive(true);
    play.Frames(5);
    RoomPetBehaviour& pet = *MagicRoom::Resident(GetParam().breed);
    HideOtherEggs(pet);
    OpenAllGifts();
    MakePetsShy();
    KeepToysForTheTest();
    // Confirmed only for a baby; the wait below then holds until it has left that stage and rests.
    if (pet.stage == PetTypes::Stage::Baby) pet.SetHatchConfirmed();
    EXPECT_TRUE(play.WaitUntil([&] { return pet.stage != PetTypes::Stage::Baby && IsAtRest(pet); }, 20));
    if (!pet.IsAdult()) pet.SetAdultTransitionConfirmed(true);
    play.Wait(1);
    return pet;
  }
  static void Begin(engine::Driver& play, RoomPetBehaviour& pet, float moment) {
    pet.LockAllStats(nullptr);
    // Magic begins only from rest, so that the moment counts from the start of the power and not
    // from something unfinished.
    ASSERT_TRUE(play.WaitUntil([&] { return IsAtRest(pet); }, 60)) << EnumName(pet.GetCurrentState());
    GetParam().begin(pet);
    play.Wait(moment);
  }
  // No frame runs in here, so the pet must already be whole when this is called. Clones that are
  // merely switched off count as left over too.
  static void ExpectWhole(RoomPetBehaviour& pet) {
    EXPECT_EQ(pet.GetAnimControl()->GetAlpha(), 1);
    EXPECT_EQ(pet.object().LocalScale(), Vec3(1));
    EXPECT_TRUE(pet.collidersHolder->IsActive());
    EXPECT_NEAR(pet.Position().y, 0, 0.01f);
    EXPECT_TRUE(engine::Scenes::Active().GetAll<MultiBunnyClone>(true).empty());
  }
};

}  // namespace

TEST_P(BrokenMagic, LeavesAWholePetAfterAPauseAndAfterAVisitElsewhere) {
  Session([&] {
    engine::Driver play({.draw = false, .scene = GetParam().room, .seed = 5, .data = data});
    // The step is set in the saved stats and in the static number, so both agree before the game
    // goes on.
    SavedStats::SetStat(Stats::TUTORIAL_PROGRESS, RoomPetBehaviour::MAX_TUTORIAL_STEP);
    RoomPetBehaviour::tutorialProgress = RoomPetBehaviour::MAX_TUTORIAL_STEP;
    const auto resume = [&] {
      play.Wait(1.6f);
      play.Tap("Club/Frame/Bar/PlayButton");
      ASSERT_TRUE(play.WaitUntil([] { return !GameManager::instance->IsGamePaused(); }, 3));
    };
    const auto visit = [&](Scenes scene) {
      ScenesManagement::instance->LoadScene(scene, false);
      // Being in the scene isn't enough; the fade has to be over before anything else is done.
      ASSERT_TRUE(play.WaitUntil([&] { return ScenesManagement::IsActiveScene(scene) && !ScenesManagement::instance->IsFading(); }, 12));
    };
    resume();
    for (const float moment : {0.4f, 1.7f, 3.1f}) {
      SCOPED_TRACE(moment);
      RoomPetBehaviour& pet = Prepare(play);
      Begin(play, pet, moment);
      StartScreenController::instance->PauseGame();
      resume();
      pet.LockAllStats(nullptr);
      EXPECT_TRUE(play.WaitUntil([&] { return IsAtRest(pet); }, 60)) << EnumName(pet.GetCurrentState());

      Begin(play, pet, moment);
      visit(Scenes::MainMap);
      visit(*engine::EnumFromName<Scenes>(GetParam().room));
      play.Wait(0.5f);
      // The reference from before is not used again after the visit: Prepare looks up the resident
      // of the newly loaded room.
      ExpectWhole(Prepare(play));
      // Later moments would start from a broken pet and only repeat the failure.
      if (HasFailure()) return;
    }
    EXPECT_EQ(engine::Log::ErrorCount(), 0);
  });
}

// The breed becomes part of the test's name, and such names must be unique, so a breed can have
// only one row in kPowers.
INSTANTIATE_TEST_SUITE_P(All, BrokenMagic, testing::ValuesIn(kPowers), [](const auto& one) { return EnumName(one.param.breed); });
