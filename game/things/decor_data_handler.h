#pragma once
// What decor mode knows: the looks of each thing and what they cost (a table for each thing), and which of them the player has
// chosen and owns (a record of its own).

#include "game/core/mono_singleton.h"
#include "game/things/decor_data.h"

namespace Decor::DataHandling {

// How a look is unlocked: for nothing, or bought once.
NAMED_ENUM(LockType, None = 0, Coins = 1, Ad = 2 /* free as well, and never shown as locked */)

struct ItemThemeChangeData {
  Theme theme = Theme::Default;
  LockType lockType = LockType::None;
  int price = 0;  // coins
  FIELDS(theme, lockType, price)
  Asset<Sprite> buttonImage;  // the thing in this look, small: on the button that chooses it, and as a present
};

// One thing that can look different.
struct DecorDataContainerSO {
  std::string id;                     // keys of the record begin with it
  std::string correspondingGiftName;  // the gift that brings the thing; "" = it is there from the start
  bool needsToBeBuilt = false;        // it belongs to something that is built on the map:
  MapObjectEnum buildableMapObject = MapObjectEnum::DogsRoom;
  RoomType room = RoomType::MainMap;
  std::vector<ItemThemeChangeData> items;
  std::string buttonImages;  // the names of its small pictures, but for the look in which they end
  FIELDS(id, correspondingGiftName, needsToBeBuilt, buildableMapObject, room, items, buttonImages)

  ItemThemeChangeData GetItemThemeChangeData(Theme theme) const;  // an empty one when it has no such look

  // A look that was won and not looked at yet.
  std::string GetNotificationKey(Theme theme) const;
  void AddNotification(Theme theme) const;
  void RemoveNotification(Theme theme) const;
  bool HasNotification(Theme theme) const;
  bool AnyThemeHasNotification() const;

  bool HasCorrespondingGift() const { return !correspondingGiftName.empty(); }
  bool IsLockedByBuilding() const;
  bool IsLockedByRoomProgress() const;
};
using DecorAsset = Table<DecorDataContainerSO>;  // its name is written into the record

struct DecoratableSaveData {
  std::string id, name;
  Theme selectedTheme = Theme::Default;
  std::vector<Theme> unlockedThemes;
  FIELDS(id, name, selectedTheme, unlockedThemes)
};

// A record: its name and all names in it are data, as players have them in their files.
class DecoratablesData {
 public:
  std::vector<DecoratableSaveData> decoratablesData;  // in the order in which things were changed first
  FIELDS(decoratablesData)

  const DecoratableSaveData* GetData(const std::string& id) const;
  void UpdateDecoratableData(const std::string& id, const std::string& name, Theme selectedTheme);  // chosen, and owned from now on
  void UpdateUnlockedDecoratableData(const std::string& id, const std::string& name, Theme theme);  // owned, but not chosen
  bool HasThemeUnlocked(const std::string& id, Theme theme) const;
  Theme GetSelectedTheme(const std::string& id) const;
  void DropUnknownThemes();  // of a record that was damaged, or comes from a newer game

 private:
  DecoratableSaveData* Find(const std::string& id);
};

// The scene's keeper of the record. It is read when somebody first asks, and saved with everything else.
class DecorDataHandler : public MonoSingleton<DecorDataHandler> {
 public:
  static constexpr const char* SAVE_DATA_KEY = "unlocked_decoratables";

  std::vector<DecorAsset> decorList;  // whose looks can be won; none listed: everything that has any
  FIELDS(decorList)
  static inline Signal<> OnNotificationStateChanged;

  void OnCreated() override;
  void OnFirstRun() override { Init(); }

  const DecoratablesData& GetUnlockedDecoratables() { return Init(), unlockedDecoratables_; }
  void UpdateDecoratableData(const DecorAsset& decorData, Theme selectedTheme);
  void UnlockTheme(const DecorAsset& decorData, Theme theme);  // won: a badge leads to it
  bool IsThemeUnlocked(const std::string& id, Theme theme);
  Theme GetSelectedTheme(const std::string& id) { return GetUnlockedDecoratables().GetSelectedTheme(id); }
  const DecorAsset* GetRandomLockedDecor();  // a thing in reach whose first look to buy is not owned yet; or none

 private:
  void Init();
  bool CanBeWon(const DecorDataContainerSO& decor);

  bool initialized_ = false;
  DecoratablesData unlockedDecoratables_;
};

}  // namespace Decor::DataHandling
