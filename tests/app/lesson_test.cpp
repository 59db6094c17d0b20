// The lesson in the dogs' room, as a child plays it who does only what a hand or an arrow shows, and doesn't aim well.

#include "engine/input/hit.h"
#include "game/core/save/saved_stats.h"
#include "game/core/stats.h"
#include "game/core/view/camera_movement_controller.h"
#include "game/economy/gift_item.h"
#include "game/pets/tutorial_pets.h"
#include "game/room/care/bath_controller.h"
#include "support/little_game.h"
#include "support/session.h"

namespace {

using Room::Pet::TutorialDog;
using Dog = Pet::RoomPetBehaviour;

// Null counts as not shown, so an empty reference or a failed Find can be passed in as it is.
bool IsShown(const Object* one) { return one && one->IsActiveInHierarchy(); }
Vec2 Seen(Vec3 place) { return Vec2(Camera::Main()->WorldToScreen(place)); }

// DoWhatIsShown makes at most one gesture a call, for the first hint that matches in its fixed
// order, so the tests call it once a round and let time pass in between.
class Child : public engine::Driver {
 public:
  using Driver::Driver;
  // Looked up anew on every call, so no reference to the dog is held while the child visits a
  // game. It throws when the room is empty or its first pet is another kind of dog.
  TutorialDog& Puppy() { return dynamic_cast<TutorialDog&>(*Dog::PetsInRoom().at(0)); }

  // False when nothing is shown.
  bool DoWhatIsShown() {
    TutorialDog& dog = Puppy();
    const PetUiModule& bubbles = *dog.GetUiModule();
    if (IsShown(dog.cradleTapTutorialHand.get())) return TapOn(*bubbles.hatchButton);
    if (IsShown(dog.wakeUpTutorialHand.get())) return TapOn(*bubbles.wakeUpButton);
    if (IsShown(dog.tapTutorialHand.get())) return TapOn(*bubbles.needTagHolder);
    if (IsShown(dog.dragTutorialHand.get())) {
      // The need's state picks the action, and the place of that action's object is where the dog
      // has to be dropped.
      const Vec3 wish = ActionControllerBase::GetSpecificAction(dog.GetCurrentNeed()->state)->object().Position();
      // The drop misses by 60 and 50 on the screen, about 78 in all, and still has to count.
      DragTo(Seen(dog.GetAnimControl()->object().ToWorld({0, 1, 0})), Seen(wish + Vec3(0, 0.7f, 0)) + Vec2(60, -50), 0.5f);
      return true;
    }
    // A hand outside the view is passed over, which leaves the turn to the arrows below that bring
    // it into view.
    for (const auto* gift : engine::Scenes::Active().GetAll<GiftItem>())
      if (IsShown(gift->hintHand.get()) && IsInView(gift->object())) return TapAt(Seen(gift->object().Position() + Vec3(0, 0.7f, 0))), true;
    for (const char* arrow : {"HUD/Frame/Left", "HUD/Frame/Right"})
      if (IsShown(Find(arrow))) return Tap(arrow), true;
    const auto* sponge = engine::Scenes::Active().Get<BathSponge>();
    if (!sponge || !IsShown(sponge->hand.get())) return false;
    DragTo(Seen(sponge->object().Position()), Seen(dog.Position()));
    return true;
  }

  void BeginLesson() {
    Wait(2);
    Tap("Club/Frame/Bar/PlayButton");
    SavedStats::SetStat(Stats::DRESSUP_PANEL_SHOWN, 1);
  }

  // The machine has a hand, and so has the games' button.
  bool SeesTwoWaysToTheGames() {
    const GiftItem& machine = dynamic_cast<GiftItem&>(*Puppy().arcadeGiftBox);
    // Each try does whatever is shown, not necessarily the machine, so other hints may use up some
    // of the 20.
    for (int tries = 0; tries < 20 && !machine.IsUnboxed(); ++tries) DoWhatIsShown(), Wait(1);
    EXPECT_TRUE(machine.IsUnboxed() && IsShown(machine.hintHand.get()));
    const Object& button = *Find("HUD/Frame/Games/Hand");
    // Being active isn't enough: a hand that is still more than half transparent doesn't count as
    // seen.
    return WaitUntil([&] { return IsShown(&button) && button.Get<engine::Image>()->color.a > 0.5f; }, 6);
  }

 private:
  // Only the horizontal place counts, from 60 to 1860: a gift at 1900 is 940 from the middle and
  // so out of view.
  static bool IsInView(const Object& thing) { return std::abs(Seen(thing.Position()).x - 960) < 900; }
  bool TapOn(const Object& button) {
    // Corners 0 and 2 lie diagonally, so half their sum is the middle of the button.
    const auto corners = button.Rectangle()->WorldCorners();
    TapAt(Seen((corners[0] + corners[2]) * 0.5f));
    return true;
  }
};

}  // namespace

TEST(Lesson, LeadsThroughWhoDoesOnlyWhatIsShown) {
  const TemporaryFolder data("lesson");
  Session([&] {
    Child child({.draw = false, .scene = "DogRoom", .seed = 4, .data = data});
    child.BeginLesson();
    const auto points = [&] { return IsShown(child.Puppy().cradleTapTutorialHand.get()); };
    EXPECT_TRUE(child.WaitUntil(points, 5));
    // The child does nothing meanwhile, so the hand has to go away by itself.
    EXPECT_TRUE(child.WaitUntil([&] { return !points(); }, 7)) << "lies there for ever";
    int lost = 0, longest = 0;  // seconds without anything to do
    bool looksAway = true;
    for (int second = 0; second < 400 && Dog::tutorialProgress < Dog::MAX_TUTORIAL_STEP; ++second) {
      child.Wait(1);
      if (Dog::tutorialProgress == 4) {
        EXPECT_TRUE(child.WaitUntil([&] { return IsShown(child.Find("HUD/Frame/Right/Hand")); }, 10)) << "the present is out of sight";
        // The good case takes the full six seconds, because the second hand must stay away all
        // that time.
        EXPECT_FALSE(child.SeesTwoWaysToTheGames());
        VisitLittleGame(child);
      }
      // The flag is only exchanged once step 2 is reached, so the view is pushed aside exactly
      // once.
      if (Dog::tutorialProgress == 2 && std::exchange(looksAway, false))
        CameraMovementController::instance->UpdateHorizontalPosition(-33);  // and finds the way back
      // A busy dog needs nobody, except when it can be woken.
      const bool waits = !child.Puppy().IsBusy() || child.Puppy().GetUiModule()->WakeUpButtonEnabled();
      // Three idle rounds with a waiting dog give 1, 2, 3; the next hint sets lost back to 0 while
      // longest stays 3.
      lost = child.DoWhatIsShown() || !waits ? 0 : lost + 1;
      longest = std::max(longest, lost);
    }
    EXPECT_EQ(Dog::tutorialProgress, Dog::MAX_TUTORIAL_STEP) << "here it was lost";
    EXPECT_LE(longest, 12);

    const Object& bonus = *child.Find("Daily Bonus/Panel");
    const auto bathes = [&] { return child.Puppy().GetCurrentState() == PetTypes::State::Bathing; };
    const auto& sponge = *engine::Scenes::Active().Get<BathSponge>();
    bool sawSponge = false, isDisturbed = false;
    ASSERT_TRUE(bathes());
    // The condition also keeps watch: the flags gather over every look, so a single moment of
    // disturbance is enough to fail.
    child.WaitUntil(
        [&] {
          sawSponge |= IsShown(sponge.hand.get());
          isDisturbed |= IsShown(&bonus) || (IsShown(sponge.hand.get()) && child.Find("HUD/Frame/Eggs/Hand")->Get<Image>()->color.a > 0.5f);
          return !bathes();
        },
        40);
    EXPECT_TRUE(sawSponge && !isDisturbed) << "the first bath has to be understood";
    EXPECT_TRUE(child.WaitUntil([&] { return IsShown(&bonus); }, 20));
  });
}

TEST(Lesson, ThePuppyDoesNotHideThePresentThatAHandShows) {
  const TemporaryFolder data("present");
  Session([&] {
    Child child({.draw = false, .scene = "DogRoom", .seed = 4, .data = data});
    child.BeginLesson();
    for (int second = 0; second < 200 && Dog::tutorialProgress < 3; ++second) child.Wait(1), child.DoWhatIsShown();
    const GiftItem& bed = dynamic_cast<GiftItem&>(*child.Puppy().bedGiftBox);
    ASSERT_TRUE(child.WaitUntil([&] { return IsShown(bed.hintHand.get()); }, 15));
    // Aims at the same spot, 0.7 above the present, that DoWhatIsShown taps, and asks whether the
    // dog is hit there first.
    const auto isHidden = [&] {
      const engine::Hit hit = engine::HitWorld(Seen(bed.object().Position() + Vec3(0, 0.7f, 0)));
      return hit.object && hit.object->IsInside(child.Puppy().object());
    };
    // Passes only if the dog stays out of the way for the whole 30 seconds.
    EXPECT_FALSE(child.WaitUntil(isHidden, 30)) << "led before it";
    // Now it is put in the way on purpose, to see that it leaves by itself.
    child.Puppy().SetPosition(bed.object().Position() + Vec3(0.5f, 0, -2));
    child.Wait(0.1f);
    EXPECT_TRUE(isHidden());
    EXPECT_TRUE(child.WaitUntil([&] { return !isHidden(); }, 8)) << "stays there";
    // A single action has to open the bed, so its hand must still be the first hint in the child's
    // order.
    child.DoWhatIsShown();
    EXPECT_TRUE(bed.IsUnboxed());
  });
}
