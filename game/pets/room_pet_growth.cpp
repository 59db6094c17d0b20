// How a room pet grows: an egg that hatches when the player says so, a child that grows older while one plays with it, birthdays,
// and an adult. It always wears the child's skin; how old it looks is the weight of the animation "06age" over everything else.

#include "game/core/branches.h"
#include "game/core/log.h"
#include "game/core/save/player_controller.h"
#include "game/core/save/saved_stats.h"
#include "game/core/sound/haptic_feedback_controller.h"
#include "game/core/sound/sounds_controller.h"
#include "game/core/stats.h"
#include "game/pets/room_pet_behaviour.h"
#include "kit/analytics/quill_pulse_events_manager.h"
#include "kit/core/saved_data.h"

namespace Pet {

namespace {
void SendPetEvent(const std::string& statName, int value) {
  QuillPulseEventsManager::SendCustomEvent("Player Behavior", "Progress", "Pets", statName, value);
}
int PlayTime() { return static_cast<int>(Quillon::SavedData::total_play_time); }
}  // namespace

// --- hatching -----------------------------------------------------------------------------------

void RoomPetBehaviour::Hatch() {
  if (stage != Stage::Baby) return;
  currentState = State::Hatching;
  if (kidAdultStageVisual) kidAdultStageVisual->SetActive(false);
  if (babyStageVisual) babyStageVisual->SetActive(true);
  curHatchTime -= Time::Delta();
  remainingStateTime = curHatchTime;
  if (curHatchTime <= 0) {
    // This is read before the stat is written further down; afterwards every pet would look like
    // one that had hatched before, and none would say hello.
    const bool isNewborn = GetStatByBreed(Stats::PREVIOUSLY_HATCHED) != 1;
    if (!isNewborn || hatchConfirmed) {
      if (petAudioSource) petAudioSource->Stop();
      if (kidAdultStageVisual) kidAdultStageVisual->SetActive(true);
      if (babyStageVisual) babyStageVisual->SetActive(false);
      stage = Stage::Child;
      animNames.UpdateNames(*this);
      // Idling comes before SayHello, which sets its own state; the other way round the greeting's
      // state would be overwritten.
      SetState(State::Idling);
      SavedStats::SetStat(EnumName(breed) + "_" + Stats::PREVIOUSLY_HATCHED, 1);
      if (petAnimationsController) {
        petAnimationsController->SetSkin(GetSkinName());
        RememberDefaultSkin();
        if (IsSparkleBreed(breed)) petAnimationsController->SetAnimation("08sparkle", 8).SetLoop();
        if (isNewborn) StartRoutine(SayHello());
      }
    } else if (petUiModule) {
      petUiModule->EnableHatchButton();
    }
  }
  if (petUiModule) petUiModule->UpdateTimer(remainingStateTime, *this);
}

// Nothing disturbs the first look that pet and player exchange: it hops out of its basket, looks up and is glad. Wishes come later.
Routine RoomPetBehaviour::SayHello() {
  SetState(State::AnimatingMovement);
  co_await Played(*petAnimationsController, "child00hello");
  // Something else may have changed the state during the animation, and that newer state must
  // stay.
  if (currentState == State::AnimatingMovement) SetState(State::Idling);
}

void RoomPetBehaviour::SetHatchConfirmed() {
  SetAge(0, 0);  // before the egg counts as hatched: it has slept, not lived
  SavedStats::SetStat(EnumName(breed) + "_" + Stats::HATCH_CONFIRMED, 1);
  if (!hatchParticlesPrefab.empty()) engine::Templates::Make(hatchParticlesPrefab, &object());
  Sounds::SoundsController::PlayShot(Format("VQ-{0}-growup", EnumName(species)));
  HapticFeedbackController::Pulse(HapticDuration::Heavy);
  // The stage does not change here. This flag lets the next call of Hatch finish, once the
  // countdown has reached zero.
  hatchConfirmed = true;
  if (TutorialFinished()) {
    SetNextNeedStats(-1);
  } else {
    DisableTutorialHands();
    IncreaseTutorialStep();
    UpdateTutorial();
  }
  if (petUiModule) petUiModule->DisableHatchButton();
  SendPetEvent(Format("{0}_hatched", EnumName(breed)), PlayTime());
}

// The stored confirmation counts, not the stage, so a confirmed egg that is still counting down is
// included. An empty room gives false.
bool RoomPetBehaviour::IsAnyPetHatched() {
  const auto pets = PetsInRoom();
  return std::any_of(pets.begin(), pets.end(), [](auto* pet) { return pet->GetStatByBreed(Stats::HATCH_CONFIRMED) == 1; });
}

// --- age ----------------------------------------------------------------------------------------

void RoomPetBehaviour::SetAge(float newAgeAlpha, int newAge) {
  SetAgeAlpha(newAgeAlpha);
  HandleAgeDataUpdate(newAge);
  SetAgeAlphaAnimation();
  SetAgeScale();
}

// Time away adds at most a tenth of the whole growth time, and nothing to an egg.
void RoomPetBehaviour::SetAgeAlpha(float newAgeAlpha) {
  if (GetStatByBreed(Stats::HATCH_CONFIRMED) != 1) return void(ageAlpha = 0);
  const int away = PlayerController::instance ? PlayerController::instance->secondsSinceLastSave : 0;
  // If the table gave 100 for maxAge, the limit would be 100 * 60 * 0.1 = 600: an hour away (3600)
  // adds 600, 200 seconds add 200. Without a table the limit is 0 and time away adds nothing.
  const float most =
      birthdayProgressionSO ? birthdayProgressionSO->GetAlphaFromAge(static_cast<float>(birthdayProgressionSO->maxAge)) * 60 * 0.1f : 0;
  ageAlpha = newAgeAlpha + Clamp(static_cast<float>(away), 0.0f, most);
}

void RoomPetBehaviour::HandleAgeDataUpdate(int newAge) {
  // An age of 0 together with a confirmed adult transition means a grown pet, which gets the
  // table's maxAge. Any other age is taken as it is.
  const bool isGrown = newAge == 0 && GetStatByBreed(Stats::ADULT_TRANSITION_CONFIRMED) == 1;
  age = isGrown && birthdayProgressionSO ? birthdayProgressionSO->maxAge : newAge;
}

void RoomPetBehaviour::SetAgeAlphaAnimation() {
  if (!petAnimationsController) return;
  petAnimationsController->StopAnimationOnTrack(6);
  agingTrackEntry = petAnimationsController->SetAnimation("06age", 6).SetLoop().CurrentEntry();
  agingTrackEntry->alpha = GetAgeAnimationAlpha();
}

void RoomPetBehaviour::SetAgeScale() {
  // The table's value is a share of the way from minScale to maxScale: with 0.5 and 1.0, a share
  // of 0.4 gives 0.5 + 0.4 * 0.5 = 0.7.
  if (birthdayProgressionSO) SetPetScale(minScale + birthdayProgressionSO->GetScaleFromAge(age) * (maxScale - minScale));
}
void RoomPetBehaviour::SetPetScale(float scale) {
  if (kidAdultStageVisual) kidAdultStageVisual->SetLocalScale(Vec3(scale));
}
void RoomPetBehaviour::UpdatePetScale() {
  // Growth tweens that still run would overwrite the look and size set below. The exchange leaves
  // 0 behind, so the same id is not cancelled twice.
  for (int& tween : growthTweens) Tweens::Cancel(std::exchange(tween, 0));
  SetAgeAlphaAnimation();
  SetAgeScale();
}

// A birthday that is due holds the pet at its present ageAlpha: the method returns before time is
// added, until age has gone up. Both flags are set by the delayed call in
// SetAdultTransitionConfirmed, so that neither a waiting birthday nor an unchanged step keeps the
// pet from becoming an adult.
void RoomPetBehaviour::UpdateAgeAlpha(bool skipAgeCheck, bool skipBirthdayCheck) {
  if (ageChangerActive || !birthdayProgressionSO) return;
  const BirthdayProgressionSO& table = *birthdayProgressionSO;
  if (!skipBirthdayCheck && table.HasReachedNextBirthday(ageAlpha, age) && TutorialFinished()) {
    // A pet in bed, busy, or in a room where dressing up goes on gets no birthday button. One that
    // is being dragged does not count as busy here.
    const bool isElsewhere =
        bedPositionIndex != -1 || (IsBusy() && currentState != State::Dragged) || ActiveBranch::IsDressupBranchActive();
    if (isElsewhere) {
      if (petUiModule) petUiModule->DisableTransitionButton();
    } else if (!unlockedNeed || !unlockedNeed->IsNeedValueBelowThreshold()) {
      if (petUiModule) petUiModule->EnableTransitionButton();
      if (stage == Stage::Child) {  // a child that waits for its first birthday asks for nothing else
        // The lock is also a mark: BecomeAdult finds it and picks a new need.
        if (unlockedNeed) unlockedNeed->value = 1, unlockedNeed->locked = true;
        currentFeeling = Feeling::Happy;
        SetEmotion(true);
      }
    }
    return;
  }
  if (petUiModule) petUiModule->DisableTransitionButton();
  // Steps keep the code below from running every frame. Were AGE_STEPS 2, an ageAlpha of 3.6 would
  // be step 7, and nothing more would happen until 4.0 made it step 8.
  const int step = static_cast<int>(std::floor(ageAlpha * AGE_STEPS));
  // Growth pauses when nobody has done anything with the pet for STOP_GROWING_WITH_NO_ACTION_IN.
  if (timeSinceLastAction < STOP_GROWING_WITH_NO_ACTION_IN) ageAlpha += Time::Delta();
  if (!skipAgeCheck && step <= previousAgeStep) return;
  previousAgeStep = step;
  if (adultTransitionConfirmed && stage != Stage::Adult && stage != Stage::Baby) BecomeAdult();
}

void RoomPetBehaviour::BecomeAdult() {
  SetAdultTransitionConfirmed(false);
  if (petUiModule) petUiModule->DisableTransitionButton();
  if (!birthdayEnabled && petAnimationsController) petAnimationsController->SetAnimation("07ageDiaperPacifier", 7).SetLoop();
  // The call above leads to another UpdateAgeAlpha a moment later; the stage is Adult by then, so
  // this method is not entered again.
  stage = Stage::Adult;
  // Adults sleep only when they are put to bed; and what a child did without while it waited for its birthday comes back.
  if (unlockedNeed && (unlockedNeed->state == State::Sleeping || unlockedNeed->locked)) ChangeNeed();
  animNames.UpdateNames(*this);
  Log::MessageFormat(LogArea::Aging, "{0} became adult!", EnumName(breed), Colors::yellow);
}

// With false, a pet whose table has no birthdays left is turned away before anything is stored.
// The stat is written at once, but the flag that UpdateAgeAlpha reads follows 0.3 seconds later.
void RoomPetBehaviour::SetAdultTransitionConfirmed(bool skipMaxAgeCheck) {
  if (!skipMaxAgeCheck && birthdayProgressionSO && !birthdayProgressionSO->HasBirthdaysLeft(age)) return;
  SavedStats::SetStat(EnumName(breed) + "_" + Stats::ADULT_TRANSITION_CONFIRMED, 1);
  SendPetEvent(Format("{0}_adult_reached", EnumName(breed)), PlayTime());
  Tweens::Call(*this, 0.3f, [this] {
    adultTransitionConfirmed = true;
    UpdateAgeAlpha(true, true);
    animNames.UpdateNames(*this);
  });
}

// --- birthdays ----------------------------------------------------------------------------------

void RoomPetBehaviour::StartBirthday() {
  if (ActiveBranch::IsAnyBranchActive()) return Log::Message("Cannot enter birth day sequence, since other branch is active!");
  Log::Message(Name() + " is starting birthday sequence!");
  // A registered handler takes over the whole birthday, including the growing; nothing below runs
  // then.
  if (PetNeighbours::startBirthday) return PetNeighbours::startBirthday(*this);
  // Nobody gives a party: the pet grows where it stands.
  if (petUiModule) petUiModule->DisableTransitionButton();
  SetAdultTransitionConfirmed(false);
  // The age goes up after the transition check, which looks at the old age, and before
  // AnimatePetGrowth, which goes from age - 1 to age.
  IncreaseAge();
  if (!birthdayParticlesPrefab.empty()) engine::Templates::Make(birthdayParticlesPrefab, &object());
  Sounds::SoundsController::PlayShot(Format("VQ-{0}-growup", EnumName(species)));
  HapticFeedbackController::Pulse(HapticDuration::Heavy);
  AnimatePetGrowth();
  if (petAnimationsController) StartRoutine(Rejoice());
}

// It tickles from the paws to the ears; then it tries out its new legs.
Routine RoomPetBehaviour::Rejoice() {
  StopWalking(true);
  SetState(State::AnimatingMovement);
  co_await Played(*petAnimationsController, "adult00birthdayGrow");
  SetRotationToLookAt(Position() + Vec3(1, 0, 0));
  co_await Played(*petAnimationsController, "adult00birthdayGrowHappy");
  if (currentState == State::AnimatingMovement) SetState(State::Idling);
}

void RoomPetBehaviour::IncreaseAge() {
  ++age;
  SendPetEvent(Format("{0}_{1}", EnumName(breed), "age_reached"), age);
}

void RoomPetBehaviour::AnimatePetGrowth() {
  if (!birthdayProgressionSO || !petAnimationsController) return;
  // Starting from the weight now shown avoids a jump in the look.
  const float from = agingTrackEntry ? agingTrackEntry->alpha : 0;
  const Tween look = Tweens::Value(*this, from, GetAgeAnimationAlpha(), 2, [this](float alpha) {
    petAnimationsController->StopAnimationOnTrack(6);
    agingTrackEntry = petAnimationsController->SetAnimation("06age", 6).SetLoop().CurrentEntry();
    agingTrackEntry->alpha = alpha;
  });
  // With scales from 0.6 to 1.0 and table values 0.5 and 0.75, the pet grows from 0.8 to 0.9.
  const Tween size = Tweens::Value(*this, birthdayProgressionSO->GetScaleFromAge(age - 1), birthdayProgressionSO->GetScaleFromAge(age), 2,
                                   [this](float scale) { SetPetScale(minScale + (maxScale - minScale) * scale); });
  // UpdatePetScale needs these ids to stop the growth halfway.
  growthTweens = {look.Id(), size.Id()};
}

}  // namespace Pet
