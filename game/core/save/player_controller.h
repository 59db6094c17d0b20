#pragma once
// PlayerController: the scene's manager of the player's profile. It loads the profile when a scene starts, pays and gains coins
// with their sounds and the animated counter, and knows how long ago the scene was last saved, which is how the game catches up
// on time away. It must be created before any pet or activity, since their registries start anew with it.

#include "game/core/mono_singleton.h"
#include "game/core/purchasable.h"
#include "game/core/save/player.h"

class Notification;

class PlayerController : public MonoSingleton<PlayerController> {
 public:
  static constexpr const char* MAP_SAVE_DATE_KEY = "map_last_save_date";

  Ref<Text> playerMoneyTextField;
  Ref<Animator> moneyTextAnimator;
  std::vector<Ref<Notification>> purchasableNotifications;
  FIELDS(playerMoneyTextField, moneyTextAnimator, purchasableNotifications)

  static inline std::optional<Player> player;
  int secondsSinceLastSave = 0;

  void OnCreated() override;
  void OnFirstRun() override;

  // False when it is owned already, or when the coins don't reach (with a sound and a shaking counter).
  bool PerformPurchase(const Purchases::Purchasable& item);
  bool PerformPurchase(int price);
  bool CanPurchase(const Purchases::Purchasable& item) const;
  bool ItemPurchased(const Purchases::Purchasable& item) const { return ItemPurchased(item.GetName()); }
  bool ItemPurchased(const std::string& name) const;
  void UnlockPurchasable(const Purchases::Purchasable& item) { player->AddPurchasedItem(item.GetName()); }
  const std::vector<std::string>& GetPurchasedItems() const { return player->GetPurchasedItems(); }

  void PerformMoneyAddition(int coins);  // the counter runs at once, over a second
  void IncreaseMoney(int coins, bool updateUI) { IncreaseMoney(coins, 1.0f, updateUI); }
  void IncreaseMoney(int coins, float increaseTime, bool updateUI);  // the counter runs half a second later
  void UpdateNotifications();

  void UnlockMapObject(MapObjectEnum mapObject, float buildTime) { player->UnlockObject(mapObject, buildTime); }
  bool WasMapObjectUnlocked(MapObjectEnum mapObject) const { return player->WasMapObjectUnlocked(mapObject); }
  void SetBuildTime(MapObjectEnum mapObject, float seconds) { player->SetBuildTime(mapObject, seconds); }
  void SetMapObjectToBuilt(MapObjectEnum mapObject) { player->SetMapObjectToBuilt(mapObject); }
  float GetBuildTime(MapObjectEnum mapObject) const { return player->GetBuildTime(mapObject); }
  bool IsMapObjectBuilt(MapObjectEnum mapObject) const { return player->IsMapObjectBuilt(mapObject); }
  bool IsRoomBuilt(Decor::DataHandling::RoomType room) const;
  bool IsNewPlayer() const { return player->IsNewPlayer(); }

  // Whole seconds; negative when the clock was set back. Whoever applies time away takes none then.
  int GetPassedTimeSinceLastSave() const { return SecondsSince(player->GetSaveDate()); }
  int GetPassedTimeSinceLastSaveByScene(Scenes scene) const { return SecondsSince(player->GetSaveDateByScene(scene)); }
  int GetPassedTimeSinceLastMapSave() const;
  static void SetMapSaveDate();

 private:
  void Pay(int price);
  void ShowNotEnoughMoney();
  void ShowMoney(int amount);
  Routine CountMoney(int target, float duration);

  float previousMoneyAmount_ = 0;  // what the counter shows while it runs; several runs may share it
  int shownMoney_ = -1;
};
