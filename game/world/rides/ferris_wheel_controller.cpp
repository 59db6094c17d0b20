/*
 * Turns the wheel in an endless routine and lets pets off and on between two quarters. The wheel's
 * routine and the pet's hand over through standsFor_: StandFor sets it, the climbing pet's routine
 * clears it at its end, and the wheel waits until it is empty. The pet at the step is assignedPet;
 * climbing in puts it into a cabin and frees the step for another. Lights and star run on
 * animation tracks of their own.
 */
#include "game/world/rides/ferris_wheel_controller.h"

#include "game/core/sound/sounds_controller.h"
#include "game/things/decor_data.h"

REGISTER_COMPONENT(FerrisWheelController);

using State = PetTypes::State;

void FerrisWheelController::OnFirstRun() {
  // OnEnabled does nothing until this is set, so the first run sets it and then calls OnEnabled
  // itself. Each later enabling starts music, lights and turning anew.
  hasBegun_ = true;
  // Changes of other decor items arrive here as well, hence the comparison of ids.
  DecorData::onThemeChanged.Add(*this, [this](const std::string& id, Decor::Theme theme) {
    if (id == decorItem) PlayRotationSound(theme);
  });
  OnEnabled();
}
void FerrisWheelController::OnEnabled() {
  if (!hasBegun_) return;
  PlayRotationSound(DecorData::GetSelectedTheme(decorItem));
  PlayLightsAnimation();
  animationsController->SetAnimation("03star", 3).SetLoop();
  StartRoutine(Turn());
}

void FerrisWheelController::PlayLightsAnimation() {
  animationsController->SetAnimation("02lights" + std::to_string(Random::Range(1, 4)), 2).SetOnComplete(*this, [this](auto&) {
    PlayLightsAnimation();
  });
}
void FerrisWheelController::PlayRotationSound(Decor::Theme theme) {
  const char* music = theme == Decor::Theme::Special1 ? SPIN_LOOP_SOUND_SPECIAL : SPIN_LOOP_SOUND_DEFAULT;
  if (Sounds::SoundsController::instance && !animationsController->audioSources.empty())
    Sounds::SoundsController::instance->PlayOnce(music, true, animationsController->audioSources[0].get(), 0);
}

// --- the wheel ----------------------------------------------------------------------------------

// After the quarter k the cabin 5 - k stands at the step. Whoever it stands for may be taken away: then it goes on.
Routine FerrisWheelController::Turn() {
  const auto goesOn = [this] { return !standsFor_; };
  while (true) {
    SetOpen(true);
    // Runs 2, 3, 4, 1 and round again: the index starts at 1, so the first quarter played is 1 % 4
    // + 1 = 2.
    spinIndex_ = spinIndex_ % 4 + 1;
    const std::string quarter = "00spin" + std::to_string(spinIndex_);
    animationsController->SetAnimation(quarter, 0, true);
    co_await Seconds(animationsController->GetAnimationDuration(quarter));

    // The vector counts from 0, so cabin number 5 - k has index 4 - k. After quarter 2 that is
    // index 2, the cabin whose animations end in 3.
    Cabin& cabin = cabins.at(static_cast<std::size_t>(4 - spinIndex_));
    // Only a cabin with a pet counts, and it comes by once in four quarters, so one count is one
    // full turn. With an amount of 1 the pet gets out the next time its cabin is at the step.
    if (cabin.pet && ++cabin.roundsSpun >= spinWheelRoundsAmount) {
      StandFor(*cabin.pet, "00jumpOut" + std::to_string(5 - spinIndex_));
      GoOnWith(*cabin.pet, JumpOut(*cabin.pet, cabin));
      co_await Until(goesOn);
    }
    // Comes after the exit, so a cabin that has just been left can be filled during the same stop.
    if (assignedPet && IsUsing(*assignedPet) && !cabin.pet) {
      StandFor(*assignedPet, "00jumpIn" + std::to_string(5 - spinIndex_));
      GoOnWith(*assignedPet, ClimbIn(*assignedPet, cabin));
      co_await Until(goesOn);
    }
  }
}

void FerrisWheelController::StandFor(PetBehaviour& pet, const std::string& wheelAnimation) {
  standsFor_ = &pet;
  // Lasts for the stop only; the loop in Turn opens it again before the next quarter.
  SetOpen(false);
  animationsController->SetAnimation("01stop", 1);
  animationsController->SetAnimation(wheelAnimation, 0, true);
}

std::size_t FerrisWheelController::GetOccupiedCabinAmount() const {
  return static_cast<std::size_t>(std::count_if(cabins.begin(), cabins.end(), [](const Cabin& cabin) { return bool(cabin.pet); }));
}

// --- its pets -----------------------------------------------------------------------------------

// Waits at the step until an empty cabin comes by.
Routine FerrisWheelController::Course(PetBehaviour& pet) {
  pet.SetRotation(PetTypes::Rotation::Left);
  pet.GetAnimControl()->SetAnimation(pet.animNames.idle.GetRandom({0, 5}), 0).SetLoop();
  // Ends at once, as the pet only has to stand there. Turn starts the climbing when an empty cabin
  // is at the step.
  co_return;
}

Routine FerrisWheelController::ClimbIn(PetBehaviour& pet, Cabin& cabin) {
  AnimationsController& body = *pet.GetAnimControl();
  // Taken before the first wait, so the cabin counts as occupied during the climb and is found
  // again if the pet is taken away midway.
  cabin.pet = &pet;
  cabin.roundsSpun = 0;
  pet.SetRotation(PetTypes::Rotation::Left);
  co_await Played(body, "adult00mapFerrisWheelJumpStart");
  ClimbOnto(pet, *cabin.placeHolder, body.GetAnimationDuration("adult00mapFerrisWheelJump"));
  co_await Played(body, "adult00mapFerrisWheelJump");
  co_await Played(body, "adult00mapFerrisWheelJumpEnd");
  body.SetAnimation(Random::Pick(happyAnimations), 0).SetLoop();
  body.SetAnimation("adult01mapFerrisWheel", 1).SetLoop();
  assignedPet = nullptr;  // the next one may come
  standsFor_ = nullptr;
}

Routine FerrisWheelController::JumpOut(PetBehaviour& pet, Cabin& cabin) {
  AnimationsController& body = *pet.GetAnimControl();
  // Looked up once and used for both the jump and PutDown, so the pet is put down just where it
  // lands.
  const Vec3 landing = FindLanding(*exitPos);
  // The length of the first exit animation serves for all four cabins, so the four have to last
  // equally long.
  const float duration = animationsController->GetAnimationDuration("00jumpOut1");
  body.SetEmptyAnimation(1);
  ClimbDown(pet, duration);
  pet.SimulateJumpAnimation(0.87f * duration, 0.97f * duration, *jumpOutBoneFollower, landing);
  co_await Played(body, "adult00mapFerrisWheelJumpStart");
  co_await Played(body, pet.animNames.sleep.jump);
  co_await Played(body, "adult00mapFerrisWheelJumpEnd");
  PutDown(pet, landing);
  // The cabin is freed before the wheel is released, so that Turn finds it empty when it goes on.
  cabin.pet = nullptr;
  standsFor_ = nullptr;
  Leave(pet);
}

void FerrisWheelController::ResetObjectMidAction(PetBehaviour& pet) {
  // Does nothing for a pet that has not climbed on yet. Such a pet may already have a cabin and a
  // waiting wheel, so both are cleared below; otherwise the cabin would stay taken and Turn would
  // go on waiting.
  PutDown(pet, FindLanding(*exitPos));
  for (Cabin& cabin : cabins)
    if (cabin.pet == &pet) cabin.pet = nullptr;
  if (standsFor_ == &pet) standsFor_ = nullptr;
}
