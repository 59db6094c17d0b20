/*
 * Polls the wardrobe each frame, so button and price follow GetTriedOn without a signal, and the
 * button hides when it returns null.
 */
#include "game/pets/wardrobe/clothes_offer.h"

using DressUp::DressupController;

REGISTER_COMPONENT(ClothesOffer).Operation("Buy", &ClothesOffer::Buy);

void ClothesOffer::OnFrame() {
  const ClothesPurchasable* item = DressupController::instance ? DressupController::instance->GetTriedOn() : nullptr;
  SetActive(button, item);
  if (item) price->Set(std::to_string(item->GetPrice()));
}

void ClothesOffer::OnDisabled() {
  SetActive(button, false);
  if (DressupController::instance) DressupController::instance->DropTriedOn();
}

void ClothesOffer::Buy() {
  ClothesPurchasable* item = DressupController::instance ? DressupController::instance->GetTriedOn() : nullptr;
  if (!item) return;
  item->PreparePreview();
  // PreparePreview reports nothing back, so the item itself is asked whether it is owned now.
  if (!item->IsUnlocked()) Purchases::ShakePrice(button.get());
}
