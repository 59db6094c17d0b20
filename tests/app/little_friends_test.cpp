// The little friends: they go where their pet goes, sleep where it sleeps, and come along into the games.

#include "game/core/session/game_manager.h"
#include "game/pets/wardrobe/dressup_controller.h"
#include "game/sanctuary/companions/boombox.h"
#include "game/sanctuary/companions/companion_spawner.h"
#include "game/sanctuary/companions/sanctuary_companion_controller.h"
#include "game/sanctuary/garden/sanctuary_data.h"
#include "game/sanctuary/garden/sanctuary_manager.h"
#include "support/room.h"
#include "support/session.h"

namespace {

using Companion::PetCompanionController;

// The folder lives as long as one test, so several sessions inside a test share their saved game
// while different tests share nothing. Give and IsBeside are what the tests build on: one swaps
// the friend of a pet, the other tells whether it keeps close.
class LittleFriends : public testing::Test {
 protected:
  const TemporaryFolder data{"little-friends"};

  // The old friend is removed first, so this can be called again and again for the same pet. Use
  // only the reference from the latest call. It throws if the attached friend is of another
  // controller type.
  static PetCompanionController& Give(RoomPetBehaviour& pet, CompanionBreed breed) {
    pet.RemoveAttachedCompanion();
    pet.SetAttachedCompanion(static_cast<int>(breed));
    return dynamic_cast<PetCompanionController&>(*pet.GetAttachedCompanion());
  }
  static bool IsBeside(const PetCompanionController& one, const PetBehaviour& pet) {
    // Height is left out, so that a friend in the air can be beside its pet too. An offset of (2,
    // 5, 1) gives about 2.24 and counts as beside; (2, 0, 2) gives about 2.83 and doesn't.
    const Vec3 way = one.Position() - pet.Position();
    return glm::length(Vec2(way.x, way.z)) < 2.6f;
  }
};

}  // namespace

TEST_F(LittleFriends, EachKindCatchesUpWithItsPetAndThenIsCalm) {
  Session([&] {
    Room room("DogRoom", false, data);
    room.Calm();
    for (const CompanionBreed breed :
         {CompanionBreed::Frog1, CompanionBreed::Butterfly2, CompanionBreed::Alpaca3, CompanionBreed::Hamsters1, CompanionBreed::Gecko2,
          CompanionBreed::Duck3, CompanionBreed::Unicorn1}) {
      SCOPED_TRACE(EnumName(breed));
      // Far to the left, so that the jump to -8 below opens a gap of about 12, well beyond the 2.6
      // of IsBeside.
      room.PutAside(*room.pet, {-20, 0, 2});
      PetCompanionController& little = Give(*room.pet, breed);
      EXPECT_EQ(little.animControl->GetSkeletonAnimation()->Pose().SkinName(), Companion::SkinOf(breed));
      EXPECT_TRUE(IsBeside(little, *room.pet));
      room.pet->object().SetPosition({-8, 0, 3});  // as if somebody had carried it
      // No frame has run since the pet was moved, so the friend can't have followed yet. This
      // proves that the wait below starts from a real distance.
      EXPECT_FALSE(IsBeside(little, *room.pet));
      // Both have to hold at the same look: a friend that passes by while still moving doesn't
      // count.
      EXPECT_TRUE(room.play.WaitUntil([&] { return little.IsState({State::Idling}) && IsBeside(little, *room.pet); }, 20));

      int changes = 0;
      Vec3 last = little.Position();
      // Ends early when the pet sets off, since the friend then has a reason to move. The last
      // place is renewed after each frame, so every step is measured on its own and not from the
      // start.
      for (int frame = 0; frame < 60 && !room.pet->IsPetWalkingOrFlying(); ++frame, last = little.Position()) {
        room.play.Frames(1);
        // Adds 1 for a frame in which the friend moved by more than 0.0001, so up to 29 of the 60
        // frames may still see it settle.
        changes += glm::distance(last, little.Position()) > 1e-4f;
      }
      EXPECT_LT(changes, 30) << "it fidgets";
      // The sign may differ, as a mirrored friend has -1. Anything between would be a turn that
      // stopped halfway.
      EXPECT_FLOAT_EQ(std::abs(little.animControl->object().LocalScale().x), 1) << "a turn has left it slim";
    }
  });
}

TEST_F(LittleFriends, SleepAndWakeWithTheirPet) {
  Session([&] {
    Room room("CatRoom", false, data);
    for (const CompanionBreed breed : {CompanionBreed::Duck1, CompanionBreed::Butterfly1}) {
      SCOPED_TRACE(EnumName(breed));
      PetCompanionController& little = Give(*room.pet, breed);
      room.Drop(State::Sleeping);
      // Asleep means two things here: the friend hangs on the pet itself, and its sleeping
      // animation runs on track 3.
      EXPECT_TRUE(room.play.WaitUntil(
          [&] { return little.object().Parent() == &room.pet->object() && little.animControl->IsAnimationPlaying(3, "03sleeping"); }, 15));
      EXPECT_TRUE(IsBeside(little, *room.pet));
      EXPECT_TRUE(room.play.WaitUntil([&] { return room.pet->GetUiModule()->WakeUpButtonEnabled(); }, 10));
      room.Help();
      room.play.Wait(0.5f);
      // Checked before the pet has finished waking, so the friend must stop along with it and not
      // only after it.
      EXPECT_FALSE(little.animControl->IsAnimationPlaying(3, "03sleeping")) << "it sleeps on while its pet wakes up";
      EXPECT_TRUE(room.Finishes(*room.pet));
      EXPECT_TRUE(room.play.WaitUntil([&] { return !little.IsState({State::Sleeping}) && IsBeside(little, *room.pet); }, 8));
      // While asleep it was a child of the pet; awake it has to be back in the container, or it
      // would be carried along with every move of the pet instead of following.
      EXPECT_EQ(little.object().Parent(), room.pet->GetPetContainer());
      EXPECT_FALSE(little.animControl->IsAnimationPlaying(3, "03sleeping"));
    }
  });
}

TEST_F(LittleFriends, StillSleepBesideTheirPetWhenThePlayerComesBack) {
  Session([&] {
    Room room("DogRoom", false, data);
    PetCompanionController& little = Give(*room.pet, CompanionBreed::Hamsters2);
    // The parent alone serves as the sign of sleep here; the second session checks the state as
    // well.
    const auto sleeps = [&] { return little.object().Parent() == &room.pet->object(); };
    room.Drop(State::Sleeping);
    EXPECT_TRUE(room.play.WaitUntil(sleeps, 15));
    room.play.Wait(2);
  });
  // The same folder is opened again, so what is found here comes from the game saved by the
  // session above.
  Session([&] {
    engine::Driver play({.draw = false, .scene = "DogRoom", .seed = 5, .data = data});
    // Only five frames: the pair has to be asleep right from the start, with no time to lie down
    // anew.
    play.Frames(5);
    RoomPetBehaviour* pet = RoomPetBehaviour::PetsInRoom().at(0);
    ASSERT_EQ(pet->GetCurrentState(), State::Sleeping);
    // Cast as a pointer, so that a missing friend gives null and the next line ends the test
    // instead of a crash.
    auto* little = dynamic_cast<PetCompanionController*>(pet->GetAttachedCompanion());
    ASSERT_TRUE(little);
    EXPECT_TRUE(little->IsBreed({CompanionBreed::Hamsters2}));
    EXPECT_TRUE(little->IsState({State::Sleeping}));
    EXPECT_EQ(little->object().Parent(), &pet->object());
    EXPECT_TRUE(IsBeside(*little, *pet));
  });
}

// Cards for friends come with the garden. Who has not hatched yet shows where friends come from.
TEST_F(LittleFriends, AreGivenToPetsInTheWardrobe) {
  Session([&] {
    Room room("DogRoom", false, data);
    // Replaces the answer about what is unlocked: yes for Frog1 and Unicorn3, no for every other
    // kind, such as the Duck1 tapped below.
    PetCompanion::isUnlocked.Answer(engine::Program(), [](int breed) {
      return breed == static_cast<int>(CompanionBreed::Frog1) || breed == static_cast<int>(CompanionBreed::Unicorn3);
    });
    DressUp::DressupController& wardrobe = *DressUp::DressupController::instance;
    // The result of Find isn't checked for null, so use this only with paths that exist, whether
    // active or not.
    const auto shown = [](const char* path) { return engine::Scenes::Active().Find(path)->IsActiveInHierarchy(); };
    const std::string frame = "Wardrobe/Interface/Frame/";
    // Waits until a pet is selected, input is free and the interface is up; taps made before that
    // could be lost. A failed ASSERT leaves only this lambda, not the test.
    const auto enter = [&] {
      wardrobe.PrepareDressUp();
      ASSERT_TRUE(
          room.play.WaitUntil([&] { return wardrobe.GetSelectedPet() && !wardrobe.GetBlockInput() && shown("Wardrobe/Interface"); }, 5));
      room.play.Wait(1.5f);
    };
    const auto leave = [&] {
      wardrobe.FinishDressUp();
      ASSERT_TRUE(room.play.WaitUntil([&] { return !wardrobe.IsDressUpActive(); }, 5));
      room.play.Wait(1);
    };
    // With 0 the tab for friends has to be missing, with 1 further down it has to be there. The
    // wardrobe is left and entered again in between.
    SavedStats::SetStat(Stats::SANCTUARY_PANEL_SHOWN, 0);
    enter();
    EXPECT_FALSE(shown("Wardrobe/Interface/Frame/Tabs/Friends"));
    leave();
    SavedStats::SetStat(Stats::SANCTUARY_PANEL_SHOWN, 1);
    enter();
    room.play.Tap(frame + "Tabs/Friends");
    room.play.Wait(0.5f);
    // Indexes count from 0, so only one card may stand before this unlocked one.
    EXPECT_EQ(room.play.Find(frame + "Tray/Friends/Cards/Unicorn3")->SiblingIndex(), 1) << "it stands behind eggs";
    // Duck1 is locked, so the tap opens the panel about more friends and must not attach anything
    // to the pet.
    room.play.Tap(frame + "Tray/Friends/Cards/Duck1");
    EXPECT_TRUE(shown("Wardrobe/Interface/More Friends"));
    EXPECT_FALSE(room.pet->GetAttachedCompanion());
    room.play.Wait(1);
    room.play.Tap("Wardrobe/Interface/More Friends/Panel/Close");
    EXPECT_FALSE(shown("Wardrobe/Interface/More Friends"));
    room.play.Tap(frame + "Tray/Friends/Cards/Frog1");
    room.play.Wait(0.5f);
    ASSERT_TRUE(room.pet->GetAttachedCompanion());
    leave();
    auto& little = dynamic_cast<PetCompanionController&>(*room.pet->GetAttachedCompanion());
    EXPECT_TRUE(little.IsBreed({CompanionBreed::Frog1}));
    EXPECT_TRUE(room.play.WaitUntil([&] { return little.IsState({State::Idling}) && IsBeside(little, *room.pet); }, 20));
  });
}

// Frog and duck have hatched, the frog in two of its kinds.
TEST_F(LittleFriends, LiveInTheGardenAndDanceToTheBoombox) {
  Session([&] {
    engine::Driver play({.draw = false, .scene = "Sanctuary", .seed = 5, .data = data});
    SavedStats::SetStat(Stats::SANCTUARY_TUTORIAL_PROGRESS, static_cast<int>(Sanctuary::SanctuaryTutorial::FinishTutorial));
    play.Wait(1.6f);
    play.Tap("Club/Frame/Bar/PlayButton");
    ASSERT_TRUE(play.WaitUntil([] { return !GameManager::instance->IsGamePaused(); }, 3));
    PetCompanion::isUnlocked.Answer(engine::Program(), [](int breed) {
      return breed == static_cast<int>(CompanionBreed::Frog1) || breed == static_cast<int>(CompanionBreed::Frog2) ||
             breed == static_cast<int>(CompanionBreed::Duck1);
    });
    std::vector<Companion::SanctuaryCompanionController*> here;
    // Inactive ones are fetched too and switched on, then Initialize decides who stays. Three
    // kinds are unlocked but only two friends remain, as the two frogs share one place, and Frog2
    // is the one that takes it.
    for (auto* one : engine::Scenes::Active().GetAll<Companion::SanctuaryCompanionController>(true)) {
      one->object().SetActive(true);
      one->Initialize();
      if (one->object().IsActive()) here.push_back(one);
    }
    ASSERT_EQ(here.size(), 2u);
    EXPECT_TRUE(std::any_of(here.begin(), here.end(), [](auto* one) { return one->IsBreed({CompanionBreed::Frog2}); }));

    Boombox& box = *engine::Scenes::Active().Get<Boombox>();
    // When this is false, at least one isn't in the state; the others still may be.
    const auto all = [&](State state) { return std::all_of(here.begin(), here.end(), [&](auto* one) { return one->IsState({state}); }); };
    PointerEvent tap;
    box.OnPointerClick(tap);
    EXPECT_TRUE(play.WaitUntil([&] { return all(State::Dancing); }, 3));
    play.Frames(2);
    EXPECT_GT(box.soundtrackAudioSource->volume, 0.1f) << "at the beds one hears both";
    // Counts the hint hands over all friends, to tell none from one and one from several.
    const auto hands = [&] { return std::count_if(here.begin(), here.end(), [](auto* one) { return one->tapHintHand->IsActive(); }); };
    EXPECT_EQ(hands(), 0) << "nobody sees them from there";
    box.OnPointerClick(tap);
    EXPECT_TRUE(play.WaitUntil([&] { return !all(State::Dancing); }, 3));
    // The music is off at this point. The two clicks come without a frame between them and have to
    // end in silence, with neither sound nor dance left over.
    box.OnPointerClick(tap);
    box.OnPointerClick(tap);  // before the button is up again
    play.Wait(2);
    EXPECT_FALSE(box.boomBoxAudioSource->IsPlaying());
    EXPECT_FALSE(all(State::Dancing));

    play.Tap("HUD/Frame/Previous");
    play.Wait(1);
    const Vec2 onBox(Camera::Main()->WorldToScreen(box.object().ToWorld({0, 1.2f, 0})));
    // Pressing starts on the box but ends 150 further left, so it has to count as moving the view
    // and not as a tap.
    play.DragTo(onBox, onBox - Vec2(150, 0));
    EXPECT_FALSE(box.IsPlayingMusic()) << "it went along with the finger that moved the view";
    play.Wait(1);
    // The place on the screen is worked out again, because the drag may have moved the view and
    // onBox would then be out of date.
    play.TapAt(Vec2(Camera::Main()->WorldToScreen(box.object().ToWorld({0, 1.2f, 0}))));
    EXPECT_TRUE(box.IsPlayingMusic());
    EXPECT_TRUE(play.WaitUntil([&] { return all(State::Dancing); }, 3));
    EXPECT_EQ(hands(), 1) << "one for all";
    // The click goes to the first friend, whichever of them shows the hand; one click has to be
    // enough to remove it.
    here.front()->OnPointerClick(tap);
    EXPECT_EQ(hands(), 0);
  });
}
