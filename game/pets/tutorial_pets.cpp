/*
 * Leads the player through the first pets' lessons and answers, for the room's buttons, whether a
 * lesson is over and whether an egg is in view. The saved step, tutorialProgress, drives it all:
 * IncreaseTutorialStep raises and stores it and opens up what comes next, and UpdateTutorial then
 * plays the lead-in of the new step once. Independently of that, OnFrame asks in each frame which
 * hand would help now and lets it appear and vanish by a timer. The FinishTutorial shortcuts skip
 * the lessons and load a room scene again.
 */
#include "game/pets/tutorial_pets.h"

#include "game/core/ground/walk_bounds_manager.h"
#include "game/core/panels/buttons_controller.h"
#include "game/core/room_contract.h"
#include "game/core/save/player_controller.h"
#include "game/core/save/saved_stats.h"
#include "game/core/session/game_manager.h"
#include "game/core/session/scenes_management.h"
#include "game/core/stats.h"
#include "game/core/view/camera_movement_controller.h"
#include "game/core/view/camera_position_hints.h"
#include "kit/analytics/quill_pulse_events_manager.h"
#include "kit/core/saved_data.h"

AT_START(ProgramStart, [] {
  ButtonsController::isLessonOver.Answer(engine::Program(), [] {
    const auto hasTaught = [](const Ref<Pet::RoomPetBehaviour>& pet) {
      return pet && Pet::RoomPetBehaviour::IsTutorialPet(pet->breed) && pet->stage != PetTypes::Stage::Baby &&
             pet->GetCurrentState() != PetTypes::State::AnimatingMovement && pet->TutorialFinished();  // it still says hello
    };
    // Asked before any pet is looked at, so a hatched cat or bunny cannot end the lesson while the
    // dogs' steps still run.
    if (Pet::RoomPetBehaviour::tutorialProgress < Pet::RoomPetBehaviour::TUTORIAL_STEP_AFTER_FIRST_MINI_GAME) return false;  // the dogs' comes first
    return std::any_of(Pet::RoomPetBehaviour::petsInRoom.begin(), Pet::RoomPetBehaviour::petsInRoom.end(), hasTaught);
  });
  ButtonsController::isEggInView.Answer(engine::Program(), [] {
    const auto isSeen = [](const Ref<Pet::RoomPetBehaviour>& pet) {
      if (!pet || pet->stage != PetTypes::Stage::Baby || !pet->object().IsActiveInHierarchy() || !Camera::Main()) return false;
      const float x = Camera::Main()->WorldToViewport(pet->Position()).x;
      // Only the horizontal place counts, from 0 at the left edge to 1 at the right: an egg at 1.2
      // is off to the right and not in view.
      return x > 0 && x < 1;
    };
    return std::any_of(Pet::RoomPetBehaviour::petsInRoom.begin(), Pet::RoomPetBehaviour::petsInRoom.end(), isSeen);
  });
});

namespace Pet {

bool RoomPetBehaviour::TutorialFinished() {
  // For dogs the answer here does not depend on their step. Other species are done from level 3
  // on; at level 2 they are still learning.
  if (species == Species::dog) return true;
  return RoomContract::getCurrentLevel() > 2;
}

}  // namespace Pet

namespace Room::Pet {

using ::Pet::RoomPetBehaviour;

namespace {

constexpr Vec3 kBedArrow{-26, 0, 0}, kArcadeArrow{5, 0, 0};  // where the dog room has its bed and its arcade machine
constexpr float kBesideBedX = -21.8f;  // the bed's present stays free for a finger
constexpr float kHalfAPuppy = 2.2f;
constexpr float kUntilOpened = 3600;
constexpr float kPointsFor = 6;  // seconds; then it leaves the child alone for a while

bool IsSeen(Vec3 place) {
  // A strip of 3% at each side counts as unseen, so that a thing barely showing still gets an
  // arrow. Without a camera the place counts as seen, and FindWayTo relies on this: it returns
  // before it uses the camera.
  const float x = Camera::Main() ? Camera::Main()->WorldToViewport(place).x : 0.5f;
  return x > 0.03f && x < 0.97f;
}

// The common part of both shortcuts: a grown pet without a tutorial.
void FinishNeedsTutorial(RoomPetBehaviour& pet) {
  pet.SetAge(1, 0);
  pet.SetHatchConfirmed();
  pet.SetAdultTransitionConfirmed(false);
  // Only the stored step is written, not tutorialProgress, so this has to come before the scene is
  // loaded again.
  SavedStats::SetStat(Stats::TUTORIAL_PROGRESS, 8);
  ScenesManagement::instance->ReloadCurrentScene();
}

}  // namespace

REGISTER_COMPONENT(TutorialDog)
    .Operation("SetHatchConfirmed", &RoomPetBehaviour::SetHatchConfirmed)
    .Operation("StartBirthday", &RoomPetBehaviour::StartBirthday)
    .Operation("FinishNeedIncrease", &RoomPetBehaviour::FinishNeedIncrease);
REGISTER_COMPONENT(TutorialCat)
    .Operation("SetHatchConfirmed", &RoomPetBehaviour::SetHatchConfirmed)
    .Operation("StartBirthday", &RoomPetBehaviour::StartBirthday)
    .Operation("FinishNeedIncrease", &RoomPetBehaviour::FinishNeedIncrease);
REGISTER_COMPONENT(TutorialBunny)
    .Operation("SetHatchConfirmed", &RoomPetBehaviour::SetHatchConfirmed)
    .Operation("StartBirthday", &RoomPetBehaviour::StartBirthday)
    .Operation("FinishNeedIncrease", &RoomPetBehaviour::FinishNeedIncrease);

// --- hands --------------------------------------------------------------------------------------

void TutorialDog::OnFrame() {
  RoomPetBehaviour::OnFrame();
  // While the game is paused the timer stands still too, and a hand already shown stays.
  if (GameManager::instance->IsGamePaused()) return;
  const Ref<Object> helpful = FindHelpfulHand();
  if (helpful != hand_) {
    // Called while hand_ is still the old hand, which would otherwise stay visible. It also sets
    // the timer to zero, so the new hand waits its full time.
    DisableTutorialHands();
    hand_ = helpful;
  }
  if (!hand_) return;
  waited_ += Time::Delta();
  const bool isEasy = stage == Stage::Baby || !currentNeed, points = hand_->IsActive();
  // One timer serves both halves: a hidden hand waits for SHOWN_AFTER, or SHOWN_AFTER_IF_EASY with
  // an egg or without a need, then points for 6 seconds, hides and waits again.
  if (waited_ < (points ? kPointsFor : isEasy ? SHOWN_AFTER_IF_EASY : SHOWN_AFTER)) return;
  hand_->SetActive(!points);
  waited_ = 0;
}

// The first rule that fits decides, and an empty result means no hand. The close-up stands before
// the check for the last step, so a pet of age 0 still gets its stroking hand when the lessons are
// over.
Ref<Object> TutorialDog::FindHelpfulHand() const {
  if (currentState == State::Closeup) return age == 0 && !IsBeingStroked() ? petTutorialHand : nullptr;
  if (tutorialProgress >= MAX_TUTORIAL_STEP) return nullptr;
  if (stage == Stage::Baby) return cradleTapTutorialHand;
  if (petUiModule->WakeUpButtonEnabled()) return wakeUpTutorialHand;
  // Stands before the question for a need, because this lesson leads to the machine whether or not
  // the puppy wants something.
  if (tutorialProgress == 4) return FindWayTo(kArcadeArrow);
  if (!currentNeed || IsBusy()) return nullptr;
  if (tutorialProgress == 3 && bedGiftBox && !bedGiftBox->IsUnboxed()) return FindWayTo(kBedArrow);
  const ActionControllerBase* wish = ActionControllerBase::GetSpecificAction(currentNeed->state);
  // A missing activity counts as far. Dragging is shown only while it is still unlearned and the
  // goal is in view; otherwise the hand shows a tap.
  const bool isFar = !wish || !IsSeen(wish->object().Position());
  return draggingLearned_ || isFar ? tapTutorialHand : dragTutorialHand;
}

// What waits there has a hand of its own.
Ref<Object> TutorialDog::FindWayTo(Vec3 place) const {
  if (IsSeen(place)) return nullptr;
  // With the camera at 0, the bed at -26 gets the left hand and the arcade machine at 5 the right
  // one, each only while it is out of view.
  return place.x < Camera::Main()->object().Position().x ? leftTutorialHand : rightTutorialHand;
}

// Or thanks for it: a hand would only cover its face.
bool TutorialDog::IsBeingStroked() const {
  const std::string motion = petAnimationsController->GetCurrentAnimationName(0);
  return motion == animNames.closeUp.idleInteraction || motion == animNames.closeUp.idleReaction || motion == animNames.closeUp.down;
}

// Also when somebody is at it.
void TutorialDog::DisableTutorialHands() {
  // The hand is hidden but not forgotten: if it still helps in the next frame, it comes back after
  // a full wait.
  if (hand_) hand_->SetActive(false);
  waited_ = 0;
}

// --- steps --------------------------------------------------------------------------------------

void TutorialDog::IncreaseTutorialStep() {
  ++tutorialProgress;
  // Stored at once, so a game closed in the middle of a lesson goes on from this step.
  SavedStats::SetStat(Stats::TUTORIAL_PROGRESS, tutorialProgress);
  if (CameraPositionHints::instance) CameraPositionHints::instance->DisableHints();  // it has led there
  if (tutorialProgress == 3) ShowBed();
  // LeadToArcade asks for the same points later; the key stored by GiveXpOnce keeps them from
  // being given twice.
  if (tutorialProgress == 4) GiveXpOnce(4);  // whoever taps the games' button at once still comes home to a new level
  if (ButtonsController::instance) ButtonsController::instance->TryToEnableButtons();  // the next lesson may need one
  if (tutorialProgress > LAST_STEP_IN_THE_FRONT_ROOM && WalkBoundsManager::instance)
    WalkBoundsManager::instance->EndTutorialWalkingClampX();
  // What follows belongs to the last step alone. The event has its own stored mark besides, so
  // reaching the step again does not send it twice.
  if (tutorialProgress != MAX_TUTORIAL_STEP) return;
  SetNextNeedStats(-1);
  if (SavedStats::GetStat(Stats::FINISHED_TUTORIAL_EVENT_SENT) != 1) {
    QuillPulseEventsManager::SendCustomEvent("Player Behavior", "Progress", "Tutorial", "tutorial_finished",
                                             static_cast<int>(Quillon::SavedData::total_play_time));
    SavedStats::SetStat(Stats::FINISHED_TUTORIAL_EVENT_SENT, 1);
  }
  SetMaxTimeSinceLastCloseUp();
}

void TutorialDog::UpdateTutorial() {
  if (prevTutorialIndex_ >= tutorialProgress) return;  // each step once
  // Noted before the switch, so a call that comes back during the same step ends above. Only the
  // current step is played: after a jump from 1 to 3, the lead-in of 2 is left out.
  prevTutorialIndex_ = tutorialProgress;
  switch (tutorialProgress) {
    case 1:
      GiveXpOnce(1);
      LeadTo(State::Eating);
      break;
    case 2: LeadTo(State::Drinking); break;
    case 3: LeadToBed(); break;
    case 4: LeadToArcade(); break;
    case 5:
      if (PlayerController::instance)
        PlayerController::instance->PerformMoneyAddition(std::max(0, 50 - PlayerController::player->GetMoney()));
      break;
    default: break;
  }
}

void TutorialDog::GiveXpOnce(int step) {
  // Each step has its own key, such as tutorial_4_xp_given, and any value but 0 means that the
  // point has been given.
  const std::string key = Format("tutorial_{0}_xp_given", step);
  if (SavedStats::GetStat(key) != 0) return;
  RoomContract::addXp(1, false);
  SavedStats::SetStat(key, 1);
}

void TutorialDog::LeadTo(State care) {
  const ActionControllerBase* thing = ActionControllerBase::GetSpecificAction(care);
  if (thing && CameraPositionHints::instance) CameraPositionHints::instance->ShowArrowHint(thing->object().Position(), false);
}

// It arrives while the puppy still drinks: the view shows both. A narrow window first stays with the puppy.
void TutorialDog::ShowBed() {
  CameraMovementController* view = CameraMovementController::instance.get();
  if (!view) return;
  const auto [left, right] = view->GetCameraXOutsideBounds();
  // A little less than half the width, which leaves a margin at the edge.
  const float half = (right - left) / 2.8f;
  // The middle between puppy and bed, but never so far left that the puppy drops out. With the
  // puppy at 0 the middle is -13. A width of 56 gives a limit of 2.2 - 20 = -17.8, and -13 holds;
  // a width of 28 gives 2.2 - 10 = -7.8, and the view stops there.
  view->UpdateHorizontalPosition(std::max((Position().x + kBedArrow.x) / 2, Position().x + kHalfAPuppy - half), 1.2f, Ease::InOutSine);
}

void TutorialDog::LeadToBed() {
  const bool isClosed = bedGiftBox && !bedGiftBox->IsUnboxed();
  if (CameraPositionHints::instance) CameraPositionHints::instance->ShowArrowHint(kBedArrow, isClosed);
  if (isClosed) bedGiftBox->EnableHintHand(kUntilOpened);
  // The view moves only for a closed present that is out of sight, to -23.9, halfway between the
  // bed and the spot where the puppy will stand.
  if (isClosed && CameraMovementController::instance && !IsSeen(kBedArrow))
    CameraMovementController::instance->UpdateHorizontalPosition((kBedArrow.x + kBesideBedX) / 2, 1.2f, Ease::InOutSine);
  if (IsInBed()) return;
  // Plain Walking, not WalkingToAction: on arrival WalkTargetReached lets the puppy idle beside
  // the bed instead of starting an activity.
  SetState(State::Walking);
  WalkToTarget({kBesideBedX, 0, Random::Range(3.0f, 5.0f)});
}

void TutorialDog::LeadToArcade() {
  if (!ActionControllerBase::GetSpecificAction(
          State::Arcade)) {  // nothing to play with here: on to the next lesson, with what it would bring
    GiveXpOnce(4);
    RoomContract::addXp(50, false);
    // The step has to rise before UpdateTutorial is called again, or its guard would take the call
    // for a repetition and step 5 would not bring its money.
    IncreaseTutorialStep();
    return UpdateTutorial();
  }
  LockAllStats(nullptr);
  GiveXpOnce(4);
  if (CameraPositionHints::instance)
    CameraPositionHints::instance->ShowArrowHint(kArcadeArrow, arcadeGiftBox && !arcadeGiftBox->IsUnboxed());
  if (arcadeGiftBox) arcadeGiftBox->EnableHintHand(kUntilOpened, true);
}

// --- shortcuts ----------------------------------------------------------------------------------

void TutorialDog::FinishTutorial() {
  SetAge(1, 0);
  SetHatchConfirmed();
  SetAdultTransitionConfirmed(false);
  RoomContract::setLevel(5);
  RoomContract::addXp(5000, false);
  // Each step is really gone through, so its points, money and unlocked buttons come as in play.
  // UpdateTutorial may raise the step itself when there is no arcade machine, which is why the
  // limit is asked again each time round.
  while (tutorialProgress < MAX_TUTORIAL_STEP) {
    IncreaseTutorialStep();
    UpdateTutorial();
  }
  // Comes after level and points have been raised, since these may decide which presents are
  // available, and before the room is loaded anew.
  RoomContract::onUnboxAvailableGifts();
  ScenesManagement::instance->LoadScene(Scenes::DogRoom, true);
}
void TutorialCat::FinishTutorial() { FinishNeedsTutorial(*this); }
void TutorialBunny::FinishTutorial() { FinishNeedsTutorial(*this); }

}  // namespace Room::Pet
