/*
 * One card of the calendar: ShowState sets state_ and picks the pictures for it, and a click acts
 * on that state. A waiting card goes to the stage for unboxing, a locked one only pulsates
 * briefly, and a claimed one does nothing.
 */
#include "game/economy/calendar/holiday_pass_card.h"

#include "game/core/sound/sounds_controller.h"
#include "game/economy/calendar/holiday_pass_controller.h"
#include "game/economy/calendar/holiday_unboxing.h"

REGISTER_COMPONENT(HolidayPassCard);

void HolidayPassCard::OnPointerClick(PointerEvent&) {
  const auto& calendar = HolidayPassController::instance;
  if (!calendar || !calendar->canCollect) return;
  if (state_ != CardState::Waiting) return StartShortPulsate();
  Sounds::SoundsController::PlayShot(GIFT_COLLECT_SOUND);
  StartUnboxingSequence();
}

void HolidayPassCard::ShowState(CardState state) {
  state_ = state;
  ShowDoor(state == CardState::Locked ? lockedDoor : state == CardState::Waiting ? waitingDoor : claimedDoor);
  if (padlock) padlock->SetActive(state == CardState::Locked);
  if (checkMark) checkMark->SetActive(state == CardState::Claimed);
  const bool isEmpty = state == CardState::Claimed;
  const bool bringsPet = prize && HolidayPassController::instance->CanShowRewardPet();
  // The parcel stands in for a pet that can't be shown, until the card is claimed. A waiting card
  // has it in any case, even beside the pet.
  if (parcel) parcel->SetActive(state == CardState::Waiting || (prize && !bringsPet && !isEmpty));
  if (prize) prize->SetActive(bringsPet && !isEmpty);
  if (owner) owner->SetActive(bringsPet && isEmpty);
  if (!pulsate || !object().IsActiveInHierarchy()) return;
  if (state == CardState::Waiting) pulsate->StartPulsate(true);
  else pulsate->StopPulsate();
}

void HolidayPassCard::ShowDoor(const Asset<Sprite>& picture) {
  if (!door) return;
  door->sprite = picture;
  // Without a picture the door is hidden.
  door->object().SetActive(static_cast<bool>(picture));
}

void HolidayPassCard::ShowOpened() {
  ShowDoor(openDoor);
  if (prize) prize->SetActive(false);
  if (parcel) parcel->SetActive(false);
  if (pulsate) pulsate->StopPulsate();
}

void HolidayPassCard::StartUnboxingSequence() {
  if (stage) stage->Unbox(*this);
}

void HolidayPassCard::StartShortPulsate() {
  if (!pulsate || state_ != CardState::Locked) return;
  pulsate->StartPulsate(false);
  // An earlier click's stop would otherwise cut this pulsation short.
  Tweens::Cancel(pulsateStopTweenId_);
  pulsateStopTweenId_ = Tweens::Call(*this, PULSATE_CARD_DURATION, [this] { pulsate->StopPulsate(); }).Id();
}
