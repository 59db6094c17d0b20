/*
 * Carries a wardrobe card from the tap to the purchase. TryOn sends a priced thing that isn't
 * owned to the preview list, and hands what is owned or a season's prize to PreparePreview, which
 * wears it, asks the calendar for it or buys it. A purchase ends in OnSuccessfulPurchase, which
 * redraws the card and dresses the pet. Ownership is asked of PlayerController anew each time, so
 * PrepareClothes must run again when it changes.
 */
#include "game/pets/wardrobe/clothes_purchasable.h"

#include "game/core/save/player_controller.h"
#include "game/core/seasons/holiday_handlers.h"
#include "game/core/sound/sounds_controller.h"
#include "game/core/stats.h"
#include "game/pets/wardrobe/dressup_notifications.h"
#include "kit/analytics/quill_pulse_events_manager.h"
#include "kit/core/saved_data.h"

using DressUp::DressupController;

REGISTER_COMPONENT(ClothesPurchasable)
    .Operation("TryOn", &ClothesPurchasable::TryOn)
    .Operation("RemoveAttachment", &ClothesPurchasable::RemoveAttachment);

// The player's profile alone knows what is owned; nothing is kept here that could differ from it.
bool ClothesPurchasable::IsUnlocked() const {
  return priceType == PriceType::Free || (PlayerController::instance && PlayerController::instance->ItemPurchased(*this));
}
std::string ClothesPurchasable::GetWasSeenStatKey() const { return GetName() + Stats::EQUIPABLE_SEEN_SUFFIX; }

void ClothesPurchasable::PrepareClothes() {
  if (image && attachment) image->sprite = attachment->GetThumbnail();
  SetPrice(price);
  if (listPriceTag) listPriceTag->SetActive(!IsUnlocked() && !IsEventPriceType());
  if (dressupNotification) dressupNotification->ResetNotification();
  ShowEventLock();
}

// A prize that is still to be won is there only in its season; one that was won, for good.
void ClothesPurchasable::ShowEventLock() {
  const bool isLocked = IsEventPriceType() && !IsUnlocked();
  if (holidayEventDayText) holidayEventDayText->Set(std::to_string(holidayEventDayRequired));
  if (holidayEventLock) holidayEventLock->SetActive(isLocked);
  if (image) image->object().SetActive(!isLocked);
  auto* season = Get<SpriteStateHandler>();
  // disableAction also remembers that the card was switched on: std::exchange sets it and returns
  // the old value, so SetActive isn't repeated while it stays set, and a further call through
  // OnEnabled stops here.
  if (!season || !IsEventPriceType() || isLocked || std::exchange(season->disableAction, true)) return;
  object().SetActive(true);
}

void ClothesPurchasable::TryOn() {
  if (IsUnlocked() || IsEventPriceType()) return PreparePreview();
  DressupController* wardrobe = DressupController::instance.get();
  if (wardrobe && !wardrobe->GetBlockInput()) wardrobe->SetAttachmentPreview(attachment, true);
}

void ClothesPurchasable::PreparePreview() {
  DressupController* wardrobe = DressupController::instance.get();
  if (!wardrobe || wardrobe->GetBlockInput()) return;
  // Wearing is a toggle here: with false, a thing that is already on the pet comes off.
  if (IsUnlocked()) return wardrobe->SetAttachment(attachment, false);
  if (IsEventPriceType()) return onEventPrizeWanted(*this);
  if (!PlayerController::instance) return;
  // Owned things and season's prizes have left above, so only a priced thing not yet owned gets
  // this far.
  if (!PlayerController::instance->PerformPurchase(*this)) return OnFailedPurchase();
  Sounds::SoundsController::Play("Purchase");
  OnSuccessfulPurchase(true);
}

void ClothesPurchasable::OnSuccessfulPurchase(bool firstPurchase) {
  if (firstPurchase && dressupNotification) dressupNotification->SaveEquipableStatOnFirstPreview();
  PrepareClothes();
  if (!firstPurchase) return;
  QuillPulseEventsManager::SendCustomEvent("Player Behavior", "Progress", "Purchases", GetName() + "_purchase_time",
                                           static_cast<int>(Quillon::SavedData::total_play_time));
  // The thing is often on the pet already from trying it on; true keeps SetAttachment from taking
  // it off as a second tap would.
  if (DressupController::instance) DressupController::instance->SetAttachment(attachment, true);
}

void ClothesPurchasable::RemoveAttachment() {
  if (!DressupController::instance || DressupController::instance->GetBlockInput()) return;
  SetRemoveButtonActiveState(false);
  DressupController::instance->RemoveAttachment(attachment);
}

void ClothesPurchasable::SetRemoveButtonActiveState(bool state) {
  if (removeButtonImg) removeButtonImg->SetActive(state);
  if (backgroundGlowImg) backgroundGlowImg->SetActive(state);
}
