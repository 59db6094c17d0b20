/*
 * Holds what pets, rooms and rides do when they get a price, are sold or are refused, and sends
 * the events about sales. The shop hands each item its settings through SetInfo, which also sets
 * the price. After a sale, a present or a restored ownership it calls OnSuccessfulPurchase, where
 * firstPurchase tells a real sale from the rest. Only a real sale sends events here, but
 * onSuccessfulPurchase fires in each case.
 */
#include "game/economy/purchasables.h"

#include "game/core/save/saved_stats.h"
#include "game/core/sound/haptic_feedback_controller.h"
#include "game/core/sound/sounds_controller.h"
#include "game/core/stats.h"
#include "game/economy/shop_controller.h"
#include "kit/analytics/quill_pulse_events_manager.h"
#include "kit/core/saved_data.h"

REGISTER_COMPONENT(PetPurchasable);
REGISTER_COMPONENT(RoomPurchasable);
REGISTER_COMPONENT(MapObjectPurchasable);

// --- events -------------------------------------------------------------------------------------

namespace {
void Send(const std::string& category, const std::string& subCategory, const std::string& stat) {
  QuillPulseEventsManager::SendCustomEvent("Player Behavior", category, subCategory, stat,
                                           static_cast<int>(Quillon::SavedData::total_play_time));
}
}  // namespace

void PurchaseEvents::SendPurchaseTime(const Purchases::Purchasable& item) {
  Send("Progress", "Purchases", item.GetName() + "_purchase_time");
}

void PurchaseEvents::Count(const std::string& name, const std::string& category, const std::string& subCategory) {
  // The count is saved before anything is sent. The first purchase sends "_purchased" and
  // "_purchased_first_time", the second only "_purchased", and the fifth also
  // "_purchased_5_times", as do the tenth and so on with their number.
  const int count = SavedStats::GetStat(name + Stats::PURCHASE_TIMES) + 1;
  SavedStats::SetStat(name + Stats::PURCHASE_TIMES, count);
  Send(category, subCategory, name + "_purchased");
  if (count == 1) Send(category, subCategory, name + "_purchased_first_time");
  else if (count % 5 == 0) Send(category, subCategory, Format("{0}_purchased_{1}_times", name, count));
}

// --- pets ---------------------------------------------------------------------------------------

void PetPurchasable::SetPrice(int value) {
  // From here on GetPrice returns this value and not the one in purchasableInfo, until the next
  // SetPrice or SetInfo.
  ownPrice_ = value;
  Purchasable::SetPrice(value);
}
void PetPurchasable::SetInfo(const PetPurchasableInfoSO& info) {
  purchasableInfo = info;
  SetPrice(info.GetPrice());
  // Drops a time set by SetUnlockTime, so that GetUnlockTime reads the new info again.
  ownUnlockTime_.reset();
  // A free pet is shown at once, with false, so no purchase event is sent.
  if (priceType == PriceType::Free) OnSuccessfulPurchase(false);
}
void PetPurchasable::SetCorrespondingPetActive(bool active) {
  if (correspondingPet) correspondingPet->SetActive(active);
}
void PetPurchasable::OnSuccessfulPurchase(bool firstPurchase) {
  if (petsShopPanel) petsShopPanel->SetActive(false);
  SetCorrespondingPetActive(true);
  if (firstPurchase) {
    PurchaseEvents::SendPurchaseTime(*this);
    if (ShopController::instance) ShopController::instance->TryToSendPetsUnlockedEvent();
  }
  onSuccessfulPurchase();
}

// --- the map ------------------------------------------------------------------------------------

void RoomPurchasable::SetInfo(const MapObjectPurchasableInfoSO& info) {
  purchasableInfo = info;
  // SetPrice is virtual: for a ride this also rewrites the sign.
  SetPrice(info.GetPrice());
}
bool RoomPurchasable::IsLocked() const {
  // The count starts at 4, so a room that needs 6 pets opens with the second owned pet of the
  // shop's list. Without a shop nothing is locked.
  return ShopController::instance && ShopController::instance->GetUnlockedPetsCount() < purchasableInfo.petsNeededToUnlock;
}
void RoomPurchasable::OnSuccessfulPurchase(bool firstPurchase) {
  if (firstPurchase) {
    Sounds::SoundsController::PlayShot("VQ-ui-purchase");
    HapticFeedbackController::Pulse(HapticDuration::Medium);
    PurchaseEvents::SendPurchaseTime(*this);
  }
  onSuccessfulPurchase();
}

void MapObjectPurchasable::SetPrice(int) {
  // The argument is ignored: a ride's price comes from its info alone, so the sign and the price
  // agree.
  Purchasable::SetPrice(GetPrice());
  SetTagPrice();
}
void MapObjectPurchasable::SetTagPrice() {
  if (priceTagText) priceTagText->Set(std::to_string(GetPrice()));
}
void MapObjectPurchasable::OnFailedPurchase() {
  if (priceTagText) Purchases::ShakePrice(priceTagText->object().Parent());
}
