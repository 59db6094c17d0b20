// DressedLikePet: a figure that stands for a pet, such as who looks out of a house's door, wears what that pet wears.

#include "game/core/save/data_manager.h"
#include "game/pets/pet_data.h"
#include "game/pets/pet_types.h"
#include "game/pets/wardrobe/dressup_controller.h"

class DressedLikePet : public Component {
 public:
  PetTypes::Breed breed = PetTypes::Breed::retriever;
  FIELDS(breed)

  void OnFirstRun() override {
    auto* figure = Get<engine::WorldSkeleton>();
    const auto pet = DataManager::LoadData<PetData>(PetTypes::RecordKey(EnumName(breed)));
    const auto& wardrobe = DressUp::DressupController::instance;
    if (figure && pet && wardrobe) wardrobe->LoadAttachments(figure->Pose(), figure->Pose().Skin(), pet->attachments);
  }
};

REGISTER_COMPONENT(DressedLikePet);
