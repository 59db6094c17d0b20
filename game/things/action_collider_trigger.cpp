/*
 * Links a trigger volume to two kinds of dragging. When a pet is carried into it, the trigger adds
 * itself to that pet's drag controller and keeps the pet as the current one; when the object is
 * carried, it reports the pets it meets to its own drag controller. While there is a current pet,
 * the outline shows the answer of CanPerform.
 */
#include "game/things/action_collider_trigger.h"

#include "game/things/pet_drag_controller.h"

REGISTER_COMPONENT(ActionColliderTrigger);

using State = PetTypes::State;

PetBehaviour* ActionColliderTrigger::PetOf(Collider& collider) {
  return collider.Tag() == "Highlighter" ? collider.object().GetInParents<PetBehaviour>() : nullptr;
}

// "Still inside" comes on every physics step, also for a pet that was in the volume before it was picked up.
void ActionColliderTrigger::OnTriggerStay(Collider& other) {
  if (!PickupObject::anyObjectIsClicked) return;
  PetBehaviour* pet = PetOf(other);
  // The current pet is skipped, or each physics step would register the trigger and start the
  // outline again.
  if (!pet || pet == currentPet_.get()) return;
  if (pet->GetCurrentState() == State::Dragged) {
    auto* drag = dynamic_cast<PetDragController*>(pet->petDragController.get());
    if (!drag || !drag->IsDragging()) return;
    drag->AddActionColliderTrigger(*this);
    ChangeClosestPet(pet);
  } else if (objectDragController && objectDragController->IsDragging()) {
    // Only reported: the current pet isn't set in this case, and changes only through
    // ChangeClosestPet.
    objectDragController->AddCollidedPet(*pet);
  }
}

void ActionColliderTrigger::OnTriggerExit(Collider& other) {
  PetBehaviour* pet = PetOf(other);
  if (!pet) return;
  if (pet->GetCurrentState() == State::Dragged) {
    if (!currentPet_) return;
    if (auto* drag = dynamic_cast<PetDragController*>(currentPet_->petDragController.get())) drag->RemoveActionColliderTrigger(*this);
    ChangeClosestPet(nullptr);
  } else if (objectDragController && objectDragController->IsDragging()) {
    if (currentPet_ == pet) ResetValues();
    objectDragController->RemoveCollidedPet(*pet);
  }
}

void ActionColliderTrigger::OnFrame() {
  // Asked anew each frame, since the answer can change while the pet stays inside, for example
  // when it becomes busy or the activity stops accepting pets.
  if (currentPet_ && highlightController) highlightController->EnableOutlines(CanPerform(*currentPet_));
}
void ActionColliderTrigger::OnDisabled() {
  if (!currentPet_) return;
  if (objectDragController) objectDragController->RemoveAllCollidedPets();
  else ResetValues();
}

void ActionColliderTrigger::ChangeClosestPet(PetBehaviour* pet) {
  if (!pet) return ResetValues();
  currentPet_ = pet;
  if (highlightController) highlightController->EnableOutlines(CanPerform(*pet));
}
void ActionColliderTrigger::ResetValues() {
  currentPet_ = nullptr;
  if (highlightController) highlightController->DisableOutlines();
}

bool ActionColliderTrigger::CanPerform(PetBehaviour& pet) {
  if (!actionController) return false;
  // Such an activity takes the pet without asking about its stage, its state or whether it is
  // busy.
  if (actionController->actionAccessType == ActionControllerBase::ActionAccessType::SnappableOnly) return true;
  if (pet.GetCurrentState() == State::Dragged && !actionController->CanPetBeSnappedOn()) return false;
  return CanPetPerformAction(pet);
}
// Needs an actionController, which CanPerform has checked before it calls this. A pet that isn't
// adult passes only if the required stage is Child. A carried pet passes the last test even when
// busy.
bool ActionColliderTrigger::CanPetPerformAction(PetBehaviour& pet) {
  if (!pet.IsAdult() && actionController->minStageRequired != PetTypes::Stage::Child) return false;
  if (!pet.CanPerformAction(actionController->actionType, State::SnappingToAction)) return false;
  return !pet.IsBusy() || pet.GetCurrentState() == State::Dragged;
}
