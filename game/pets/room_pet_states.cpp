// What a room pet does: its states, how it comes to its activities, and how it is taken out of them.

#include "game/core/panels/panels_controller.h"
#include "game/core/save/data_manager.h"
#include "game/core/session/scenes_management.h"
#include "game/core/time_away.h"
#include "game/pets/room_pet_behaviour.h"

namespace Pet {

// --- state --------------------------------------------------------------------------------------

void RoomPetBehaviour::SetState(State state) {
  // Asking for the state it is already in does nothing, so whoever needs the entry work again has
  // to call ExecuteState itself, as SetIdleState does.
  if (state == currentState) return;
  if (stage == Stage::Baby) return engine::Log::Error(Format("[{0}] cannot SetState because stage is: {1}", Name(), EnumName(stage)));
  if (currentState == State::Dragged && stage == Stage::Child && breed == Breed::glitterBunny) ResetSpecialActionController();
  // Leaving sleep gives the bed free for others, except while decorEnabled is set: then the place
  // stays taken.
  if (currentState == State::Sleeping && !decorEnabled) FreeBed();
  // The refusal is decided before currentState changes, so a refused walk leaves the pet in the
  // state it had, only without its controller. Activities for which GetNeed finds nothing skip the
  // check.
  if (state == State::WalkingToAction && currentActionController) {
    const State type = currentActionController->actionType;
    if (const PetNeed* need = GetNeed(type)) {
      if (!CanPerformAction(type, State::WalkingToAction)) {
        currentActionController = nullptr;
        // Only an idling pet plays the refusal; in another state the request is dropped silently,
        // so that the running animation goes on.
        if (currentState == State::Idling)
          PlayThen(animNames.sadEmotions.refuseAction, [this] {
            ResetState(true);
            SetState(State::Idling);
          });
        return;
      }
      // The distance between the two pointers is the index of the need: for the third entry of
      // needs it is 2. This holds only as long as GetNeed returns a pointer into that same array.
      if (type == State::Sleeping) SetNextNeedStats(static_cast<int>(need - needs.data()));
    }
  }
  prevState = std::exchange(currentState, state);
  // Read before ExecuteState, which can come back into SetState (DropMiniBall without a machine
  // goes straight on to Idling) and overwrite prevState.
  if (prevState == State::Teleport) TeleportController::StopTeleportParticles();
  ExecuteState();
}

// Does the entry work of currentState without asking whether it has changed, so it can also be
// called to start that work again.
void RoomPetBehaviour::ExecuteState() {
  canSetEmotion = true;
  const State state = currentState;
  switch (state) {
    case State::Dragged:
      if (petAnimationsController) petAnimationsController->Unsubscribe();
      // A husky caught in the middle of a roll has its roll converted into the drag; starting the
      // usual drag loop here as well would play over it.
      if (breed == Breed::huskyDog && RollController::instance && RollController::instance->isRolling)
        RollController::instance->ConvertToDrag();
      else if (petAnimationsController) petAnimationsController->SetAnimation(animNames.care.userInteraction, 0).SetLoop();
      remainingStateTime = 0;
      break;
    case State::Idling:
      if (stage != Stage::Baby) {
        LoopIdle();
        // SetState turns a Baby away, so the cradle branch below is reached only by calling
        // ExecuteState directly.
        SetEmotion(false);
      } else if (cradleAnimationsController) {
        cradleAnimationsController->SetAnimation("idle", 0).SetLoop();
      }
      break;
    case State::Walking:
    case State::InteractingWithPets:
    case State::InteractingWithBall:
    case State::AnimatingMovement:
    case State::Teleport:
    case State::AfterActionAdjustingPos:
    case State::SnappingToAction:
    case State::Disabled: break;  // the movement or the activity drives them
    case State::DropMiniBall: DropMiniBall(true); break;
    case State::WalkingToAction:
      if (currentActionController) currentActionController->AssignPetToAction(*this);
      break;
    default:
      // The power's own state starts with IncreaseNeed. For the others an error is logged only if
      // the pet did not come through snapping or walking and no activity of this kind is found
      // either.
      if (specialPower && state == specialPower->GetSpecialActionState()) IncreaseNeed();
      else if (!WasState({State::SnappingToAction, State::WalkingToAction}) && !ActionControllerBase::GetSpecificAction(state))
        engine::Log::Error(Format("{0} action not found", EnumName(state)), Name());
  }
  // Comes after the switch, so the power sees the state in which the entry work has left the pet.
  // If that work called SetState, the power is told once from inside and once more here.
  if (specialPower) specialPower->OnPetStateChanged(*this);
}

// The activity goes first, then the power, then plain idling or walking; only one of them gets the
// turn. The cool-down starts anew in each case.
void RoomPetBehaviour::HandleAction() {
  if (specialPower) specialPower->OnPetHandleAction(*this);
  timeSinceLastAction = 0;
  if (currentActionController) currentActionController->ExecuteActionSequence(*this);
  else if (specialPower && currentState == specialPower->GetSpecialActionState()) specialPower->ExecuteSequence(*this);
  else if (currentState == State::Idling) LoopIdle();
  else if (currentState == State::Walking) SetState(State::Idling);
  // The companion hears the state after the turn: a pet that was just walking freely is reported
  // as Idling.
  if (companion) companion->OnHandleAction(currentState);
}

// --- arriving -----------------------------------------------------------------------------------

void RoomPetBehaviour::WalkTargetReached() {
  if (currentState != State::WalkingToAction || !currentActionController) return SetToIdle(true);
  const State type = GetStateAfterWalking();
  const float nearEnough = currentActionController->nearEnough;
  // An infinite nearEnough means that any place of arrival will do, and the check is skipped.
  if (nearEnough < kInfinity && !EnsureTargetReachedIsCorrect(nearEnough)) return SetCurrentNeed();  // it still wants what it came for
  if (currentActionController->glides) {
    const Vec3 start = currentActionController->GetActionStartPosition(*this);
    // Farther than 0.01 from the start position, it takes on the new state at once but slides the
    // rest of the way, and the need grows only when it is there. At 0.5 away it slides; at 0.005
    // it goes on below as if it stood right.
    if (glm::distance(Position(), start) > 0.01f) {
      SetState(type);
      return AnimateMovementToPosition(start, false, State::None, [this] { IncreaseNeed(); });
    }
  }
  SetState(type);
  // Sleep does not fill the need yet: HandleAction runs the bed's sequence, and IncreaseNeed
  // follows in AfterSnappingActions.
  if (currentState == State::Sleeping) HandleAction();  // the bed lets it jump in first
  else IncreaseNeed();
}

void RoomPetBehaviour::ExecuteMidSnapActions(ActionControllerBase& action) {
  if (action.actionType == State::Sleeping && SleepPlaces::current) SleepPlaces::current->ExecuteMidSnapAction(*this);
}

void RoomPetBehaviour::FinishSnapping(ActionControllerBase& action) {
  if (action.actionType != State::Sleeping || !SleepPlaces::current) return AfterSnappingActions(action);
  // Written directly, without SetState, so no entry work runs before the preparation has been
  // played. When AfterSnappingActions later asks for Sleeping, SetState finds it already set and
  // returns.
  currentState = State::Sleeping;
  SetRotation(SleepPlaces::current->GetBedRotation(bedPositionIndex));
  SleepPlaces::current->EnableBedBoneFollower(*this);
  // The activity may be gone before the animation ends. The Ref is then empty, and the need is not
  // increased.
  PlayThen(animNames.sleep.sleepPrepare, [this, action = Ref(&action)] {
    if (action) AfterSnappingActions(*action);
  });
}

void RoomPetBehaviour::AfterSnappingActions(ActionControllerBase& action) {
  EnableUiModule();
  SetState(action.actionType);
  // Set before IncreaseNeed, which so finds the activity it belongs to.
  currentActionController = &action;
  IncreaseNeed();
}

void RoomPetBehaviour::ExecuteAfterRepositionSequence() {
  SetToObstacle();
  SetState(State::Idling);
  timeSinceLastWalking = WALKING_COOLDOWN;  // it makes room for the next one
  if (!TutorialFinished()) UpdateTutorial();
}

void RoomPetBehaviour::DropMiniBall(bool resetToIdleState) {
  // With a machine, the flag is handed on and the machine's sequence decides when the pet idles;
  // without one, the change happens here at once.
  if (ballsMachineData) ballsMachineData->ExecuteDropMiniBallSequence(resetToIdleState);
  else if (resetToIdleState) SetState(State::Idling);
}

void RoomPetBehaviour::PerformTeleport(float targetZ) {
  if (!HasMiniBall()) return PetBehaviour::PerformTeleport(targetZ);
  DropMiniBall(false);
  // The ball is put down first, and the jump waits for as long as that takes. The id is kept so
  // that CancelAllActions can still call off the waiting teleport.
  miniBallDropDelay = Tweens::Call(*this, GetMiniBallDropDuration(), [this, targetZ] { PetBehaviour::PerformTeleport(targetZ); }).Id();
}

// --- cancelling ---------------------------------------------------------------------------------

void RoomPetBehaviour::OnPetPickUp() {
  if (currentState == State::Sleeping) FreeBed();
  PetBehaviour::OnPetPickUp();
}

void RoomPetBehaviour::CancelAllActions(bool isMidAction) {
  needRoutine.Stop();
  if (!TutorialFinished()) {
    // During the tutorial a bath broken off counts as finished, before UpdateTutorial looks at the
    // progress.
    if (currentState == State::Bathing) FinishNeedIncrease(true);
    UpdateTutorial();
  }
  PetBehaviour::CancelAllActions(isMidAction);
  if (HasMiniBall() && !isMidAction) ballsMachineData->Lose();  // nobody waits until it has been put down
  // Setting the id to 0 in the same step keeps a later cancel from touching a call that is already
  // gone.
  Tweens::Cancel(std::exchange(miniBallDropDelay, 0));
  if (currentState != State::Teleport) return;
  if (petAnimationsController) petAnimationsController->RemoveEventHandleCallback(std::exchange(dirtEvents_, 0));
  // The marks are cleared before UpdateDirt, so the dirt is worked out anew although the teleport
  // did not reach its end.
  dirt1Set = dirt2Set = dirt3Set = false;
  UpdateDirt();
}

// Stops everything first, then looks whether the pet should sleep, and only then lets it idle. An
// egg is left alone. Without resetState the caller has to give the pet its next state.
void RoomPetBehaviour::ResetActions(bool resetState, bool allowToSetSleep) {
  if (stage == Stage::Baby) return;
  CancelAllActions(false);
  if (petAnimationsController) {
    // Both tracks are emptied before the sleep check, so an animation started by that check is not
    // wiped out again.
    petAnimationsController->StopAnimationOnTrack(0);
    petAnimationsController->StopAnimationOnTrack(1);
    petAnimationsController->SetToSetupPose();
  }
  const bool asleep = allowToSetSleep && SetToSleepIfNeeded();
  if (!asleep && isInBed) {
    isInBed = false;
    EnableUiModule();
  }
  if (resetState) SetIdleState(asleep);
}

void RoomPetBehaviour::SetIdleState(bool asleep) {
  if (asleep) return EnableUiModule();
  PlacePetToAvailableSpot();
  SetState(State::Idling);
  // For a pet that was idling already, SetState has done nothing, yet ResetActions has stopped its
  // animation; this call starts the loop again.
  ExecuteState();
}

void RoomPetBehaviour::ResetRoomPetActions() {
  for (RoomPetBehaviour* pet : PetsInRoom()) pet->ResetActions(true, true);
}

void RoomPetBehaviour::RemoveFromAction(bool allowToSetSleep) {
  ResetActions(false, allowToSetSleep);
  if (petDragController) petDragController->SetEnabled(false);
  // Has to follow ResetActions, which shows the module again for a pet taken out of its bed.
  DisableUiModule();
  if (petAudioSource) petAudioSource->Stop();
}

void RoomPetBehaviour::ReturnToAction(bool randomizePos) {
  // Cleared before anything else: EnableUiModule reads dressUpEnabled, and leaving sleep in
  // SetState reads decorEnabled.
  dressUpEnabled = decorEnabled = false;
  if (petDragController) petDragController->SetEnabled(true);
  EnableUiModule();
  // A sleeper keeps its place in bed, so neither the random position nor the companion's jump
  // follows.
  if (SetToSleepIfNeeded()) return;
  if (randomizePos) SetRandomPosition();
  SetState(State::Idling);
  if (!companion) return;
  companion->TeleportToPet(false);
  companion->SetState(State::Idling);
  companion->SetUseTeleport(false);
}

void RoomPetBehaviour::EnableUiModule() {
  if (petUiModule) petUiModule->object().SetActive(!birthdayEnabled && !dressUpEnabled);
}
void RoomPetBehaviour::ResetParent() {
  SetParent(petsContainer.get());
  EnableSortingGroup();
  ResetSortingOrder();
}
void RoomPetBehaviour::SetAlpha(float val) {
  if (petAnimationsController) petAnimationsController->SetAlpha(val);
  if (specialPower) specialPower->SetAlpha(val);
}

// --- wardrobe and decor mode --------------------------------------------------------------------

void RoomPetBehaviour::PrepareForDressUp(Vec3 startPosition, Rotation rotation) {
  branchEnterTime = Time::WallSeconds();
  DisableBoneFollower();
  posBeforeBranchChange = Position();
  // Set before RemoveFromAction, so that each EnableUiModule call on the way leaves the module
  // hidden.
  dressUpEnabled = true;
  RemoveFromAction(false);
  // Assigned directly because ExecuteState has no case for DressUp; it would land in the default
  // branch and be looked up as an activity.
  currentState = State::DressUp;
  SetPosition(startPosition);
  SetRotation(rotation);
  if (companion) companion->PrepareForDressup();
}

// The time spent in the wardrobe is handed over once for all pets, by the wardrobe itself.
void RoomPetBehaviour::ReturnFromDressUp() {
  SetAlpha(1);
  DisableBoneFollower();
  // Running tweens end before the old position is put back, so none of them carries the pet off
  // again. ReturnToAction then picks a random place unless it sleeps.
  Tweens::Cancel(object());
  SetPosition(posBeforeBranchChange);
  ReturnToAction(true);
}

// An egg has nothing to leave off, and stands where it stood afterwards.
void RoomPetBehaviour::MovePetFromScene(Vec3 newPos) {
  if (stage == Stage::Baby) {
    posBeforeBranchChange = Position();
    return SetPosition(newPos);
  }
  RemoveFromAction(false);
  PetBehaviour::MovePetFromScene(newPos);
}
void RoomPetBehaviour::ReturnPetToScene() {
  if (stage == Stage::Baby) {
    // For hatched pets ReturnToAction clears this, but an egg leaves before that.
    decorEnabled = false;
    return SetPosition(posBeforeBranchChange);
  }
  PetBehaviour::ReturnPetToScene();
  ReturnToAction(true);
}

// --- mini-games ---------------------------------------------------------------------------------

bool RoomPetBehaviour::CameBackFromMiniGame() {
  return ScenesManagement::instance->WasLastScene(
      {Scenes::Runner, Scenes::Match2, Scenes::BubbleShooter, Scenes::FindMissingObjects, Scenes::Jumper, Scenes::FindBunnies});
}

void RoomPetBehaviour::CompleteArcadeAction() {
  SetState(State::Idling);
  if (TutorialFinished()) RandomizeWalkTarget();
  ResetCurrentActionController();
}

void RoomPetBehaviour::RemovePetFromArcade() {
  // The selection is emptied before the pet is released, so a second call finds nobody and does
  // nothing.
  if (auto pet = std::exchange(selectedMiniGamePet, nullptr)) pet->CompleteArcadeAction();
}

std::pair<std::string, std::string> RoomPetBehaviour::GetMiniGamePetNameAndSkin() {
  const RoomPetBehaviour* chosen = selectedMiniGamePet.get();
  // Without a selection a random hatched pet plays: of one egg and one puppy it is always the
  // puppy. With eggs alone, both names come back empty.
  if (!chosen) {
    std::vector<RoomPetBehaviour*> hatched = PetsInRoom();
    std::erase_if(hatched, [](RoomPetBehaviour* pet) { return pet->stage == Stage::Baby; });
    if (hatched.empty()) return {};
    chosen = Random::Pick(hatched);
  }
  return {EnumName(chosen->breed), chosen->GetMiniGameSkinName()};
}

}  // namespace Pet
