/*
 * Lets a friend share its pet's life: the pet's sleep and play become its own actions, the pet's
 * feelings its face, and trips elsewhere end what it was doing and put it beside the pet. SetUp
 * ties the two; before that, the questions about the pet answer as if it stood still and had
 * nothing to do.
 */
#include "game/sanctuary/companions/pet_companion_controller.h"

namespace Companion {

REGISTER_COMPONENT(PetCompanionController);

void PetCompanionController::SetUp(PetBehaviour* ownPet, CompanionBreed newBreed) {
  SetBreedAndSkin(newBreed);
  // Without a pet it stops after the skin, and a pet from an earlier call stays.
  if (!ownPet) return;
  if (ownPet->sortingGroup) SetSortingLayer(ownPet->sortingGroup->sortingLayer);
  if (ownPet->petAnimationsController)
    EnableBoneFollower(*ownPet->petAnimationsController->GetSkeletonAnimation(), "companionFollowTarget" + EnumName(movementType));
  TeleportToPet(false);
  pet = ownPet;
}

void PetCompanionController::OnHandleAction(State state) {
  if (state != State::InteractingWithPets && state != State::Sleeping) {
    if (currentState == State::Sleeping) SetToHappy();  // it wakes with its pet, and leaves the bed with it
    return;
  }
  if (state == State::Sleeping && pet && pet->WasState({State::WalkingToAction}))
    return;  // the pet only jumps in; it comes when that one lies
  // The state is stored first because SetAction gets no argument.
  stateAfterWalking = state;
  SetAction();
}

void PetCompanionController::OnEmotionChange(CompanionEmotion newEmotion) {
  // Asleep, it keeps its sleeping face whatever the pet feels; OnHandleAction makes it happy when
  // it wakes.
  if (currentState == State::Sleeping || !pet) return;
  if (newEmotion == CompanionEmotion::Sleepy) SetToSleepy();
  else if (newEmotion == CompanionEmotion::Sad) SetToSad();
  else SetToHappy();
}

// --- where its pet goes -------------------------------------------------------------------------

void PetCompanionController::PrepareForDressup() {
  CancelAllActions();
  // Written after the cancelling, so that DressUp holds whatever that did to the state.
  currentState = State::DressUp;
  SetToHappy();
  SetUseTeleport(true);
}
void PetCompanionController::PrepareForBirthday() {
  CancelAllActions();
  currentState = State::DressUp;
  if (animControl) animControl->SetAnimation(SPECIAL_COMPANION_ANIM, SPECIAL_TRACK).SetLoop();
  TeleportToPet(true);
  // The pet's side is taken over after the teleport, once the friend stands in its new place.
  SetRotation(GetPetRotation());
  SetToHappy();
}
void PetCompanionController::ReturnToArea() {
  TeleportToPet(false);
  currentState = State::Idling;
  // Takes back the teleporting that PrepareForDressup switched on.
  SetUseTeleport(false);
}
void PetCompanionController::MoveFromScene() {
  CancelAllActions();
  currentState = State::Disabled;
  TeleportToPet(true);
}

}  // namespace Companion
