// The bunny that vanishes and the one that splits into three. A child picks them up, leaves or pauses whenever it likes; afterwards each is
// whole and to be seen.

#include "game/core/save/saved_stats.h"
#include "game/core/stats.h"
#include "game/room/powers/invisibility_controller.h"
#include "game/room/powers/multi_bunny_controller.h"
#include "support/magic.h"
#include "support/session.h"

namespace {

using Pet::RoomPetBehaviour;
using Breed = PetTypes::Breed;
using State = PetTypes::State;

// The constructor plays a short session before each test, and the test's own session then opens
// the same folder. That is how the finished lessons reach Room, which checks on entering that they
// have arrived.
class MagicBunnies : public testing::Test {
 protected:
  const TemporaryFolder data{"magic-bunnies"};

  // Who has finished the lessons lives in the whole room.
  MagicBunnies() {
    Session([&] {
      engine::Driver start({.draw = false, .scene = "BunnyRoom", .data = data});
      SavedStats::SetStat(Stats::TUTORIAL_PROGRESS, RoomPetBehaviour::MAX_TUTORIAL_STEP);
      start.Frames(1);
    });
  }

  class Room : public MagicRoom {
   public:
    Room(const std::filesystem::path& data, Breed breed) : MagicRoom(data, "BunnyRoom", breed) {
      EXPECT_EQ(RoomPetBehaviour::tutorialProgress, RoomPetBehaviour::MAX_TUTORIAL_STEP);
      Furnish();
    }
  };
};

}  // namespace

TEST_F(MagicBunnies, OneVanishesOnceItHasGrownUp) {
  Session([&] {
    Room room(data, Breed::glitterBunny);
    auto& power = *dynamic_cast<InvisibilityController*>(room.pet.specialPower.get());
    const AnimationsController& duplicate = *power.animControlDuplicate;
    const auto rests = [&] { return room.pet.GetCurrentState() == State::Idling; };
    room.Look("glitter-egg");
    room.Hatch();
    ASSERT_TRUE(room.WaitUntil(rests, 5));
    ASSERT_TRUE(room.pet.StartSpecialActionSequence());
    room.Wait(2.3f);
    room.Look("glitter-fails");
    EXPECT_TRUE(room.WaitUntil([&] { return room.pet.GetAnimControl()->IsAnimationPlaying(0, "child00refuseAction"); }, 6));
    EXPECT_TRUE(room.WaitUntil(rests, 6));
    EXPECT_FALSE(power.IsInvisible);

    room.GrowUp();
    // Both ends are equal, which takes the chance out of how long it stays invisible.
    power.invisibilityDurationRange = {7, 7};
    // The wait tries the start itself again and again until it is accepted, so no separate call
    // may follow.
    ASSERT_TRUE(room.WaitUntil([&] { return room.pet.StartSpecialActionSequence(); }, 20));
    room.Wait(1.2f);
    room.Look("glitter-bubble");
    ASSERT_TRUE(room.WaitUntil([&] { return power.IsInvisible; }, 3));
    // While the bunny is invisible its duplicate is active; both have to change back together.
    EXPECT_TRUE(duplicate.object().IsActive());
    EXPECT_TRUE(room.WaitUntil(rests, 10));
    // The action is over but its effect isn't: the bunny rests and walks about while still
    // invisible.
    EXPECT_TRUE(power.IsInvisible) << "it came back at once";
    room.pet.RandomizeWalkTarget();
    room.Wait(0.8f);
    room.Look("glitter-invisible");
    EXPECT_TRUE(room.WaitUntil([&] { return !power.IsInvisible; }, 40)) << "it never came back";
    EXPECT_FALSE(duplicate.object().IsActive());
    room.Wait(0.5f);
    room.Look("glitter-back");

    power.EnableInvisibility();
    // No frame runs before the next check, so the change of state itself has to end the
    // invisibility.
    room.pet.SetState(State::Eating);
    EXPECT_FALSE(power.IsInvisible) << "nobody sees it eat";
  });
}

TEST_F(MagicBunnies, ItsStarsTwinkleAlsoAfterItsBirthday) {
  Session([&] {
    Room room(data, Breed::glitterBunny);
    room.Hatch();
    ASSERT_TRUE(room.WaitUntil([&] { return !room.pet.IsBusy(); }, 6));
    // The pattern has its own track, 8, which has to run on whatever the party does with the other
    // animations.
    const auto twinkles = [&] { return room.pet.GetAnimControl()->GetCurrentAnimationName(8) == "08pattern"; };
    EXPECT_TRUE(twinkles());
    for (const float moment : {0.5f, 12.0f}) {  // before and after the pacifier has come off
      room.pet.StartBirthday();
      ASSERT_TRUE(room.WaitUntil([&] { return room.Find("Party/Interface/Frame/Skip")->IsActiveInHierarchy(); }, 5));
      room.Wait(moment);
      room.Tap("Party/Interface/Frame/Skip");
      // The party counts as over when the game is no longer paused.
      ASSERT_TRUE(room.WaitUntil([] { return !GameManager::instance->IsGamePaused(); }, 8));
      room.Wait(1);
      EXPECT_TRUE(twinkles()) << moment;
    }
  });
}

TEST_F(MagicBunnies, OneSplitsIntoThreeUntilTheRealOneIsFound) {
  Session([&] {
    Room room(data, Breed::multiBunny);
    auto& power = *dynamic_cast<MultiBunnyController*>(room.pet.specialPower.get());
    const auto clones = [] { return engine::Scenes::Active().GetAll<MultiBunnyClone>(); };
    // Gives an empty Ref when no such clone is left with its figure active, as after both false
    // ones have been tapped. Check it before passing it to tap, which doesn't.
    const auto clone = [&](bool real) {
      for (MultiBunnyClone* one : clones())
        if (one->IsReal() == real && one->animControl->object().IsActive()) return Ref<MultiBunnyClone>(one);
      return Ref<MultiBunnyClone>();
    };
    const auto tap = [&](const Ref<MultiBunnyClone>& one) {
      PointerEvent finger;
      one->OnPointerDown(finger);
    };
    // The real one is among the three, so two are false.
    const auto isSplit = [&] { return clones().size() == 3; };
    const auto isWhole = [&] { return clones().empty() && room.pet.GetAnimControl()->GetAlpha() == 1; };
    room.Look("multi-egg");
    room.Hatch();
    // Nobody starts the power here: the first split has to come by itself after hatching.
    ASSERT_TRUE(room.WaitUntil(isSplit, 12)) << "the first time it doesn't wait";
    EXPECT_FALSE(power.ShouldForceStartExecuteSequence());
    // The pet itself stays in the room but can't be seen while the clones stand in for it.
    EXPECT_EQ(room.pet.GetAnimControl()->GetAlpha(), 0);
    // Tapped right after the split, when the clones are still arriving, so it must change nothing.
    tap(clone(true));
    EXPECT_TRUE(isSplit()) << "found before it was all there";
    // Eight times 0.6 gives 4.8 seconds, enough for the clones to be ready to be found.
    for (int i = 0; i < 8; ++i) {
      room.Wait(0.6f);
      room.Look("multi-" + std::to_string(i));
    }
    // Kept before the tap, because the tap removes all clones at once and the place couldn't be
    // asked for afterwards.
    const Vec3 place = clone(true)->object().Position();
    tap(clone(true));
    EXPECT_TRUE(isWhole());
    EXPECT_LT(glm::distance(room.pet.Position(), place), 0.1f) << "it appears where it was found";
    for (int i = 0; i < 4; ++i) {
      room.Wait(0.15f);
      room.Look("multi-found-" + std::to_string(i));
    }
    ASSERT_TRUE(room.WaitUntil([&] { return room.pet.GetCurrentState() == State::Idling; }, 8));

    ASSERT_TRUE(room.WaitUntil([&] { return room.pet.StartSpecialActionSequence(); }, 20));
    ASSERT_TRUE(room.WaitUntil(isSplit, 6));
    room.Wait(1);
    tap(clone(false));
    // The clone is looked up anew for each tap, so this one reaches the second false bunny and not
    // the first again.
    tap(clone(false));
    EXPECT_FALSE(clone(false));
    EXPECT_FALSE(isWhole());
    // Only the real one is left and nobody taps it; its own timer has to end the split, with one
    // second to spare.
    EXPECT_TRUE(room.WaitUntil(isWhole, power.realCloneExitTimer + 1)) << "alone it gives up";
    EXPECT_TRUE(room.WaitUntil([&] { return room.pet.GetCurrentState() == State::Idling; }, 8));
  });
}

// Whatever the moment, afterwards there is one bunny, whole and to be seen.
TEST_F(MagicBunnies, AreWholeAgainAfterAnyInterruption) {
  Session([&] {
    Room room(data, Breed::multiBunny);
    RoomPetBehaviour &multi = room.pet, &glitter = *Room::Resident(Breed::glitterBunny);
    auto& invisibility = *dynamic_cast<InvisibilityController*>(glitter.specialPower.get());
    room.Hatch();
    glitter.SetHatchConfirmed();
    room.Wait(3);
    // Only a grown one gets through its magic; a child would refuse and there would be nothing to
    // interrupt.
    glitter.SetAdultTransitionConfirmed(true);
    room.Wait(1);
    for (int round = 0; round < 40; ++round) {
      for (RoomPetBehaviour* pet : {&multi, &glitter}) {
        // Clears what the last round left behind, so every round begins alike.
        pet->ResetActions(true, false);
        pet->LockAllStats(nullptr);
        // The result isn't checked: a refused start is just one more moment to interrupt.
        pet->StartSpecialActionSequence();
      }
      // From no wait at all up to five seconds, so the break falls into different parts of the
      // magic from round to round.
      room.Wait(Random::Range(0.0f, 5.0f));
      for (RoomPetBehaviour* pet : {&multi, &glitter}) {
        // The rounds take turns: 0, 3, 6 pick the pet up, 1, 4, 7 reset it, and 2, 5, 8 send it to
        // the wardrobe and back.
        switch (round % 3) {
          case 0:
            pet->OnPetPickUp();
            pet->OnPetDown(false);
            break;
          case 1: pet->ResetActions(true, false); break;
          case 2:
            pet->PrepareForDressUp(pet->Position(), PetTypes::Rotation::Left);
            pet->ReturnFromDressUp();
            break;
        }
      }
      // Three frames are all it gets, so the break itself has to clean up rather than some later
      // timer.
      room.Frames(3);
      SCOPED_TRACE(round);
      EXPECT_TRUE(engine::Scenes::Active().GetAll<MultiBunnyClone>(true).empty());
      EXPECT_FALSE(invisibility.IsInvisible);
      EXPECT_FALSE(invisibility.animControlDuplicate->object().IsActive());
      EXPECT_FALSE(invisibility.shimmer->object().IsActive());
      for (RoomPetBehaviour* pet : {&multi, &glitter}) {
        EXPECT_EQ(pet->GetAnimControl()->GetAlpha(), 1);
        EXPECT_EQ(pet->object().LocalScale(), Vec3(1));
        EXPECT_TRUE(pet->collidersHolder->IsActive());
        // A pet may be doing anything by now except its magic.
        EXPECT_NE(pet->GetCurrentState(), pet->specialPower->GetSpecialActionState());
      }
      if (HasFailure()) return;
    }
    EXPECT_EQ(engine::Log::ErrorCount(), 0);
  });
}
