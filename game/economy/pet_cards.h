#pragma once
// PurchasedPetVisual: a pet's card in the shop. It shows the egg and who is in it, or who has hatched from it, and
// whether the player has it, can have it, or has to save for it.

#include "game/core/skeleton/animations_controller_ui.h"
#include "game/economy/shop_controller.h"

class PurchasedPetVisual : public Component {
 public:
  Ref<PetPurchasable> entry;  // none: the room's first pet, which everybody has
  PetTypes::Breed breed = PetTypes::Breed::retriever;
  Ref<AnimationsControllerUI> pet, cradle;
  Ref<engine::InterfaceSkeleton> newborn;  // in the bubble over the egg
  Ref<Object> checkMark, priceTag, dearPriceTag;  // owned; within reach; not yet
  FIELDS(entry, breed, pet, cradle, newborn, checkMark, priceTag, dearPriceTag)

  void PrepareVisuals();
  void Buy();  // bound to the card

 private:
  bool IsBought() const;
};

// On the shop's counter: brings all cards up to date whenever it is seen.
class PurchasedPetsVisualsController : public MonoSingleton<PurchasedPetsVisualsController> {
 public:
  std::vector<Ref<PurchasedPetVisual>> purchasedPetVisuals;  // none listed: all below
  FIELDS(purchasedPetVisuals)
  void OnCreated() override;
  void OnEnabled() override { PrepareVisuals(); }
  void PrepareVisuals();
};
