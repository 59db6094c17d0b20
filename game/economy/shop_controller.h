#pragma once
// ShopController: the coin shop of a room, the map or the garden. It gives everything for sale its price, restores what the player
// owns when the scene starts, sells, and chooses clothes for gift boxes.

#include "game/core/mono_singleton.h"
#include "game/economy/purchasables.h"
#include "game/pets/pet_types.h"

class ClothesPurchasable;
class Notification;

class ShopController : public MonoSingleton<ShopController> {
 public:
  std::vector<Ref<PetPurchasable>> pets;  // of every room; none listed: all entries below that coins buy
  std::vector<Ref<RoomPurchasable>> rooms;
  std::vector<Ref<MapObjectPurchasable>> activityObjects;
  std::vector<Ref<ClothesPurchasable>> clothes;  // none listed: the cards of the scene's wardrobe
  Ref<Object> petsShopPanel;
  Ref<Notification> shopButtonNotification;  // shows while the player can afford a pet of this room
  Ref<PetPurchasable> nextPetToBePurchased;  // a newly hatched pet takes its waiting time
  FIELDS(pets, rooms, activityObjects, clothes, petsShopPanel, shopButtonNotification, nextPetToBePurchased)

  void OnCreated() override;
  void OnFirstRun() override;
  void OpenShopPanel();  // bound to the shop's button

  // --- selling ------------------------------------------------------------------------------------
  bool Purchase(Purchases::Purchasable& item);
  void UnlockPurchasable(const Purchases::Purchasable& item);  // a present
  void UpdateCanBuyStates();
  bool CanBuyAnything() const { return canBuyAnything_; }
  bool CanBuyClothes() const { return canBuyClothes_; }
  bool CanBuyRooms() const { return canBuyRooms_; }
  bool CanBuyPets() const { return canBuyPets_; }

  // --- pets ---------------------------------------------------------------------------------------
  int GetUnlockedPetsCount() const;
  bool IsPetBought(PetTypes::Breed breed) const;
  bool AllPetsBought() const;  // of this room
  int GetPurchasedPetsAmount() const;
  void SetAllPetsPrices(int price);
  void EnablePurchasedPet();
  PetPurchasable* GetPetPurchasable(PetTypes::Breed breed) const;
  float GetPurchasedPetUnlockTime(PetTypes::Breed breed, float defaultTime) const;
  void TryToSendPetsUnlockedEvent();
  bool RoomPurchased(MapObjectEnum room) const;

  // --- clothes as presents ------------------------------------------------------------------------
  ClothesPurchasable* GetRandomLockedClothes();  // none when the player has them all
  const Asset<Sprite>& GetRewardedClothesSprite() const;
  void UnlockRewardedClothes();
  void SetRewardedClothesTo(ClothesPurchasable& card);
  const std::vector<Ref<ClothesPurchasable>>& GetClothesPurchasables() const { return clothes; }

  // --- for developers -----------------------------------------------------------------------------
  void UnlockAllClothes();
  void UnlockAllRoomPets();
  void UnlockAllHouses();
  void UnlockAllActivitiesObjects();
  void UnlockPetCheat(PetTypes::Breed breed);

 private:
  void SetPrices();
  void RestoreOwnership();
  void PrepareBadge();
  std::vector<PetPurchasable*> PetsOfThisRoom() const;
  bool IsOwned(const Purchases::Purchasable& item) const;
  void Give(Purchases::Purchasable& item);

  std::vector<Ref<Purchases::Purchasable>> purchasables_;  // all of the scene
  bool canBuyAnything_ = false, canBuyClothes_ = false, canBuyRooms_ = false, canBuyPets_ = false;
  Ref<ClothesPurchasable> lastRewardedClothes_;
};
