#pragma once
// SanctuaryPet: one of the player's pets at the garden's wardrobe. It only stands there to be dressed: it looks as old as its record
// says, wears its clothes, brings its friend, and gives the record back with what has changed.
//
// SanctuaryPetController saves those records: a pet is somewhere else in the garden's time, so nothing but clothes and friend changes.

#include "game/core/mono_singleton.h"
#include "game/pets/birthday_progression.h"
#include "game/pets/pet_data.h"
#include "game/pets/wardrobe/dressup_character.h"
#include "game/sanctuary/companions/pet_companion_controller.h"

class SanctuaryPet : public DressupCharacter {
 public:
  using Rotation = PetTypes::Rotation;

  PetTypes::Breed breed = PetTypes::Breed::retriever;
  Ref<AnimationsController> animControl;
  Table<BirthdayProgressionSO> birthdayProgressionSO;
  FIELDS(breed, NEEDED(animControl), birthdayProgressionSO)

  SanctuaryPet();

  bool IsAvailableForDressup() override;  // hides a pet that isn't there yet
  void PrepareForDressUp(Vec3 startPosition, Rotation rotation) override;
  void ReturnFromDressUp() override;  // this wardrobe is never left
  void SetRotation(Rotation rotation) override;
  Rotation GetRotationEnum() override;
  void ResetPreviewAttachments() override;
  Clothes GetOriginAttachments() override { return originAttachments; }
  Clothes GetPreviewAttachments() override { return previewAttachments; }
  Object& GetTransform() override { return object(); }
  PetTypes::Breed GetBreed() const override { return breed; }
  std::shared_ptr<engine::SkinData>& GetDefaultSkin() override { return defaultSkin; }
  AnimationsController* GetAnimControl() override { return animControl.get(); }
  PetCompanion* GetAttachedCompanion() override { return companion.get(); }
  void SetAttachedCompanion(int companionBreed) override;
  void RemoveAttachedCompanion() override;

  void SetAttachments(Clothes attachments);
  void SetAgeAlpha(float ageAlpha);
  // What is saved of it; none for a pet without a record.
  std::optional<PetData> GetPetData() const;

 private:
  int GetStat(const char* name) const;
  void KeepSkin();

  std::shared_ptr<engine::SkinData> defaultSkin;
  std::optional<PetData> petData;
  Clothes originAttachments, previewAttachments;
  Ref<Companion::PetCompanionController> companion;
};

class SanctuaryPetController : public MonoSingleton<SanctuaryPetController> {
 public:
  FIELDS()
  void OnCreated() override;
  void AddPet(SanctuaryPet& pet) { pets.emplace_back(pet); }
  void SavePets();

 private:
  std::vector<Ref<SanctuaryPet>> pets;
};
