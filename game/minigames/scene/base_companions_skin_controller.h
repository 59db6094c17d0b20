#pragma once
// BaseCompanionsSkinController: brings the little friend of the pet that came along. It shows at every place that the scene names, and
// the game drives the one that is marked for it. Each game has a class of its own that takes it in.

#include "game/core/places.h"
#include "game/sanctuary/companions/companion_prefabs.h"
#include "game/sanctuary/companions/minigame_companion_controller.h"

namespace MiniGames {

class BaseCompanionsSkinController : public Component {
 public:
  Scenes correspondingScene = Scenes::DogRoom;
  std::string defaultPetSkin;
  std::vector<Companion::SpawnCompanionInfo> spawnCompanionsInfo;
  Table<Companion::CompanionPrefabs> companionsPrefabs;
  FIELDS(correspondingScene, defaultPetSkin, spawnCompanionsInfo, companionsPrefabs)

  void OnFirstRun() override;
  void SpawnCompanions(CompanionBreed breed);

 protected:
  virtual void SetActiveCompanion(Companion::MinigameCompanionController& companion) = 0;
  virtual void SetMinigameHat(Companion::MinigameCompanionController&) {}
  std::string petSkin;

 private:
  void Spawn(const std::string& prefab, CompanionBreed breed, const Companion::SpawnCompanionInfo& place);
};

}  // namespace MiniGames
