#pragma once
// CompanionSpawner: makes the friend of a pet, in every scene where pets have theirs about them.

#include "game/core/mono_singleton.h"
#include "game/sanctuary/companions/companion_prefabs.h"
#include "game/sanctuary/companions/pet_companion_controller.h"

namespace Companion {

class CompanionSpawner : public MonoSingleton<CompanionSpawner> {
 public:
  Table<CompanionPrefabs> companionsPrefab;
  float scale = 1;  // pets are smaller on the map, so their friends are, too
  FIELDS(companionsPrefab, scale)

  void OnCreated() override;
  // None when no template makes such a friend. It appears beside its pet; one without a pet is put somewhere by whoever asked.
  PetCompanionController* SpawnCompanion(CompanionBreed companionBreed, Object* parent, Vec3 position, PetBehaviour* pet);
};

}  // namespace Companion
