#pragma once
// ConfettiController: the player's confetti cannons. Those not set up yet lie in a drawer; the others stand in a room or on the map, and
// are found there again until they have fired. Cannons are bought, or come out of a calendar.

#include "game/core/mono_singleton.h"
#include "game/core/purchasable.h"
#include "game/core/scene_drag_info.h"
#include "game/economy/confetti_type.h"

class ConfettiHandler;
class SlideUpPanel;

struct Confetti {
  ConfettiType type = ConfettiType::Love;
  Vec3 position{0, 0, 0};  // 0, 0, 0: it looks for a place when it is set up
  FIELDS(type, position)
};

// The saved record; cannons that stand somewhere share their entries with it.
// A record: its name and all names in it are data, as players have them in their files.
struct ConfettiData {
  std::vector<Confetti> inventoryConfetti, spawnedDogsConfetti, spawnedCatsConfetti, spawnedBunniesConfetti, spawnedMapConfetti;
  FIELDS(inventoryConfetti, spawnedDogsConfetti, spawnedCatsConfetti, spawnedBunniesConfetti, spawnedMapConfetti)
  std::vector<Confetti>& GetSpawnedConfetti();  // of the scene that is played
};

// A place in the drawer: a tap sets a cannon up, or buys some when there is none.
class ConfettiPurchasable : public Purchases::Purchasable {
 public:
  ConfettiType confettiType = ConfettiType::Love;
  PurchasableInfoSO purchasableInfo;
  Ref<Object> priceTag, amountTag;  // none left; some left
  Ref<Text> amountText;
  int amountToGiveAfterPurchase = 3;
  MORE_FIELDS(Purchasable, confettiType, purchasableInfo, priceTag, amountTag, amountText, amountToGiveAfterPurchase)

  void OnEnabled() override { UpdateInterface(); }
  void PurchaseOrSpawn();  // bound to the place
  void PurchaseConfetti();
  void UpdateInterface();
  int GetPrice() const override { return purchasableInfo.GetPrice(); }
  std::string GetName() const override { return EnumName(confettiType); }
  void OnSuccessfulPurchase(bool firstPurchase) override;
};

class ConfettiController : public MonoSingleton<ConfettiController> {
 public:
  static constexpr int CONFETTI_SPAWN_LIMIT = 30;  // standing at once, of those that the player sets up

  std::vector<TemplateName> confetti;  // one for each kind
  std::vector<Ref<ConfettiPurchasable>> confettiPurchasables;
  Ref<SlideUpPanel> table;                          // the drawer
  Vec3 spawnFrom{-30, 0, 1}, spawnTo{55, 0, 2.2f};  // where new ones come to stand
  Table<SceneDragInfoSO> dragInfoSO;                // how far they can be carried; none: as in a room
  float size = 1;                                   // of a cannon, against one in a room
  FIELDS(confetti, confettiPurchasables, table, spawnFrom, spawnTo, dragInfoSO, size)
  Signal<> OnRandomConfettiReceived, OnTableOpen;

  void OnCreated() override;
  void OnFirstRun() override;
  void OnEnabled() override { tableOpened_ = false; }
  void OnFrame() override;

  void SpawnConfettiFromInventory(ConfettiType type);
  void AddConfetti(ConfettiType type, int amountToAdd);
  void GiveConfetti(int amountToGive, ConfettiType type);  // a present
  int GetConfettiAmount(ConfettiType type) const;
  ConfettiPurchasable* GetPurchasableByType(ConfettiType type) const;
  ConfettiHandler* SpawnConfetti(const Confetti& one, bool disableColliders);
  static ConfettiType GetRandomConfetti() { return static_cast<ConfettiType>(Random::Range(0, 4)); }  // never that of the feasts
  void SetSpawnedConfettiTo(bool state);                                                              // shown or hidden
  void Forget(const ConfettiHandler& cannon);                                                         // it has fired
  void OpenOrCloseTable();
  bool IsTableOpened() const { return tableOpened_; }
  void SaveAllData();

 private:
  void FindPlace(Confetti& one) const;
  ConfettiData data_;
  std::vector<Ref<ConfettiHandler>> spawnedConfettiHandlers_;  // in the order in which they were set up
  bool tableOpened_ = false;
};

// The badge on the drawer's button: new cannons were given.
class ConfettiButtonNotification : public Component {
 public:
  FIELDS()
  void OnFirstRun() override;
  void SetCorrectNotificationState();

 private:
  void ResetNotification();
};
