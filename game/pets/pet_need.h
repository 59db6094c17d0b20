#pragma once
// Pet::PetNeed: one need of a room pet. It falls from 1 (met) towards 0 while it is unlocked; from 0.1 on it is due.

#include "game/pets/neighbours.h"

namespace Pet {

class PetNeed {
 public:
  static constexpr float NEED_DECREASE_TIME_DURING_TUTORIAL = 1, NEED_ACTIVATION_THRESHOLD = 0.1f;
  static constexpr int MIN_NEEDS_FULFILLED_REQUIRED = 2;

  PetTypes::State state = PetTypes::State::Eating;
  float value = 1;
  Asset<Sprite> tag;                  // the picture in the pet's bubble
  Ref<NeedGift> correspondingGiftBox;  // brings the activity into the room; none: it is there
  float refillTime = 5;               // seconds from 0 to 1, for sleep
  FIELDS(state, value, tag, correspondingGiftBox, refillTime)
  int needsFulfilledSinceSelected = 3;  // other needs met since this one was chosen; 3 = may be chosen at once
  bool locked = false;                  // neither falls nor is due
  float decreaseRate = 0;               // a second

  void SetValue(float newValue) { value = std::min(newValue, 1.0f); }
  bool ShouldBeActivated() const { return value <= NEED_ACTIVATION_THRESHOLD && !locked; }
  bool IsNeedValueBelowThreshold() const { return value < NEED_ACTIVATION_THRESHOLD; }
  bool CanAssign() const { return needsFulfilledSinceSelected > MIN_NEEDS_FULFILLED_REQUIRED; }
  bool CanPerform();  // opens its gift box first
  void Decrease();    // every frame
  // Each further pet in the room slows every need; time away shortens a restored one.
  void SetDecreaseRate(float passedTime, bool initial, bool tutorialFinished);

  bool CorrespondingGiftBoxUnboxed() const { return !correspondingGiftBox || correspondingGiftBox->IsUnboxed(); }
  bool WasGiftUnboxed() const { return CorrespondingGiftBoxUnboxed(); }
  bool WasGiftSpawned() const { return !correspondingGiftBox || correspondingGiftBox->WasSpawned(); }
  void UnboxGift();  // with its sound, and the camera turns to it

  float GetRemainingRefillTime() const { return (1 - value) * refillTime; }
  void ReduceRefillTimeBy(float seconds) { SetValue(value + seconds / refillTime); }
  void SetSleepValueByTime(float remaining) { SetValue(1 - remaining / refillTime); }
};

}  // namespace Pet
