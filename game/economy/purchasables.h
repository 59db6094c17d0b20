#pragma once
// What the shop sells: pets, rooms, and what is built on the map. Clothes have their cards in the wardrobe (ClothesPurchasable).

#include "game/core/purchasable.h"

// Tells the makers what is bought, and how often.
struct PurchaseEvents {
  static void SendPurchaseTime(const Purchases::Purchasable& item);
  // For what is bought again and again: every purchase counts, the first and each fifth are news.
  static void Count(const std::string& name, const std::string& category, const std::string& subCategory);
};

// A pet. It waits in its room as a hidden egg.
class PetPurchasable : public Purchases::Purchasable {
 public:
  PetPurchasableInfoSO purchasableInfo;  // the shop takes its numbers from the settings
  Ref<Object> correspondingPet;          // none where the pet lives elsewhere
  Ref<Object> petsShopPanel;             // closes, so that the egg is seen
  Signal<> onSuccessfulPurchase;
  MORE_FIELDS(Purchasable, purchasableInfo, correspondingPet, petsShopPanel, onSuccessfulPurchase)

  // Entries of a closed shop are asked too, long before they are created.
  int GetPrice() const override { return ownPrice_.value_or(purchasableInfo.GetPrice()); }
  void SetPrice(int value) override;
  void SetInfo(const PetPurchasableInfoSO& info);
  std::string GetName() const override { return purchasableInfo.breed; }
  float GetUnlockTime() const { return ownUnlockTime_.value_or(static_cast<float>(purchasableInfo.GetUnlockTime())); }
  void SetUnlockTime(float seconds) { ownUnlockTime_ = seconds; }
  void SetCorrespondingPetActive(bool active);
  void OnSuccessfulPurchase(bool firstPurchase) override;

 private:
  std::optional<int> ownPrice_;
  std::optional<float> ownUnlockTime_;
};

// A house on the map.
class RoomPurchasable : public Purchases::Purchasable {
 public:
  MapObjectPurchasableInfoSO purchasableInfo;
  Signal<> onSuccessfulPurchase;
  MORE_FIELDS(Purchasable, purchasableInfo, onSuccessfulPurchase)

  void OnCreated() override { SetPrice(GetPrice()); }
  virtual void SetInfo(const MapObjectPurchasableInfoSO& info);
  bool IsLocked() const override;  // until the player has enough pets
  int GetPrice() const override { return purchasableInfo.GetPrice(); }
  std::string GetName() const override { return EnumName(purchasableInfo.mapObject); }
  void OnSuccessfulPurchase(bool firstPurchase) override;
};

// A ride on the map, with its price on a sign.
class MapObjectPurchasable : public RoomPurchasable {
 public:
  Ref<Text> priceTagText;
  MORE_FIELDS(RoomPurchasable, priceTagText)
  void SetPrice(int value) override;
  void SetTagPrice();
  void OnFailedPurchase() override;
};
