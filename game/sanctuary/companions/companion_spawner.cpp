/*
 * Answers requests for a pet's friend: looks up the template for the breed, makes it under the
 * given parent, scales it and hands it the pet.
 */
#include "game/sanctuary/companions/companion_spawner.h"

namespace Companion {

REGISTER_COMPONENT(CompanionSpawner).Priority(-10);  // pets that start bring their friends

void CompanionSpawner::OnCreated() {
  if (!Claim()) return;
  PetCompanion::spawn.Answer(*this, [this](int breed, Object* parent, Vec3 place, PetBehaviour& pet) -> PetCompanion* {
    return SpawnCompanion(static_cast<CompanionBreed>(breed), parent, place, &pet);
  });
}

PetCompanionController* CompanionSpawner::SpawnCompanion(CompanionBreed companionBreed, Object* parent, Vec3, PetBehaviour* pet) {
  // A missing table and a breed without a template both end in an empty name, and nothing is made.
  const std::string prefab = companionsPrefab ? companionsPrefab->Of(companionBreed) : "";
  if (prefab.empty()) return nullptr;
  const Vec3 origin(0);
  Object* made = engine::Templates::Make(prefab, parent, &origin);
  auto* companion = made ? made->Get<PetCompanionController>() : nullptr;
  if (!companion) return nullptr;
  made->SetLocalScale(Vec3(scale));
  companion->SetUp(pet, companionBreed);
  return companion;
}

}  // namespace Companion
