/*
 * Draws the state of each pet card and passes a tap on to the shop. Whenever the controller is
 * enabled it has each listed card redraw itself from the saved stats, the shop and the player. A
 * card shows exactly one of three marks: the check mark, the price within reach or the price out
 * of reach.
 */
#include "game/economy/pet_cards.h"

#include "game/core/save/player_controller.h"
#include "game/core/save/saved_stats.h"
#include "game/core/stats.h"

REGISTER_COMPONENT(PurchasedPetVisual).Operation("Buy", &PurchasedPetVisual::Buy);
REGISTER_COMPONENT(PurchasedPetsVisualsController);

namespace {
void ShowPrice(const Ref<Object>& tag, int price, bool show) {
  Text* number = tag ? tag->GetInChildren<Text>(true) : nullptr;
  if (number) number->Set(std::to_string(price));
  SetActive(tag, show);
}
}  // namespace

// Without an entry the card counts as bought. So wherever this returns false, entry is set and may
// be dereferenced, as PrepareVisuals and Buy do.
bool PurchasedPetVisual::IsBought() const { return !entry || (ShopController::instance && ShopController::instance->IsPetBought(breed)); }

void PurchasedPetVisual::PrepareVisuals() {
  const std::string name = EnumName(breed);
  const bool hatched = SavedStats::GetStat(name + "_" + Stats::HATCH_CONFIRMED) == 1;
  const bool adult = SavedStats::GetStat(name + "_" + Stats::ADULT_TRANSITION_CONFIRMED) == 1;
  if (cradle) cradle->object().SetActive(!hatched);
  if (pet) {
    pet->object().SetActive(hatched);
    pet->InitializeSkeleton();
    pet->SetSkin(name + (adult ? "Adult" : "Child"));
    pet->SetToSetupPose();
  }
  if (newborn && pet) {
    // The newborn borrows the pet's skeleton but wears the child skin, and its parent is hidden
    // once the pet has hatched.
    newborn->skeleton = pet->GetSkeletonGraphic()->skeleton;
    newborn->Pose().SetSkin(name + "Child");
    newborn->object().Parent()->SetActive(!hatched);
  }
  const bool bought = IsBought();
  const bool affordable = !bought && PlayerController::instance && PlayerController::instance->CanPurchase(*entry);
  SetActive(checkMark, bought);
  const int price = entry ? entry->GetPrice() : 0;
  ShowPrice(priceTag, price, affordable);
  ShowPrice(dearPriceTag, price, !bought && !affordable);
}

void PurchasedPetsVisualsController::OnCreated() {
  // A list that was filled in beforehand is kept as it is.
  if (Claim() && purchasedPetVisuals.empty())
    for (PurchasedPetVisual* card : object().GetAllInChildren<PurchasedPetVisual>(true)) purchasedPetVisuals.emplace_back(card);
}
void PurchasedPetsVisualsController::PrepareVisuals() {
  for (const auto& card : purchasedPetVisuals) card->PrepareVisuals();
}

void PurchasedPetVisual::Buy() {
  // Purchase has already called OnFailedPurchase on the entry when it returns false; the shake
  // here is the card's own answer.
  if (!IsBought() && ShopController::instance && !ShopController::instance->Purchase(*entry)) Purchases::ShakePrice(dearPriceTag.get());
}
