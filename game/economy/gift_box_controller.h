#pragma once
// GiftBoxController: which gifts a room's levels bring. Entry L - 1 of the list belongs to level L: a box with things of the room, or
// one with clothes, which then waits on the floor. The room remembers which gifts have appeared and which were opened; when a new
// version of the game brings other lists, nobody loses anything and what is new comes next.

#include "game/core/mono_singleton.h"
#include "game/core/places.h"
#include "game/economy/gift_item.h"

class GiftBoxProgressHandler;

struct GiftBox {
  bool isClothes = false;
  std::vector<Ref<GiftItem>> rewardObjects;
  FIELDS(isClothes, rewardObjects)
  bool wasReordered = false;
};

class GiftBoxController : public MonoSingleton<GiftBoxController> {
 public:
  static constexpr const char* OPENED_GIFTS_SUFFIX = "_opened_gift_items";
  static constexpr const char* SPAWNED_GIFTS_SUFFIX = "_spawned_gift_items";

  // Names of gifts, in the order in which it happened.
  // A record: its name and all names in it are data, as players have them in their files.
  struct OpenedGifts {
    std::vector<std::string> openedItems;
    FIELDS(openedItems)
  };
  // A record: its name and all names in it are data, as players have them in their files.
  struct SpawnedGifts {
    std::vector<std::string> spawnedItems;
    FIELDS(spawnedItems)
  };

  MapObjectEnum room = MapObjectEnum::DogsRoom;
  std::vector<GiftBox> giftBoxes;
  FIELDS(room, giftBoxes)

  void OnCreated() override;
  void OnFirstRun() override { InitializeOnStart(); }
  void InitializeOnStart();
  void PrepareGifts();         // shows the gifts of all levels reached
  void UnboxAvailableGifts();  // for developers
  void SpawnNewGiftbox(GiftItem& gift);
  void SaveData();
  void CheckLevels(engine::ReadContext& context) const;  // each gift of the room comes with one of them

  bool WasGiftboxOpened(const std::string& itemName) const;
  void AssignOpenedItem(const std::string& itemName);
  void AssignSpawnedItem(const std::string& itemName);
  MapObjectEnum GetRoomEnum() const { return room; }
  // What was opened in every place, as it was last saved.
  static std::map<Decor::DataHandling::RoomType, std::vector<std::string>> GetOpenedGiftsDict();

 private:
  GiftBoxProgressHandler* Progress() const;  // of this room
  bool WasSpawned(const std::string& itemName) const;
  void ShowGifts(const GiftBox& box, bool reached);
  void ShowNewLevel(const GiftBox& box);
  void SpawnMissingClothes(int reached);

  void ReorderOpenedGiftBoxes();
  void ReorderNewGiftBoxes();
  bool MustMove(const GiftBox& box, int& clothesSeen) const;
  void MoveToCurrentLevel(std::size_t index);
  bool BoxesOpenedAfterLevel(std::size_t index) const;

  OpenedGifts openedGifts_;
  SpawnedGifts spawnedGifts_;
  int currentLevel_ = 0, reorderIterations_ = 0;
  bool initializedOnStart_ = false;
};
