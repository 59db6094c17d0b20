#pragma once
// MinigameCompanionController: the little friend that a pet brings along into a game. The game says where it stands and with which
// face, gives it a hat, and drives it from there.

#include "game/core/skeleton/skeleton_components.h"
#include "game/sanctuary/companions/companion_controller_base.h"

namespace Companion {

// One place of a game's scene where the friend shows, beside the board or on the end screen.
struct SpawnCompanionInfo {
  Ref<Object> flyPos, sitPos;  // where one that flies and where one that walks belongs, as its parent
  CompanionEmotion startingEmotion = CompanionEmotion::Happy;
  PetTypes::Rotation startingRotation = PetTypes::Rotation::Right;
  float scale = 1;
  std::string gameObjectLayer;  // of the object and of its drawing
  int sortingOrder = 0;
  bool shouldBeControlled = false;  // the one that the game itself moves
  FIELDS(flyPos, sitPos, startingEmotion, startingRotation, scale, gameObjectLayer, sortingOrder, shouldBeControlled)
};

class MinigameCompanionController : public CompanionControllerBase {
 public:
  std::vector<Table<SkeletonSlotAttachment>> minigamesHatsList;
  Ref<Object> skateboardStickPos;  // where the runner's rope ends
  MORE_FIELDS(CompanionControllerBase, minigamesHatsList, skateboardStickPos)

  void Initialize(CompanionBreed newBreed, const SpawnCompanionInfo& info);
  void SetEmotion(CompanionEmotion feeling);
  void SetRotation(Rotation rotation) override;  // games are seen straight from the front
  // A game remembers how the friend looks before it gives it a hat.
  void SetDefaultSkin();
  void EnableHat(const std::string& hat);  // the first one whose name contains this
  void DisableHat();
  using CompanionControllerBase::EnableMovement;
  void EnableMovement(engine::WorldSkeleton& pet);  // from now on it follows the pet that plays

  bool IsPetWalking() const override { return false; }
  Rotation GetPetRotation() const override;
  bool IsPetBusy() const override;
  PetBehaviour* GetPet() const override;

 private:
  void Wear(std::shared_ptr<const engine::SkinData> skin);

  std::shared_ptr<const engine::SkinData> defaultSkin;
};

}  // namespace Companion
