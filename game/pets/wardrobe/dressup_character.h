#pragma once
// DressupCharacter: what the wardrobe needs of a pet, here and in the sanctuary.

#include "game/core/skeleton/animations_controller.h"
#include "game/pets/neighbours.h"

class DressupCharacter : public Component {
 public:
  using Clothes = std::shared_ptr<std::vector<std::string>>;  // names; the saved list is shared with whoever gave it

  virtual bool IsAvailableForDressup() = 0;
  virtual void PrepareForDressUp(Vec3 startPosition, PetTypes::Rotation rotation) = 0;
  virtual void ReturnFromDressUp() = 0;
  virtual void SetRotation(PetTypes::Rotation rotation) = 0;
  virtual PetTypes::Rotation GetRotationEnum() = 0;
  virtual void ResetPreviewAttachments() = 0;
  virtual Clothes GetOriginAttachments() = 0;
  virtual Clothes GetPreviewAttachments() = 0;
  virtual Object& GetTransform() = 0;
  virtual PetTypes::Breed GetBreed() const = 0;
  virtual std::shared_ptr<engine::SkinData>& GetDefaultSkin() = 0;  // without clothes
  virtual AnimationsController* GetAnimControl() = 0;
  virtual PetCompanion* GetAttachedCompanion() = 0;
  virtual void SetAttachedCompanion(int companionBreed) = 0;
  virtual void RemoveAttachedCompanion() = 0;
};
