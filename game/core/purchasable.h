#pragma once
// Things that cost coins: the contract between the wallet and the shop, and the price tables.

#include <string>
#include <vector>

#include "game/core/places.h"
#include "game/core/words.h"

namespace Purchases {

class Purchasable : public Component {
 public:
  NAMED_ENUM_IN_CLASS(PriceType, Free = 0, Ad = 1, Coins = 2, Advent = 3, Easter = 4)
  PriceType priceType = PriceType::Free;
  virtual int GetPrice() const = 0;
  virtual std::string GetName() const = 0;  // the owned-item name in the player's profile
  virtual bool IsLocked() const { return false; }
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
