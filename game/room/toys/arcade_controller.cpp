/*
 * Brings a pet to the arcade machine and opens the mini-games panel. CallPet sends the nearest
 * free pet, and Course takes over for the pet at the machine; with no free pet the panel opens at
 * once.
 */
#include "game/room/toys/arcade_controller.h"

#include "game/core/branches.h"
#include "game/core/log.h"
#include "game/core/panels/panels_controller.h"

REGISTER_COMPONENT(ArcadeController).Operation("CallPet", &ArcadeController::CallPet);

void ArcadeController::CallPet() {
  if (!CanPetBeAssigned()) return;  // one is on its way
  if (auto* pet = Pet::RoomPetBehaviour::GetNearestFree(object().Position())) pet->SetWalkToAction(this);
  else if (PanelsController::instance) PanelsController::instance->SetMiniGamesPanel(true);
}

Routine ArcadeController::Course(PetBehaviour& pet) {
  // Tested here because another branch may have opened while the pet was walking.
  if (ActiveBranch::IsAnyBranchActive()) {
    Log::Message("Cannot open arcade panel, since other branch is active!");
    CancelPetGoingToAction(&pet);
    co_return;
  }
  const bool isDog = pet.species == PetTypes::Species::dog;
  pet.SetRotation(isDog ? PetTypes::Rotation::Left : PetTypes::Rotation::Right);
  // Course doesn't wait for this animation: the panel opens while it plays. Only a dog that isn't
  // adult is sent to idle at its end.
  pet.GetAnimControl()
      ->SetAnimation(isDog ? pet.animNames.toys.dogs.piano.toyPiano1 : pet.animNames.idle.idle3, 0)
      .SetOnComplete(Use(pet), [&pet, isDog](auto&) {
        if (isDog && !pet.IsAdult()) pet.SetToIdle(false);
      });
  if (PanelsController::instance) PanelsController::instance->SetMiniGamesPanel(true);
  // The cast gives null for a pet that isn't a RoomPetBehaviour.
  Pet::RoomPetBehaviour::selectedMiniGamePet = dynamic_cast<Pet::RoomPetBehaviour*>(&pet);
}
