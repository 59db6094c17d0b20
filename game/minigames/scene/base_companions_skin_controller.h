#pragma once
// BaseCompanionsSkinController: brings the little friend of the pet that came along. It shows at every place that the scene names, and
// the game drives the one that is marked for it. Each game has a class of its own that takes it in.

#include "game/core/places.h"
#include "game/sanctuary/minigame_companion.h"

namespace MiniGames {

class BaseCompanionsSkinController : public Component {
 public:
  struct CompanionPrefabRef {
    std::vector<CompanionBreed> breed;
    std::string prefab;  // a template with a MinigameCompanionController
    FIELDS(breed, prefab)
  };
  Scenes correspondingScene = Scenes::DogRoom;
  std::string defaultPetSkin;
  std::vector<Companion::SpawnCompanionInfo> spawnCompanionsInfo;
  std::vector<CompanionPrefabRef> companionsPrefabs;
  FIELDS(correspondingScene, defaultPetSkin, spawnCompanionsInfo, companionsPrefabs)

  void OnFirstRun() override;
  void SpawnCompanions(CompanionBreed breed);
  std::string GetCompanionPrefab(CompanionBreed breed) const;  // "" when there is none

 protected:
  virtual void SetActiveCompanion(Companion::MinigameCompanionController& companion) = 0;
  virtual void SetMinigameHat(Companion::MinigameCompanionController&) {}
  std::string petSkin;

 private:
  void Spawn(const std::string& prefab, CompanionBreed breed, const Companion::SpawnCompanionInfo& place);
};

}  // namespace MiniGames
