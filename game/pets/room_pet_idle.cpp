// What a room pet does when nobody asks anything of it, and how it feels meanwhile.

#include "engine/scene/running.h"
#include "game/core/log.h"
#include "game/core/sound/haptic_feedback_controller.h"
#include "game/core/sound/sounds_controller.h"
#include "game/pets/room_pet_behaviour.h"

namespace Pet {

namespace {

const Vec3 STRAIGHT_ON(4, 2, 0);  // from its feet

// The first limits how long a need or a birthday keeps a pet from other activities, the second how
// long it stays put while it is sad or has a birthday, and the third is the interval at which an
// idle pet checks whether its place is a good one.
constexpr float LONGEST_ASKING = 40, STANDS_WHILE_ASKING = 18, LOOKS_AROUND = 2;  // seconds

// What is dragged past, the finger, a pet that is on its way here; none: nothing. `spot` is put where the finger is.
Object* WhatComesBy(const RoomPetBehaviour& pet, Object& spot) {
  // The order is the precedence: a held object wins over the finger, and the finger over other
  // pets. Of several walking pets the first in the list is taken, not the nearest.
  constexpr float kNear = 5;
  Object* held = PetNeighbours::clickedObject();
  if (held && glm::distance(held->Position(), pet.Position()) < kNear) return held;
  const Camera* camera = Camera::Main();
  if (camera && engine::Pointer::IsDown()) {
    const Vec2 finger = engine::Pointer::Touches().front().position;
    // The depth is the pet's distance from the camera along z, which puts the finger in the pet's
    // plane: a camera at z -10 and a pet at z 2 give 12.
    const Vec3 at = camera->ScreenToWorld(finger, pet.Position().z - camera->object().Position().z);
    if (std::abs(at.x - pet.Position().x) < kNear) return spot.SetPosition(at), &spot;
  }
  for (const auto& other : RoomPetBehaviour::petsInRoom)
    if (other && other != &pet && other->IsPetWalkingOrFlying() && glm::distance(other->Position(), pet.Position()) < kNear)
      return &other->object();
  return nullptr;
}

bool IsBeforeShownGift(Vec3 place) {
  bool found = false;
  engine::EachRunning<NeedGift>([&](const NeedGift& gift) { found |= gift.IsShownBehind(place); });
  return found;
}

// Another one stands so near that they hide each other, or their wishes do.
bool IsInAHeap(const RoomPetBehaviour& pet) {
  return std::any_of(RoomPetBehaviour::petsInRoom.begin(), RoomPetBehaviour::petsInRoom.end(), [&](const Ref<RoomPetBehaviour>& other) {
    if (!other || other == &pet || other->IsPetWalkingOrFlying()) return false;
    const Vec3 way = glm::abs(other->Position() - pet.Position());
    // Both limits must hold, and height does not count. Pets 1.5 apart in x and 1 in z are a heap;
    // 1.5 and 4 are not.
    return way.x < 2 && way.z < 3;
  });
}

}  // namespace

// --- what to do next ----------------------------------------------------------------------------

void RoomPetBehaviour::ChooseIdleAction() {
  if (currentState != State::Idling) {
    timeSinceLastIdleAnimation = 0;
    return;
  }
  if (WantsToDropMiniBall()) return SetState(State::DropMiniBall);
  if (PlaySadIdle() || PlayOrdinaryIdle() || StartSomething()) return;
  const auto looks = [](float seconds) { return static_cast<int>(seconds / LOOKS_AROUND); };
  // The division turns the running time into a count of two-second intervals, so the places are
  // checked once per interval. From 3.98 to 4.03 the count goes from 1 to 2 and the check runs;
  // from 4.03 to 4.08 it does not.
  if (looks(timeSinceLastWalking + Time::Delta()) > looks(timeSinceLastWalking) &&
      ((IsInAHeap(*this) && !HasBirthday()) || IsBeforeShownGift(Position()) ||
       (TutorialFinished() && IsBehindInterface(Position())))) {  // nobody stays there
    timeSinceLastWalking = 0;
    return RandomizeWalkTarget();
  }
  // StartWalkingSequence may decide to stay. It leaves the timer alone then, so it is asked again
  // on the next idle frame.
  if (timeSinceLastWalking >= WALKING_COOLDOWN) StartWalkingSequence();
  for (float* timer : {&timeSinceLastIdleAnimation, &timeSinceLastIdleAction, &timeSinceLastWalking, &timeSinceLastCloseUp,
                       &timeSinceLastInteractionWithPets, &timeSinceLastHappyEmotion, &timeSinceLastSadEmotion})
    *timer += Time::Delta();
  if (specialPower) timeSinceLastSpecialAction += Time::Delta();
}

bool RoomPetBehaviour::IsGoodToStandAt(Vec3 place) const { return !IsBeforeShownGift(place) && PetBehaviour::IsGoodToStandAt(place); }

bool RoomPetBehaviour::PlaySadIdle() {
  if (currentFeeling != Feeling::Sad || timeSinceLastSadIdleAnimation < sadIdleAnimationCurrentWaitTime) return false;
  ResetSpecialActionController();
  // A tired child plays nothing here, yet the wait is drawn anew and the turn counts as used, just
  // as for an adult.
  if (!IsCurrentNeedNull() && currentNeed->state == State::Sleeping) {
    if (IsAdult()) PlayThen(animNames.sadEmotions.sleepyCondition, [this] { LoopIdle(); });
  } else {
    // SetFeeling calls SetEmotion(false) again and again while the pet is sad; with this flag off,
    // those calls cannot put the unhappy face back on track 1 during the animation. Both callbacks
    // switch it on again, so an interrupted animation does not leave the face blocked.
    canSetEmotion = false;
    petAnimationsController->SetEmptyAnimation(1);
    petAnimationsController->SetAnimation(animNames.sadEmotions.unhappyCondition, 0)
        .SetOnComplete(*this,
                       [this](auto&) {
                         LoopIdle();
                         SetEmotion(true);
                       })
        .SetOnInterrupt(*this, [this](auto&) { SetEmotion(true); });
  }
  timeSinceLastSadIdleAnimation = 0;
  sadIdleAnimationCurrentWaitTime = Random::Range(sadIdleAnimationFrequencyRange.x, sadIdleAnimationFrequencyRange.y);
  return true;
}

bool RoomPetBehaviour::PlayOrdinaryIdle() {
  if (currentFeeling == Feeling::Sad || timeSinceLastIdleAnimation < currentIdleAnimationWaitTime) return false;
  if (Random::Range(0, 3) == 0 && IsAdult()) {
    // The wait is not reset here, but ChooseIdleAction does that as soon as it sees the pet in
    // another state.
    if (breed == Breed::portoDog && HasMiniBall()) return SetState(State::DropMiniBall), true;
    PlaySpecialIdleAnimation();
  } else {
    // Breeds and stages have different numbers of idles: the pick stays within what there is.
    const int most = std::min(IsAdult() ? 6 : 5, animNames.idle.GetListCount());
    if (most > 1) PlayThen(animNames.idle.GetByIndex(Random::Range(1, most)), [this] { LoopIdle(); });
  }
  currentIdleAnimationWaitTime = Random::Range(idleAnimationsFrequencyRange.x, idleAnimationsFrequencyRange.y);
  timeSinceLastIdleAnimation = 0;
  return true;
}

// The button is the sign of a waiting birthday: UpdateAgeAlpha switches it on and off. A pet
// without a UI module never counts as having one.
bool RoomPetBehaviour::HasBirthday() const { return petUiModule && petUiModule->IsTransitionButtonActive(); }

// A close-up, the breed's power, or one of the room's activities. A pet that needs something waits for that instead.
bool RoomPetBehaviour::StartSomething() {
  if (HasBirthday() && timeSinceLastIdleAction < LONGEST_ASKING) return false;
  if (timeSinceLastCloseUp >= CLOSE_UP_COOLDOWN && TutorialFinished() && ComeCloser()) return true;
  // A power may force its start before the cooldown is over, but it still needs a sequence, and
  // StartSpecialActionSequence still refuses a pet that is busy or needs something.
  if (specialPower && (timeSinceLastSpecialAction >= SPECIAL_ACTION_COOLDOWN || specialPower->ShouldForceStartExecuteSequence()) &&
      specialPower->HasExecuteSequence() && StartSpecialActionSequence()) {
    Log::MessageFormat(LogArea::Default, "Action {0} was chosen for {1}!", EnumName(specialPower->GetSpecialActionState()), Colors::red,
                       EnumName(breed), Colors::red);
    return true;
  }
  // One that nobody hears goes and plays, and asks again afterwards.
  const bool asks = currentNeed && (timeSinceLastNeed < LONGEST_ASKING || !TutorialFinished());
  if (timeSinceLastIdleAction < IDLE_ACTION_COOLDOWN || asks) return false;
  std::vector<ActionControllerBase*> actions = ActionControllerBase::GetAllAvailableActions(IsAdult());
  StayAround(actions);
  // This is reset before any action is tried, so a round in which all of them fail also waits for
  // the full cooldown.
  timeSinceLastIdleAction = 0;
  while (!actions.empty()) {
    ActionControllerBase* chosen = Random::Pick(actions);
    Log::MessageFormat(LogArea::Default, "Action {0} was chosen for {1}!", EnumName(chosen->actionType), Colors::red, EnumName(breed),
                       Colors::red);
    SetWalkToAction(chosen);
    // A pet that is still idle was not taken by the action. Erasing that action makes the list
    // shorter each time, so the loop must end.
    if (currentState != State::Idling) return true;
    std::erase(actions, chosen);  // nobody to meet there
  }
  Log::Message("No actions were available, defaulting to walking!", Colors::red, LogArea::PetActions);
  StartWalkingSequence();
  return true;
}

// Rooms are long, and pets shall play where the player is; only now and then does one want what is far. What has no place, like a meeting,
// can be anywhere.
void RoomPetBehaviour::StayAround(std::vector<ActionControllerBase*>& actions) {
  if (Random::Range(0, 4) == 0) return;
  const auto isNear = [](ActionControllerBase* action) {
    const Object* thing = action->GetTargetObject();
    return thing && std::abs(thing->Position().x - Camera::Main()->object().Position().x) < A_SHORT_WAY;
  };
  // The camera is tested first because isNear uses it unchecked. If nothing is near, the list
  // stays whole; otherwise a pet far from everything would have nothing left to do.
  if (!Camera::Main() || std::none_of(actions.begin(), actions.end(), isNear)) return;
  std::erase_if(actions, [&](auto* action) { return action->GetTargetObject() && !isNear(action); });
}

// A pet with a need does not come, nor does one for which the close-up has no room. Nothing is
// reset in those cases, so StartSomething can go on to its other choices.
bool RoomPetBehaviour::ComeCloser() {
  ActionControllerBase* closeUp = ActionControllerBase::GetSpecificAction(State::Closeup);
  if (currentNeed || !closeUp || !closeUp->CanPetBeAssigned()) return false;
  SetWalkToAction(closeUp);
  timeSinceLastCloseUp = 0;
  timeSinceLastIdleAction = IDLE_ACTION_COOLDOWN;  // and then it goes and plays
  return true;
}

void RoomPetBehaviour::PlaySpecialIdleAnimation() {
  if (specialPower && specialPower->TryExecuteSpecialIdle(*this)) return;
  if (!petAnimationsController->AnimationExists(animNames.idle.idleSpecial)) return;  // not every breed has one
  if (breed == Breed::portoDog) petAnimationsController->SetAnimation(animNames.special.portal.spawnTreatPreparation, 0, true);
  const bool flies = breed == Breed::galaxyCat;
  // The effects run beside the animation and do not end with it, so both callbacks below have to
  // stop them.
  if (flies) FlyingController::StartFlyingEffects();
  petAnimationsController->SetAnimation(animNames.idle.idleSpecial, 0)
      .SetOnComplete(*this,
                     [this, flies](auto&) {
                       if (flies) FlyingController::StopFlyingEffects();
                       LoopIdle();
                     })
      .SetOnInterrupt(*this, [this, flies](auto&) {
        if (flies) FlyingController::StopFlyingEffects();
        ResetSpecialActionController();
      });
}

bool RoomPetBehaviour::StartSpecialActionSequence() {
  // StartSomething relies on the false: it then goes on to the room's activities. The timer is
  // reset only when the power really starts.
  if (IsBusy() || !IsCurrentNeedNull() || !specialPower) return false;
  Log::Message(Format("{0} is starting {1} sequence!", Name(), EnumName(specialPower->GetSpecialActionState())));
  StopWalking(false);
  SetState(specialPower->GetSpecialActionState());
  timeSinceLastSpecialAction = 0;
  return true;
}

void RoomPetBehaviour::StartWalkingSequence() {
  const Camera* camera = Camera::Main();
  // The viewport runs from 0 to 1 across the screen. Without a camera, -1 counts as elsewhere, and
  // the pet simply walks.
  const float place = camera ? camera->WorldToViewport(Position()).x : -1;
  // Who is sad or has a birthday wants to be seen: one that is elsewhere comes, one that is here only shifts now and then.
  if ((currentFeeling == Feeling::Sad || HasBirthday()) && place > 0.1f && place < 0.9f && timeSinceLastWalking < STANDS_WHILE_ASKING) return;
  RandomizeWalkTarget();
  timeSinceLastWalking = 0;
}

// --- feelings -----------------------------------------------------------------------------------

void RoomPetBehaviour::TellCompanion(PetCompanion::Emotion emotion) {
  if (companion) companion->OnEmotionChange(emotion);
}

// Called every frame, it makes a pet happy while its need is recent, or while it is occupied and
// not tired. During the tutorial, or when it is both occupied and tired, the feeling it had simply
// stays.
void RoomPetBehaviour::SetFeeling() {
  timeSinceLastSadIdleAnimation += Time::Delta();
  timeSinceLastSleepyAnimation += Time::Delta();
  const bool isOccupied = IsBusy() && currentState != State::Dragged;
  if (timeSinceLastNeed < TIME_FOR_UNHAPPY_STATE || (isOccupied && !IsTired())) {
    currentFeeling = Feeling::Happy;
    return TellCompanion(PetCompanion::Emotion::Happy);
  }
  if (!TutorialFinished() || isOccupied) return;
  currentFeeling = Feeling::Sad;
  // False leaves canSetEmotion as it is, so a sad idle animation that has switched the face off is
  // respected.
  SetEmotion(false);
  if (currentState != State::Idling || timeSinceLastSleepyAnimation < SLEEPY_ANIMATION_FREQUENCY || IsCurrentNeedNull() ||
      currentNeed->state != State::Sleeping)
    return;
  const std::string body = petAnimationsController->GetCurrentAnimationName();
  // Sleepy eyes are put only over a plain idle or the sleepy animation itself; on any other body
  // animation they would not fit.
  if (!body.starts_with(IsAdult() ? "adult00idle" : "child00idle") && body != animNames.sadEmotions.sleepyCondition) return;
  if (IsAdult())
    petAnimationsController->SetAnimation(animNames.sadEmotions.sleepyYawning, 1).SetOnComplete(*this, [this](auto&) {
      petAnimationsController->SetAnimation(animNames.sadEmotions.sleepyEyes, 1).SetLoop();
    });
  else petAnimationsController->SetAnimation("adult01sleepyEyes", 1).SetLoop();
  TellCompanion(PetCompanion::Emotion::Sleepy);
  timeSinceLastSleepyAnimation = 0;
}

// The flag is stored even when there are no animations yet. For any feeling but Sad, track 1 is
// emptied; a tired pet returns before that track is touched, as SetFeeling puts the sleepy eyes
// there.
void RoomPetBehaviour::SetEmotion(bool enableSettingEmotion) {
  if (enableSettingEmotion) canSetEmotion = true;
  if (!petAnimationsController) return;
  if (currentFeeling != Feeling::Sad) return petAnimationsController->SetEmptyAnimation(1);
  if (!canSetEmotion || IsTired()) return;
  petAnimationsController->SetAnimation(animNames.sadEmotions.unhappyEmotion, 1);
  TellCompanion(PetCompanion::Emotion::Sad);
}

void RoomPetBehaviour::SetEmotion(const std::string& name) {
  petAnimationsController->SetAnimation(name, 2).SetOnComplete(*this, [this](auto&) { petAnimationsController->SetEmptyAnimation(2); });
}
// It plays on track 2, over the face on track 1, and frees the track afterwards. Without
// resetTimer the planned time of the next happy emotion does not change.
void RoomPetBehaviour::SetRandomHappyEmotion(bool resetTimer) {
  petAnimationsController->SetAnimationWithPlaceholder(animNames.happyEmotions.GetRandom(), 2).SetOnComplete(*this, [this](auto&) {
    petAnimationsController->ResetTrack(2);
  });
  if (!resetTimer) return;
  timeSinceLastHappyEmotion = 0;
  happyEmotionCurrentWaitTime = Random::Range(happyEmotionFrequencyRange.x, happyEmotionFrequencyRange.y);
}
void RoomPetBehaviour::SetRandomSadEmotion(bool resetTimer) {
  petAnimationsController->SetAnimationWithPlaceholder(animNames.sadEmotions.GetRandom(), 2).SetOnComplete(*this, [this](auto&) {
    petAnimationsController->ResetTrack(2);
  });
  if (!resetTimer) return;
  timeSinceLastSadEmotion = 0;
  sadEmotionCurrentWaitTime = Random::Range(sadEmotionFrequencyRange.x, sadEmotionFrequencyRange.y);
}

// --- looking around -----------------------------------------------------------------------------

// Eyes are quicker than feet: they are already where the pet will go, and show whom it has noticed.
void RoomPetBehaviour::SetEyesTarget() {
  auto* eyes = petAnimationsController ? petAnimationsController->Get<engine::EyeLook>() : nullptr;
  if (!eyes || !eyesTargetInFront) return;
  const bool isOnItsWay = IsState({State::Walking, State::WalkingToAction}) || IsPetWalkingOrFlying();
  const Object* wanted = isOnItsWay && currentActionController ? currentActionController->GetTargetObject() : nullptr;
  Object* seen = cameraEyesTarget.get();  // the player
  if (currentState == State::Idling) {
    if (Object* noticed = WhatComesBy(*this, *eyesTargetInFront)) seen = noticed;
  } else if (currentState != State::Closeup && (isOnItsWay || IsStateAfterWalking({State::InteractingWithPets}))) {
    // This object also serves as the finger's place in WhatComesBy, so its position is set again
    // in either case below.
    seen = eyesTargetInFront.get();
    // Within a distance of 1 the target would be at the pet's own feet, so it looks ahead instead.
    if (wanted && glm::distance(wanted->Position(), Position()) > 1) seen->SetPosition(wanted->Position() + Vec3(0, 0.6f, 0));
    else seen->SetLocalPosition(STRAIGHT_ON);
  }
  eyes->target = seen;
}

// Only a pet that is walking to an action or snapping to it clears the way. Others within 2 step
// aside if they are idle and have no birthday going on.
void RoomPetBehaviour::MovePetsThatAreTooClose() {
  const bool comesThrough = (isWalking && currentState == State::WalkingToAction) || currentState == State::SnappingToAction;
  if (!comesThrough) return;
  for (const auto& other : petsInRoom)  // nobody comes or goes by stepping aside
    if (other && other != this && !other->birthdayEnabled && other->currentState == State::Idling &&
        glm::distance(other->Position(), Position()) < 2)
      other->RandomizeWalkTarget();
}

void RoomPetBehaviour::PerformDragging() {
  performingNeedAutonomously = false;
  SetEmotion(true);
  if (TutorialFinished()) return;
  // The time adds up from call to call, so several short drags can teach it as well as one of more
  // than half a second.
  timePassedSinceDragging += Time::Delta();
  if (timePassedSinceDragging > 0.5f) SetDraggingLearned();
}

// An egg hatches. A pet likes to be petted, whatever it does; one that has nothing to do comes for more.
void RoomPetBehaviour::OnStroked() {
  if (stage == Stage::Baby) return petUiModule ? petUiModule->PressHatchButton() : void();
  if (!petAnimationsController) return;
  if (!heartParticles.empty()) engine::Templates::Make(heartParticles, &object());
  HapticFeedbackController::Pulse(HapticDuration::Light);
  // A pet asleep in its bed gets hearts, a pulse and a snore, but is not disturbed: no happy face,
  // and it does not get up.
  const bool isAsleep = currentState == State::Sleeping && isInBed;
  Sounds::SoundsController::PlayShot(Format(isAsleep ? "VQ-{0}-snore" : "VQ-{0}-happy", EnumName(species)));
  if (isAsleep) return;
  SetRandomHappyEmotion(true);
  // This does not wait for CLOSE_UP_COOLDOWN, but ComeCloser still refuses a pet that needs
  // something.
  if (currentState == State::Idling && !birthdayEnabled) ComeCloser();
}

// Another grown pet that has not met anybody for a while.
PetBehaviour* RoomPetBehaviour::FindPetToInteractWith() {
  for (RoomPetBehaviour* other : PetsInRoom())
    if (other != this && other->object().IsActiveInHierarchy() && other->IsAdult() && !other->IsBusy() &&
        other->timeSinceLastInteractionWithPets >= INTERACTION_WITH_PETS_COOLDOWN)
      return other;
  return nullptr;
}

// --- dirt ---------------------------------------------------------------------------------------

void RoomPetBehaviour::UpdateDirt() {
  if (currentState == State::Sleeping || !petAnimationsController) return;
  if (!unlockedNeed || unlockedNeed->state != State::Bathing) {  // nobody is dirty without a wish to bathe
    if (dirt1Set || dirt2Set || dirt3Set) RemoveDirt();
    return;
  }
  const DirtAnimations& dirt = animNames.dirt;
  const auto show = [&](bool& isSet, const std::string& level) {
    // The exchange returns the old flag, so a level is started once and not again on every call.
    if (!std::exchange(isSet, true)) petAnimationsController->SetAnimation(level, 4);
  };
  const float value = unlockedNeed->value;
  if (value < 0.05f) {
    // The loop is tested before show, which sets dirt3Set; after it the loop would never start.
    if (!dirt3Set) petAnimationsController->SetAnimation(dirt.dirty, 3).SetLoop();
    show(dirt3Set, dirt.dirt3);
  } else if (value < 0.4f) {
    show(dirt2Set, dirt.dirt2);
  } else if (value < 0.8f) {
    show(dirt1Set, dirt.dirt1);
  } else {
    RemoveDirt();
  }
}

void RoomPetBehaviour::RemoveDirt() {
  if (petAnimationsController) {
    petAnimationsController->SetEmptyAnimation(4);
    petAnimationsController->SetEmptyAnimation(3);
  }
  dirt1Set = dirt2Set = dirt3Set = false;
}

void RoomPetBehaviour::HandleDirtActiveStateEvents(const std::string& event) {
  // The flags stay set here, so UpdateDirt does not bring a level already shown back while it is
  // hidden. The event enableDirt clears them, and the level for the present value starts again.
  if (event == "disableDirt") {
    petAnimationsController->SetEmptyAnimation(4);
    petAnimationsController->SetEmptyAnimation(3);
  } else if (event == "enableDirt") {
    dirt1Set = dirt2Set = dirt3Set = false;
    UpdateDirt();
  }
}

}  // namespace Pet
