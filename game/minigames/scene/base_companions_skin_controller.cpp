/*
 * Finds out which companion belongs to the pet in play and makes one copy of it for every place
 * the scene lists. OnFirstRun goes from skin to breed to the saved pet record, SpawnCompanions
 * looks up the prefab, and Spawn places each copy. The derived class then takes over the copies
 * marked as controlled through SetActiveCompanion.
 */
#include "game/minigames/scene/base_companions_skin_controller.h"

#include "game/core/save/data_manager.h"
#include "game/core/session/scenes_management.h"
#include "game/minigames/scene/base_pets_skin_controller.h"
#include "game/pets/pet_data.h"
#include "game/pets/pet_types.h"

namespace MiniGames {

void BaseCompanionsSkinController::OnFirstRun() {
  petSkin = BasePetsSkinController::HandedSkin(petSkin);
  if (petSkin.empty()) petSkin = defaultPetSkin;
  std::string breed = petSkin;
  // Records are kept by breed, not by age, so a skin "CorgiChild" is looked up as "Corgi".
  for (const std::string_view age : {"Child", "Adult"})
    for (auto at = breed.find(age); at != breed.npos; at = breed.find(age)) breed.erase(at, age.size());
  const auto pet = DataManager::LoadData<PetData>(PetTypes::RecordKey(breed));
  // No record, or 0 in it, means no companion, and nothing is made.
  if (pet && pet->attachedCompanion != 0) SpawnCompanions(static_cast<CompanionBreed>(pet->attachedCompanion));
}

void BaseCompanionsSkinController::SpawnCompanions(CompanionBreed breed) {
  const std::string prefab = companionsPrefabs ? companionsPrefabs->Of(breed) : "";
  if (prefab.empty()) {
    engine::Log::Error(Format("Could not find a prefab of {0} in {1} minigame!", EnumName(breed), ScenesManagement::GetActiveSceneName()),
                       Name());
    return;
  }
  for (const auto& place : spawnCompanionsInfo) Spawn(prefab, breed, place);
}

// Whether it walks or flies only the made one knows.
void BaseCompanionsSkinController::Spawn(const std::string& prefab, CompanionBreed breed, const Companion::SpawnCompanionInfo& place) {
  Object* made = engine::Templates::Make(prefab);
  auto* companion = made ? made->GetInChildren<Companion::MinigameCompanionController>(true) : nullptr;
  if (!companion) return;
  const auto& parent = companion->movementType == Companion::CompanionMovementType::Walking ? place.sitPos : place.flyPos;
  // The parent comes first: the zero position below is local and puts the companion right on its
  // seat.
  if (parent) made->SetParent(parent.get(), false);
  made->SetLocalPosition(Vec3(0));
  // Before SetActiveCompanion, so the game's own class receives a companion that already knows its
  // breed and place.
  companion->Initialize(breed, place);
  if (place.shouldBeControlled) SetActiveCompanion(*companion);
  SetMinigameHat(*companion);
}

}  // namespace MiniGames
