#pragma once
// GiftItem: something of the room that comes as a gift. Until the player opens it, the thing itself is hidden and a wrapped box stands
// in its place; then the box bursts and the thing grows out of it. The name of the gift's object is the name under which the room
// remembers that it was opened.
//
// Only the thing has a place in the room. A position that content gives the gift counts from there: a box may stand a little in front.

#include "game/economy/gift_box_visual.h"
#include "game/pets/neighbours.h"

class GiftItem : public NeedGift {
 public:
  static constexpr float GIFT_OPEN_SCALE_DURATION = 0.3f;

  Ref<Object> item;  // what is in it
  Vec3 itemScale{1, 1, 1};
  Ref<Object> naveMeshObstacle;  // while it is wrapped
  Ref<GiftBoxVisual> giftBoxVisual;
  std::vector<Ref<GiftItem>> connectedGifts;  // open together with this one; for parts of one thing, as each box is a joy of its own
  Ref<Object> hintHand;
  bool scaleItemOnAllAxis = false;             // it grows in depth too
  bool hideTutorialArrowHintGiftIcon = false;  // the lesson's arrow has led here
  Signal<> onGiftBoxAppear, onGiftBoxUnboxed;
  FIELDS(item, itemScale, naveMeshObstacle, giftBoxVisual, connectedGifts, hintHand, scaleItemOnAllAxis, hideTutorialArrowHintGiftIcon,
         onGiftBoxAppear, onGiftBoxUnboxed)

  void OnCreated() override;
  void OnFirstRun() override;
  void OnPointerDown(PointerEvent&) override;
  void OnPointerUp(PointerEvent&) override;
  void OnPointerClick(PointerEvent&) override;

  void Unbox(bool playSound) override;
  void Unhide(bool wasAlreadyUnboxed);
  void OnNonOpenedGiftAppear();
  void DisableGiftbox();
  void DisableItemIfNeeded();
  void DisableHints();
  void EnableHintHand(float duration, bool doNotTurnOff = false) override;
  bool IsShownBehind(Vec3 place) const override;
  void Appear();  // its level is reached
  void AssignToArrowHint();

  Object* GetItem() const { return item.get(); }
  bool IsUnboxed() const override { return unboxed_; }
  bool WasSpawned() const override { return giftBoxVisual && giftBoxVisual->WasSpawned(); }

 private:
  void GrowItem();
  bool unboxed_ = false, doNotTurnOff_ = false, hasBegun_ = false, isOutOfReach_ = false;
  int hintHandTweenId_ = 0;
};
