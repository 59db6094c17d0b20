#pragma once
// SanctuaryCompanionController: a friend at home. One of each family strolls about the garden, the most wonderful that the player has
// hatched; until there is one, nobody is there.

#include "game/sanctuary/companions/companion_controller_base.h"

namespace Companion {

class SanctuaryCompanionController : public CompanionControllerBase {
 public:
  static constexpr float MOVING_COOLDOWN = 5, IDLE_COOLDOWN = 60;

  Ref<Object> moveBoundBoxStart, moveBoundBoxEnd;  // two corners of where it strolls
  MORE_FIELDS(CompanionControllerBase, moveBoundBoxStart, moveBoundBoxEnd)

  void OnFirstRun() override { Initialize(); }
  void OnFrame() override { ChooseAction(); }

  void Initialize();  // also when a new one of the family has hatched
  void SetHighestBreed();
  void RandomizeActionTimers();
  void MoveToRandomPosition();
  void TeleportToRandomPos();
  void ChooseAction();
  void StopMoving();

  bool IsPetWalking() const override;
  Rotation GetPetRotation() const override;
  bool IsPetBusy() const override { return true; }
  PetBehaviour* GetPet() const override;

 private:
  float timeSinceLastMoving = 0, timeSinceLastIdle = 0;
};

}  // namespace Companion
