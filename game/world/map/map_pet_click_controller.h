#pragma once
// MapPetClickController: the hand's way to a pet of the map. It is carried like any pet; a short tap makes it do something funny.

#include "game/things/pet_drag_controller.h"
#include "game/world/map/map_pet_behaviour.h"

class MapPetClickController : public PetDragController {
 public:
  PetTypes::Species petType = PetTypes::Species::dog;
  float clickCooldown = 1;
  MORE_FIELDS(PetDragController, petType, clickCooldown)

  void OnCreated() override { petMapBehaviour_ = Get<MapPetBehaviour>(); }
  void OnPointerClick(PointerEvent& event) override;
  void SelectRandomDogAction() { SelectRandomAction(PetTypes::Species::dog); }
  void SelectRandomCatAction() { SelectRandomAction(PetTypes::Species::cat); }
  void SelectRandomBunnyAction() { SelectRandomAction(PetTypes::Species::bunny); }
  bool PetIsBusy() const { return !petMapBehaviour_ || petMapBehaviour_->IsBusy(); }

 private:
  void SelectRandomAction(PetTypes::Species species);
  Ref<MapPetBehaviour> petMapBehaviour_;
  double lastClickTime_ = -1e9;
};
