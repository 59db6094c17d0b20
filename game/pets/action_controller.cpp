/*
 * Keeps the registry of a room's activities and the rules by which a pet takes one, loses it or is
 * replaced. Controllers register when they are created, and a pet is given one by State or from
 * the list of available ones. `assignedPet` is the shared state: walking and dropping set it,
 * cancelling and resetting clear it, and most decisions here depend on it.
 */
#include "game/pets/action_controller.h"

#include "game/core/room_contract.h"
#include "game/pets/pet_behaviour.h"

using State = PetTypes::State;

REGISTER_COMPONENT(ActionControllerBase).Check([](auto& action, auto& context) {
  for (const ActionControllerBase* other : action.object().Scene().template GetAll<ActionControllerBase>(true)) {
    // The search stops at the controller itself, so of two with the same State the later one is
    // reported and the earlier one is not.
    if (other == &action) return;
    if (other->actionType != action.actionType) continue;
    context.where = {"actionType"};
    return context.Problem(Format("pets never come here by themselves: {0} is for {1}, too", other->Name(), EnumName(action.actionType)));
  }
});

AT_START(ProgramStart, [] {
  // The list is static and outlives a room, so it is emptied both before registries are prepared
  // and when actions are cleared.
  RoomContract::onPrepareRegistries.Add(engine::Program(), [] { ActionControllerBase::InitializeStaticList(); });
  RoomContract::onClearActions.Add(engine::Program(), [] { ActionControllerBase::InitializeStaticList(); });
});

// --- the registry -------------------------------------------------------------------------------

void ActionControllerBase::Register() {
  // A second controller of a State is left out. An entry whose controller is gone does not count,
  // so a new one can take its place.
  if (!GetSpecificAction(actionType)) sceneActions.emplace_back(this);
}

ActionControllerBase* ActionControllerBase::GetSpecificAction(State state) {
  for (const auto& one : sceneActions)
    if (one && one->actionType == state) return one.get();
  return nullptr;
}

std::vector<ActionControllerBase*> ActionControllerBase::GetAllAvailableActions(bool isAdult) {
  std::vector<ActionControllerBase*> available;
  // A child is offered activities whose minimum stage is Child, an adult those of any stage.
  // Activities that are taken, cooling down, switched off or not randomizable are left out.
  for (const auto& one : sceneActions)
    if (one && one->CanPetBeAssigned() && one->actionAccessType == ActionAccessType::Randomizable &&
        (isAdult || one->minStageRequired == PetTypes::Stage::Child) && one->object().IsActive() && one->IsEnabled())
      available.push_back(one.get());
  return available;
}

// --- the way to an activity ---------------------------------------------------------------------

void ActionControllerBase::AssignPetToAction(PetBehaviour& pet) {
  // Set before the walk begins, so the activity already counts as taken while the pet is being
  // sent.
  assignedPet = &pet;
  pet.WalkToTarget(GetActionStartPosition(pet));
}

void ActionControllerBase::CancelPetGoingToAction(PetBehaviour*) {
  // Cancelling calls back into this controller: it must know of no pet any more by then.
  const Ref<PetBehaviour> pet = std::exchange(assignedPet, nullptr);
  // The argument is not looked at: whichever pet was assigned is let go. One that has no current
  // controller any more is just forgotten, which also ends the round of calls between pet and
  // controller.
  if (pet && pet->GetCurrentActionController()) pet->CancelActionSequence();
}

// A pet that is still on its way can be replaced by a dropped one; a pet already at the activity
// cannot.
bool ActionWithObject::CanPetBeSnappedOn() { return !assignedPet || assignedPet->GetCurrentState() == State::WalkingToAction; }

bool ActionWithObject::IsAssignBlockedByPlayer() const {
  // With a cooldown of 10, a drop at time 100 blocks the activity up to and including 110.
  return lastTimeWasPetDraggedOn_ != 0 && Time::Now() - lastTimeWasPetDraggedOn_ <= actionCooldownAfterPetDraggedIn;
}

void ActionWithObject::OnSnapPetToAction(PetBehaviour& pet) {
  // The walking pet must go first: cancelling empties `assignedPet` and would otherwise throw out
  // the newcomer.
  if (assignedPet) CancelPetGoingToAction(assignedPet.get());
  assignedPet = &pet;
  lastTimeWasPetDraggedOn_ = Time::Now();
}

// What another pet is busy with goes on undisturbed, or that pet would never come to an end.
void ActionWithObject::ResetActionController(PetBehaviour& pet) {
  if (assignedPet && assignedPet != &pet) return;
  ResetObject();
  assignedPet = nullptr;
}

void ActionWithObject::ResetActionControllerMidAction(PetBehaviour& pet) {
  // Unlike ResetActionController, this treats a foreign pet as an error. In both, the assigned pet
  // is cleared after the object's reset, so that reset can still see it.
  if (assignedPet && assignedPet != &pet)
    return engine::Log::Error("Reset mid action called for: " + Name() + ". Given pet is not the same as assigned pet.");
  ResetObjectMidAction(pet);
  assignedPet = nullptr;
}

Vec3 ActionWithObject::GetActionStartPosition(PetBehaviour& pet) {
  Vec3 best(kInfinity);
  float nearest = kInfinity;
  for (const auto& place : dynamicPositions) {
    if (!place) continue;
    const float distance = glm::distance(place->Position(), pet.Position());
    // Of two places equally near, the first in the list wins. Without any place the result stays
    // infinite, which callers must expect.
    if (distance < nearest) nearest = distance, best = place->Position();
  }
  return best;
}

void ActionWithoutObject::OnSnapPetToAction(PetBehaviour&) {
  engine::Log::Error("Action without object reached OnSnapPetToAction function. This shouldn't be possible");
}
