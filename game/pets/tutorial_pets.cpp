#include "game/pets/tutorial_pets.h"

#include "game/core/panels/buttons_controller.h"
#include "game/core/room_contract.h"
#include "game/core/save/player_controller.h"
#include "game/core/save/saved_stats.h"
#include "game/core/session/scenes_management.h"
#include "game/core/stats.h"
#include "game/core/view/camera_position_hints.h"
#include "kit/analytics/quill_pulse_events_manager.h"
#include "kit/core/saved_data.h"

AT_START(ProgramStart, [] {
  ButtonsController::isLessonOver.Answer(engine::Program(), [] {
    const auto hasTaught = [](const Ref<Pet::RoomPetBehaviour>& pet) {
      return pet && Pet::RoomPetBehaviour::IsTutorialPet(pet->breed) && pet->stage != PetTypes::Stage::Baby &&
             pet->GetCurrentState() != PetTypes::State::AnimatingMovement && pet->TutorialFinished();  // it still says hello
    };
    if (Pet::RoomPetBehaviour::tutorialProgress < Pet::RoomPetBehaviour::TUTORIAL_STEP_AFTER_FIRST_MINI_GAME) return false;  // the dogs' comes first
    return std::any_of(Pet::RoomPetBehaviour::petsInRoom.begin(), Pet::RoomPetBehaviour::petsInRoom.end(), hasTaught);
  });
});

namespace Pet {

bool RoomPetBehaviour::TutorialFinished() {
  if (species == Species::dog) return true;
  return RoomContract::getCurrentLevel() > 2;
}

}  // namespace Pet

namespace Room::Pet {

using ::Pet::RoomPetBehaviour;

namespace {

constexpr Vec3 kBedArrow{-26, 0, 0}, kArcadeArrow{5, 0, 0};  // where the dog room has its bed and its arcade machine
constexpr float kWalkToBedX = -25.2f;

// The common part of both shortcuts: a grown pet without a tutorial.
void FinishNeedsTutorial(RoomPetBehaviour& pet) {
  pet.SetAge(1, 0);
  pet.SetHatchConfirmed();
  pet.SetAdultTransitionConfirmed(false);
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

void TutorialDog::ShowHandAfter(const Ref<Object>& hand, float seconds) {
  tutorialHandCallId_ = Tweens::Call(*this, seconds, [hand] {
                          if (hand) hand->SetActive(true);
                        }).Id();
}
void TutorialDog::ShowTutorialHandIfNeeded() {
  if (tutorialProgress == 0) ShowHandAfter(cradleTapTutorialHand, 4);
  else if (!draggingLearned_) ShowHandAfter(dragTutorialHand, 8);
  else if (!tappingLearned_) ShowHandAfter(tapTutorialHand, 8);
}
void TutorialDog::DisableTutorialHands() {
  Tweens::Cancel(tutorialHandCallId_);
  for (const auto* hand : {&tapTutorialHand, &dragTutorialHand, &petTutorialHand})
    if (*hand) (*hand)->SetActive(false);
}
void TutorialDog::SetTappingLearned() {
  if (TutorialFinished()) return;
  tappingLearned_ = true;
  DisableTutorialHands();
}
void TutorialDog::SetDraggingLearned() {
  draggingLearned_ = true;
  DisableTutorialHands();
}
void TutorialDog::ActivatePettingTutorialHand() {
  if (!TutorialFinished()) ShowHandAfter(petTutorialHand, 4);
}

// --- steps --------------------------------------------------------------------------------------

void TutorialDog::IncreaseTutorialStep() {
  ++tutorialProgress;
  SavedStats::SetStat(Stats::TUTORIAL_PROGRESS, tutorialProgress);
  if (tutorialProgress == 4) GiveXpOnce(4);  // whoever taps the games' button at once still comes home to a new level
  if (ButtonsController::instance) ButtonsController::instance->TryToEnableButtons();  // the next lesson may need one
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
  prevTutorialIndex_ = tutorialProgress;
  switch (tutorialProgress) {
    case 1: GiveXpOnce(1); [[fallthrough]];
    case 0:
    case 2: ShowTutorialHandIfNeeded(); break;
    case 3: LeadToBed(); break;
    case 4: LeadToArcade(); break;
    case 5:
      if (CameraPositionHints::instance) CameraPositionHints::instance->DisableHints();
      if (PlayerController::instance)
        PlayerController::instance->PerformMoneyAddition(std::max(0, 50 - PlayerController::player->GetMoney()));
      break;
    default: break;
  }
}

void TutorialDog::GiveXpOnce(int step) {
  const std::string key = Format("tutorial_{0}_xp_given", step);
  if (SavedStats::GetStat(key) != 0) return;
  RoomContract::addXp(1, false);
  SavedStats::SetStat(key, 1);
}

void TutorialDog::LeadToBed() {
  const bool isClosed = bedGiftBox && !bedGiftBox->IsUnboxed();
  if (CameraPositionHints::instance) CameraPositionHints::instance->ShowArrowHint(kBedArrow, isClosed);
  if (isClosed) bedGiftBox->EnableHintHand(60);
  if (IsInBed()) return;
  SetState(State::Walking);
  WalkToTarget({kWalkToBedX, 0, Random::Range(3.0f, 5.0f)});
}

void TutorialDog::LeadToArcade() {
  if (!ActionControllerBase::GetSpecificAction(
          State::Arcade)) {  // nothing to play with here: on to the next lesson, with what it would bring
    GiveXpOnce(4);
    RoomContract::addXp(50, false);
    IncreaseTutorialStep();
    return UpdateTutorial();
  }
  if (CameraPositionHints::instance) CameraPositionHints::instance->DisableHints();
  LockAllStats(nullptr);
  GiveXpOnce(4);
  if (CameraPositionHints::instance)
    CameraPositionHints::instance->ShowArrowHint(kArcadeArrow, arcadeGiftBox && !arcadeGiftBox->IsUnboxed());
  if (arcadeGiftBox) arcadeGiftBox->EnableHintHand(60, true);
}

// --- shortcuts ----------------------------------------------------------------------------------

void TutorialDog::FinishTutorial() {
  SetAge(1, 0);
  SetHatchConfirmed();
  SetAdultTransitionConfirmed(false);
  RoomContract::setLevel(5);
  RoomContract::addXp(5000, false);
  while (tutorialProgress < MAX_TUTORIAL_STEP) {
    IncreaseTutorialStep();
    UpdateTutorial();
  }
  RoomContract::onUnboxAvailableGifts();
  ScenesManagement::instance->LoadScene(Scenes::DogRoom, true);
}
void TutorialCat::FinishTutorial() { FinishNeedsTutorial(*this); }
void TutorialBunny::FinishTutorial() { FinishNeedsTutorial(*this); }

}  // namespace Room::Pet
