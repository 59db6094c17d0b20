#pragma once
// PetCompanionController: the friend of one pet, in its room, on the map and at the garden's wardrobe. The pet tells it what happens.

#include "game/sanctuary/companions/companion_controller_base.h"

namespace Companion {

class PetCompanionController : public CompanionControllerBase {
 public:
  MORE_FIELDS(CompanionControllerBase)

  void SetUp(PetBehaviour* ownPet, CompanionBreed newBreed);  // without a pet it only looks like itself
  void OnHandleAction(State state) override;
  void OnEmotionChange(CompanionEmotion newEmotion) override;
  void PrepareForDressup() override;
  void PrepareForBirthday() override;
  void ReturnToArea();
  void MoveFromScene() override;

  bool IsPetWalking() const override { return pet && pet->IsPetWalkingOrFlying(); }
  Rotation GetPetRotation() const override { return pet ? pet->GetRotationEnum() : Rotation::None; }
  bool IsPetBusy() const override { return pet && pet->IsBusy(); }
  PetBehaviour* GetPet() const override { return pet.get(); }

 private:
  Ref<PetBehaviour> pet;
};

}  // namespace Companion
