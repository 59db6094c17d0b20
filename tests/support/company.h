#pragma once
// Pets that come to the front edge of the picture stay there until somebody strokes them.

#include "engine/play/driver.h"
#include "game/pets/room_pet_behaviour.h"

// For tests of something else: pets don't come to be stroked, and don't meet each other.
inline void MakePetsShy() {
  if (Object* company = engine::Scenes::Active().Find("Toys/Company")) company->Destroy();
}

// Nor do those come that still wait in their eggs for a player who finds them.
inline void HideOtherEggs(const Pet::RoomPetBehaviour& own) {
  for (Pet::RoomPetBehaviour* pet : Pet::RoomPetBehaviour::PetsInRoom())
    if (pet != &own && pet->stage == PetTypes::Stage::Baby) pet->object().SetActive(false);
}

// Idle pets don't go and play by themselves.
inline void KeepToysForTheTest() {
  for (auto* activity : engine::Scenes::Active().GetAll<ActionControllerBase>(true))
    activity->actionAccessType = ActionControllerBase::ActionAccessType::NotRandomizable;
}

inline void StrokeWhoWaits(engine::Driver& play) {
  for (Pet::RoomPetBehaviour* pet : Pet::RoomPetBehaviour::PetsInRoom()) {
    if (pet->GetCurrentState() != PetTypes::State::Closeup) continue;
    const Vec2 head(Camera::Main()->WorldToScreen(pet->Position() + Vec3(0, 1.8f, 0)));
    play.DragTo(head, head + Vec2(60, 10), 0.4f);
  }
}
