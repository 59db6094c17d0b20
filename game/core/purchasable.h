#pragma once
// Things that cost coins: the contract between the wallet and the shop, and the price tables.

#include <string>
#include <vector>

#include "game/core/places.h"
#include "game/core/words.h"

namespace Purchases {

// A price that the coins don't reach shakes its head.
inline void ShakePrice(Object* tag) {
  if (!tag) return;
  Tweens::Value(*tag, 0, 14, 0.6f, [tag](float turn) { tag->SetLocalEuler({0, 0, turn}); }).SetEase(Ease::Punch).SetUnscaled();
}

// Something that costs coins. What the player owns stands in their profile alone, under its name; at each start of a scene the shop
// tells everything that is owned so again.
class Purchasable : public Component {
 public:
  NAMED_ENUM_IN_CLASS(PriceType, Free = 0,    // there from the start
                      Ad = 1,                 // sold for coins like the next
                      Coins = 2, Advent = 3,  // won in a holiday calendar, never sold
                      Easter = 4)
  PriceType priceType = PriceType::Free;
  int price = 0;                    // coins
  int holidayEventDayRequired = 0;  // the calendar's day that brings it
  Ref<Text> priceTextField;
  FIELDS(priceType, price, holidayEventDayRequired, priceTextField)

  virtual void SetPrice(int value) {
    price = value;
    if (priceTextField) priceTextField->Set(std::to_string(value));
  }
  virtual bool IsLocked() const { return false; }
  virtual int GetPrice() const = 0;
  virtual std::string GetName() const = 0;                    // under which the player owns it
  virtual void OnSuccessfulPurchase(bool firstPurchase) = 0;  // false: it was owned already, or was given
  virtual void OnFailedPurchase() {
    if (priceTextField) ShakePrice(priceTextField->object().Parent());
  }
};

}  // namespace Purchases

// Prices and waiting times, one entry per balance version; past the list's end the first entry counts, without a list 0.
struct PurchasableInfoSO {
  std::vector<int> prices, unlockTimes;  // coins, seconds
  FIELDS(prices, unlockTimes)
  int GetPrice() const;
  int GetUnlockTime() const;
};
struct PetPurchasableInfoSO : PurchasableInfoSO {
  std::string breed;  // the breed's name
  MapObjectEnum room = MapObjectEnum::DogsRoom;
  MORE_FIELDS(PurchasableInfoSO, breed, room)
};
struct MapObjectPurchasableInfoSO : PurchasableInfoSO {
  MapObjectEnum mapObject = MapObjectEnum::DogsRoom;
  int petsNeededToUnlock = 0;
  MORE_FIELDS(PurchasableInfoSO, mapObject, petsNeededToUnlock)
};
