#pragma once
// ClothesPurchasable: a card in the wardrobe that stands for one thing to wear. A tap puts it on or takes it off; what isn't the player's
// is only tried on, and ClothesOffer sells it. The card's object bears the name under which the player owns the thing.

#include "game/core/purchasable.h"
#include "game/pets/wardrobe/dressup_controller.h"

class DressupClothesNotification;

class ClothesPurchasable : public Purchases::Purchasable {
 public:
  DressUp::Attachment attachment;
  Ref<Image> image;  // its picture
  Ref<Object> listPriceTag;
  Ref<DressupClothesNotification> dressupNotification;
  Ref<Object> removeButtonImg, backgroundGlowImg;  // shown while the pet on the podium wears it
  Ref<Object> holidayEventLock;                    // the calendar's door, in place of the picture until it is won
  Ref<Text> holidayEventDayText;                   // on the door
  float panelElementScale = 1;                     // of its picture when it comes out of a gift box
  MORE_FIELDS(Purchasable, attachment, image, listPriceTag, dressupNotification, removeButtonImg, backgroundGlowImg, holidayEventLock,
              holidayEventDayText, panelElementScale)

  // Tapped before it was won: the calendar shows the card that brings it.
  static inline Signal<const ClothesPurchasable&> onEventPrizeWanted;

  int GetPrice() const override { return price; }
  std::string GetName() const override { return Name(); }
  bool IsUnlocked() const;
  bool IsEventPriceType() const { return priceType == PriceType::Advent || priceType == PriceType::Easter; }
  std::string GetWasSeenStatKey() const;

  void OnEnabled() override { PrepareClothes(); }
  void PrepareClothes();
  void TryOn();             // bound to the card
  void PreparePreview();    // puts it on for good, and buys it before
  void RemoveAttachment();  // bound to its remove button
  void OnSuccessfulPurchase(bool firstPurchase) override;
  void SetRemoveButtonActiveState(bool state);

 private:
  void ShowEventLock();
};
