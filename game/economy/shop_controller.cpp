/*
 * Runs the shop of a scene, from setting prices at the start to selling and giving things away. At
 * the first run it collects what is for sale, applies the settings, shows what is already owned
 * and then works out what can be bought. Those canBuy flags are kept and refreshed when the
 * balance changes, so asking for them costs nothing. Ownership itself lives in PlayerController;
 * the items only learn of it through OnSuccessfulPurchase. Clothes for presents go through
 * lastRewardedClothes_, which is chosen first and unlocked later.
 */
#include "game/economy/shop_controller.h"

#include "game/core/panels/buttons_controller.h"
#include "game/core/panels/notification.h"
#include "game/core/panels/panels_controller.h"
#include "game/core/room_contract.h"
#include "game/core/save/player_controller.h"
#include "game/core/save/saved_stats.h"
#include "game/core/session/game_manager.h"
#include "game/core/session/scenes_management.h"
#include "game/core/sound/sounds_controller.h"
#include "game/core/stats.h"
#include "game/economy/gift_box_progress_handler.h"
#include "game/pets/neighbours.h"
#include "game/pets/wardrobe/clothes_purchasable.h"
#include "kit/analytics/quill_pulse_events_manager.h"
#include "kit/core/saved_data.h"

REGISTER_COMPONENT(ShopController)
    .Operation("OpenShopPanel", &ShopController::OpenShopPanel)
    .Priority(-30);  // what is owned shows itself before anything else begins

using Purchases::Purchasable;
using Breed = PetTypes::Breed;

namespace {

// Prizes of the calendars are not for coins, so they stay out of the pets list gathered below and
// out of AnyCanBePurchased.
bool IsEventPrize(const Purchasable& item) {
  return item.priceType == Purchasable::PriceType::Advent || item.priceType == Purchasable::PriceType::Easter;
}
// False without a player; empty references in the list are skipped.
template <class T>
bool AnyCanBePurchased(const std::vector<Ref<T>>& items) {
  const PlayerController* player = PlayerController::instance.get();
  return player &&
         std::any_of(items.begin(), items.end(), [&](auto& one) { return one && !IsEventPrize(*one) && player->CanPurchase(*one); });
}

}  // namespace

// --- the start of a scene -----------------------------------------------------------------------

void ShopController::OnCreated() {
  if (!Claim()) return;
  // Only an empty list is filled. Pets that are event prizes are left out, so GetUnlockedPetsCount
  // doesn't count them, but GetPetPurchasable still finds them among purchasables_.
  if (pets.empty())
    for (PetPurchasable* pet : object().GetAllInChildren<PetPurchasable>(true))
      if (!IsEventPrize(*pet)) pets.emplace_back(pet);
  RoomContract::onBalanceChanged.Add(*this, [this] { UpdateCanBuyStates(); });
  // Others ask through these two hooks and need not know the shop.
  ButtonsController::canBuyPets.Answer(*this, [this] { return canBuyPets_; });
  PetNeighbours::getPurchasedPetUnlockTime.Answer(
      *this, [this](Breed breed, float otherwise) { return GetPurchasedPetUnlockTime(breed, otherwise); });
}

void ShopController::OnFirstRun() {
  // Comes first: the search for clothes, RestoreOwnership and canBuyAnything_ all work from this
  // list.
  for (Purchasable* item : engine::Scenes::Active().GetAll<Purchasable>(true)) purchasables_.emplace_back(item);
  if (clothes.empty())
    for (const auto& item : purchasables_)
      if (auto* card = dynamic_cast<ClothesPurchasable*>(item.get())) clothes.emplace_back(card);
  // Prices must be in place before UpdateCanBuyStates asks what can be bought, and the badge must
  // be registered before UpdateNotifications runs.
  SetPrices();
  PrepareBadge();
  RestoreOwnership();
  if (petsShopPanel && PanelsController::instance) PanelsController::instance->AddPanelToList(*petsShopPanel);
  UpdateCanBuyStates();
  if (PlayerController::instance) PlayerController::instance->UpdateNotifications();
  if (ScenesManagement::IsRoomScene()) TryToSendPetsUnlockedEvent();
}

void ShopController::SetPrices() {
  const GameSettings& settings = GameManager::instance->GetCurrentGameSettings();
  // Pets are matched by the breed's name, rooms and rides by their mapObject. An item that the
  // settings don't mention keeps the info it came with.
  for (const auto& pet : pets)
    for (const PetPurchasableInfoSO& info : settings.pets)
      if (pet && info.breed == pet->GetName()) pet->SetInfo(info);
  // Generic, because rooms and activityObjects hold different types of reference.
  const auto setAll = [](const auto& items, const std::vector<MapObjectPurchasableInfoSO>& infos) {
    for (const auto& item : items)
      for (const MapObjectPurchasableInfoSO& info : infos)
        if (item && info.mapObject == item->purchasableInfo.mapObject) item->SetInfo(info);
  };
  setAll(rooms, settings.rooms);
  setAll(activityObjects, settings.activityObjects);
}

void ShopController::RestoreOwnership() {
  // False marks this as no new sale, so no purchase event or sound comes from it. An owned pet
  // that is free has already had this call from SetInfo, so listeners must bear it twice in one
  // start.
  for (const auto& item : purchasables_)
    if (item && IsOwned(*item)) item->OnSuccessfulPurchase(false);
}

void ShopController::PrepareBadge() {
  if (!shopButtonNotification || !PlayerController::instance) return;
  // The pets list covers every room, but the badge is given only those that live in the active
  // scene.
  for (PetPurchasable* pet : PetsOfThisRoom()) shopButtonNotification->purchasables.emplace_back(pet);
  PlayerController::instance->purchasableNotifications.push_back(shopButtonNotification);
}

void ShopController::OpenShopPanel() {
  if (petsShopPanel) petsShopPanel->SetActive(true);
}

// --- selling ------------------------------------------------------------------------------------

bool ShopController::IsOwned(const Purchasable& item) const {
  return PlayerController::instance && PlayerController::instance->ItemPurchased(item);
}

bool ShopController::Purchase(Purchasable& item) {
  // The comma runs OnFailedPurchase and then returns false. The player is asked first, so an item
  // hears of success only after PerformPurchase has agreed.
  if (!PlayerController::instance || !PlayerController::instance->PerformPurchase(item)) return item.OnFailedPurchase(), false;
  // This sound is played for every sale; a room or a ride adds its own in OnSuccessfulPurchase.
  Sounds::SoundsController::Play("Purchase");
  item.OnSuccessfulPurchase(true);
  return true;
}
void ShopController::UnlockPurchasable(const Purchasable& item) {
  if (PlayerController::instance) PlayerController::instance->UnlockPurchasable(item);
}
void ShopController::Give(Purchasable& item) {
  // A present skips PerformPurchase and the events of a sale. The unlocking comes first, so the
  // player's record is told before the item's listeners are.
  UnlockPurchasable(item);
  item.OnSuccessfulPurchase(false);
}

void ShopController::UpdateCanBuyStates() {
  canBuyAnything_ = AnyCanBePurchased(purchasables_);
  canBuyRooms_ = AnyCanBePurchased(rooms);
  canBuyPets_ = AnyCanBePurchased(pets);
  // Not AnyCanBePurchased, since that would leave out the calendar prizes. Free clothes are left
  // out instead.
  canBuyClothes_ = std::any_of(clothes.begin(), clothes.end(), [](auto& card) {  // or win, in a calendar
    return card && card->priceType != Purchasable::PriceType::Free && PlayerController::instance &&
           PlayerController::instance->CanPurchase(*card);
  });
  // Saves the opposite of canBuyClothes_, so it must follow the lines above. With no clothes
  // listed, or outside a room, the saved value stays untouched.
  if (!clothes.empty() && ScenesManagement::IsRoomScene() && GiftBoxProgressHandler::instance)
    SavedStats::SetStat(EnumName(GiftBoxProgressHandler::instance->GetRoomsEnum()) + "_" + Stats::ALL_CLOTHES_UNLOCKED, !canBuyClothes_);
}

// --- pets ---------------------------------------------------------------------------------------

std::vector<PetPurchasable*> ShopController::PetsOfThisRoom() const {
  std::vector<PetPurchasable*> here;
  for (const auto& pet : pets)
    if (pet && ScenesManagement::IsActiveScene(pet->purchasableInfo.room)) here.push_back(pet.get());
  return here;
}
int ShopController::GetPurchasedPetsAmount() const {
  const auto here = PetsOfThisRoom();
  return static_cast<int>(std::count_if(here.begin(), here.end(), [this](auto* pet) { return IsOwned(*pet); }));
}
// Also true in a scene where no pets live, as 0 equals 0.
bool ShopController::AllPetsBought() const { return GetPurchasedPetsAmount() == static_cast<int>(PetsOfThisRoom().size()); }
void ShopController::SetAllPetsPrices(int price) {
  // These prices override the settings until SetInfo is called again.
  for (PetPurchasable* pet : PetsOfThisRoom()) pet->SetPrice(price);
}
void ShopController::EnablePurchasedPet() {
  if (nextPetToBePurchased) nextPetToBePurchased->SetCorrespondingPetActive(true);
}

// The first pet, and the special ones that every player has from the start.
int ShopController::GetUnlockedPetsCount() const {
  // Counts the pets of all rooms, not just this one: with two owned pets in the list the result is
  // 6.
  return 1 + 3 + static_cast<int>(std::count_if(pets.begin(), pets.end(), [this](auto& pet) { return pet && IsOwned(*pet); }));
}

PetPurchasable* ShopController::GetPetPurchasable(Breed breed) const {
  // Entries in the shop's list win over others of the same breed in the scene.
  for (const auto& pet : pets)
    if (pet && pet->GetName() == EnumName(breed)) return pet.get();
  for (const auto& item : purchasables_)  // a calendar's prize, which is never sold
    if (auto* pet = dynamic_cast<PetPurchasable*>(item.get()); pet && pet->GetName() == EnumName(breed)) return pet;
  return nullptr;
}
bool ShopController::IsPetBought(Breed breed) const {
  // An entry decides by what the player owns. The breeds below count as bought only where no entry
  // for them is found.
  if (const PetPurchasable* pet = GetPetPurchasable(breed)) return IsOwned(*pet);
  switch (breed) {
    case Breed::retriever:
    case Breed::orangeCat:
    case Breed::greyBunny:
    case Breed::rainbowCorgi:
    case Breed::galaxyCat:
    case Breed::glitterBunny:
    case Breed::portoDog:
    case Breed::moodiCat:
    case Breed::multiBunny: return true;
    default: return false;
  }
}
float ShopController::GetPurchasedPetUnlockTime(Breed breed, float defaultTime) const {
  // Only the breed of nextPetToBePurchased gets the shop's time; any other gets its default back.
  return nextPetToBePurchased && nextPetToBePurchased->GetName() == EnumName(breed) ? nextPetToBePurchased->GetUnlockTime() : defaultTime;
}
bool ShopController::RoomPurchased(MapObjectEnum room) const {
  const auto at = std::find_if(rooms.begin(), rooms.end(), [&](auto& one) { return one && one->purchasableInfo.mapObject == room; });
  // A room that isn't in the list counts as not purchased.
  return at != rooms.end() && IsOwned(**at);
}

void ShopController::TryToSendPetsUnlockedEvent() {
  const int count = GetUnlockedPetsCount();
  // Sends only when the count rises above the saved one, so it may be called at every start and
  // after every sale. With 5 saved, a count of 5 sends nothing, while 7 saves 7 and sends a single
  // "7_pets_unlocked".
  if (SavedStats::GetStat(Stats::TOTAL_PETS_UNLOCKED) >= count) return;
  SavedStats::SetStat(Stats::TOTAL_PETS_UNLOCKED, count);
  QuillPulseEventsManager::SendCustomEvent("Player Behavior", "Progress", "Pets", Format("{0}_pets_unlocked", count),
                                           static_cast<int>(Quillon::SavedData::total_play_time));
}

// --- clothes as presents ------------------------------------------------------------------------

ClothesPurchasable* ShopController::GetRandomLockedClothes() {
  std::vector<ClothesPurchasable*> locked;
  // Only clothes sold for coins or for an ad are given, so free ones and calendar prizes never
  // turn up in a gift box.
  for (const auto& card : clothes)
    if (card && (card->priceType == Purchasable::PriceType::Coins || card->priceType == Purchasable::PriceType::Ad) && !IsOwned(*card))
      locked.push_back(card.get());
  if (locked.empty()) return nullptr;
  // Remembered, so that GetRewardedClothesSprite and UnlockRewardedClothes speak of the same
  // piece.
  lastRewardedClothes_ = Random::Pick(locked);
  return lastRewardedClothes_.get();
}
void ShopController::SetRewardedClothesTo(ClothesPurchasable& card) { lastRewardedClothes_ = card; }
const Asset<Sprite>& ShopController::GetRewardedClothesSprite() const {
  // The method returns a reference, so the empty sprite has to outlive the call.
  static const Asset<Sprite> none;
  return lastRewardedClothes_ && lastRewardedClothes_->attachment ? lastRewardedClothes_->attachment->GetThumbnail() : none;
}
void ShopController::UnlockRewardedClothes() {
  // Does nothing until a piece was chosen by GetRandomLockedClothes or SetRewardedClothesTo.
  if (lastRewardedClothes_) Give(*lastRewardedClothes_);
}

// --- for developers -----------------------------------------------------------------------------

void ShopController::UnlockAllClothes() {
  for (const auto& card : clothes)
    if (card) Give(*card);
}
void ShopController::UnlockAllRoomPets() {
  // Goes through the whole list, not only PetsOfThisRoom.
  for (const auto& pet : pets)
    if (pet) Give(*pet);
}
namespace {
// Give marks the item as unlocked and shows it; the map object has a state of its own, which is
// set here.
void Build(MapObjectEnum mapObject) {
  PlayerController::instance->UnlockMapObject(mapObject, 0);
  PlayerController::instance->SetMapObjectToBuilt(mapObject);
}
}  // namespace
void ShopController::UnlockAllHouses() {
  // The comma keeps both calls under the if, so empty references skip the building too.
  for (const auto& room : rooms)
    if (room) Give(*room), Build(room->purchasableInfo.mapObject);
}
void ShopController::UnlockAllActivitiesObjects() {
  for (const auto& ride : activityObjects)
    if (ride) Give(*ride), Build(ride->purchasableInfo.mapObject);
}
void ShopController::UnlockPetCheat(Breed breed) {
  PetPurchasable* pet = GetPetPurchasable(breed);
  if (!pet || !PlayerController::instance) return;
  // Unlike the cheats above, this one takes the way of a sale through PerformPurchase. The false
  // below keeps the purchase events from being sent.
  PlayerController::instance->PerformPurchase(*pet);
  pet->OnSuccessfulPurchase(false);
}
