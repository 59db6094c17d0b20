#pragma once
// HolidayPassCard: one day of a holiday calendar, in one of its tracks: a door that is still closed, one with a parcel behind it, or an
// open one. The parcel is unwrapped on a stage in front of the calendar (HolidayUnboxing).

#include "game/core/life/pulsate.h"
#include "game/economy/calendar/holiday_pass_data.h"

class HolidayUnboxing;

class HolidayPassCard : public Component {
 public:
  static constexpr const char* GIFT_COLLECT_SOUND = "VQ-gift-collect";
  static constexpr float PULSATE_CARD_DURATION = 1.2f;

  CardType cardType = CardType::Default;
  Ref<Image> door;
  Asset<Sprite> lockedDoor, waitingDoor, openDoor, claimedDoor;  // open: while its parcel is on the stage
  Ref<Object> padlock, checkMark;
  Ref<Object> parcel;        // where it stands
  Ref<Object> prize, owner;  // of the last day: what is seen of it all the time, and the pet that sits there afterwards
  Ref<Pulsate> pulsate;
  Ref<HolidayUnboxing> stage;
  FIELDS(cardType, door, lockedDoor, waitingDoor, openDoor, claimedDoor, padlock, checkMark, parcel, prize, owner, pulsate, stage)

  void OnPointerClick(PointerEvent&) override;
  void ShowState(CardState state);
  void ShowOpened();
  void StartUnboxingSequence();
  void StartShortPulsate();  // look, this one will bring it

 private:
  void ShowDoor(const Asset<Sprite>& picture);
  CardState state_ = CardState::Locked;
  int pulsateStopTweenId_ = 0;
};
