// LooksOut: who comes to the door of a house. It is one of those that live there, as it looks today; nobody, as long as all are in their eggs.

#include "game/core/save/data_manager.h"
#include "game/core/stats.h"
#include "game/pets/wardrobe/dressup_controller.h"
#include "game/world/map/map_manager.h"
#include "game/world/map/map_pet_behaviour.h"

class LooksOut : public Component {
 public:
  PetTypes::Species species = PetTypes::Species::dog;
  FIELDS(species)

  void OnEnabled() override {
    auto* figure = Get<engine::WorldSkeleton>();
    MapPetBehaviour* pet = Choose();
    figure->SetEnabled(pet);
    if (!pet) return;
    const std::string stage = pet->GetStatByBreed(Stats::ADULT_TRANSITION_CONFIRMED) ? "Adult" : "Child";
    figure->Pose().SetSkin(pet->GetBreedString() + stage);
    figure->State().Set(0, (stage == "Adult" ? "adult" : "child") + std::string("00idle1"), true);
    const auto record = DataManager::LoadData<PetData>(PetTypes::RecordKey(pet->GetBreedString()));
    const auto& wardrobe = DressUp::DressupController::instance;
    if (record && wardrobe) wardrobe->LoadAttachments(figure->Pose(), figure->Pose().Skin(), record->attachments);
  }

 private:
  // Rather one that isn't seen outside just now.
  MapPetBehaviour* Choose() const {
    if (!MapManager::instance) return nullptr;
    std::vector<MapPetBehaviour*> all, unseen;
    for (const auto& pet : MapManager::instance->GetHatchedPets()) {
      if (!pet || pet->species != species) continue;
      all.push_back(pet.get());
      const bool isOutside =
          pet->object().IsActiveInHierarchy() && std::abs(Camera::Main()->WorldToViewport(pet->Position()).x - 0.5f) < 0.6f;
      if (!isOutside) unseen.push_back(pet.get());
    }
    return all.empty() ? nullptr : Random::Pick(unseen.empty() ? all : unseen);
  }
};

REGISTER_COMPONENT(LooksOut);
