#pragma once
// Player: the player's profile, saved as "player_data": coins, everything owned, the map objects with their building state, and
// when each room was last saved.

#include <string>
#include <vector>

#include "game/core/places.h"
#include "game/core/words.h"

// A record: its name and all names in it are data, as players have them in their files.
class Player {
 public:
  struct UnlockedMapObjects {
    MapObjectEnum mapObjectEnum = MapObjectEnum::DogsRoom;
    bool isBuilt = false;
    float buildTimeLeft = 0;  // seconds
    FIELDS(mapObjectEnum, isBuilt, buildTimeLeft)
  };
  struct UnlockedRooms {  // how older profiles kept the list above
    MapObjectEnum roomEnum = MapObjectEnum::DogsRoom;
    bool isBuilt = false;
    float buildTimeLeft = 0;
    FIELDS(roomEnum, isBuilt, buildTimeLeft)
  };

  int money = 0;
  std::string lastDogsSaveDate, lastCatsSaveDate, lastBunniesSaveDate, lastSanctuarySaveDate;
  std::vector<std::string> purchasedItems;
  std::vector<UnlockedRooms> unlockedRooms;
  std::vector<UnlockedMapObjects> unlockedMapObjects;
  bool newPlayer = true;
  FIELDS(money, lastDogsSaveDate, lastCatsSaveDate, lastBunniesSaveDate, lastSanctuarySaveDate, purchasedItems, unlockedRooms,
         unlockedMapObjects, newPlayer)
  FIELD_ALIASES({"lastSaveDate", "lastDogsSaveDate"})

  int GetMoney() const { return money; }
  void IncreaseMoneyBy(int coins);
  void DecreaseMoneyBy(int coins) { money -= coins; }
  void AddPurchasedItem(const std::string& name);
  const std::vector<std::string>& GetPurchasedItems() const { return purchasedItems; }
  void TryTransferringData();  // moves the older list into the newer one
  // Each multiple of 100 coins ever gained is reported once, up to 9900.
  void SendGoldGainedEvent(int total);
  bool IsNewPlayer() const { return newPlayer; }
  void SetNewPlayer(bool isNew) { newPlayer = isNew; }

  void UnlockObject(MapObjectEnum mapObject, float buildTime);  // the first build time stays
  bool WasMapObjectUnlocked(MapObjectEnum mapObject) const;
  void SetBuildTime(MapObjectEnum mapObject, float seconds);
  void SetMapObjectToBuilt(MapObjectEnum mapObject);
  float GetBuildTime(MapObjectEnum mapObject) const;
  bool IsMapObjectBuilt(MapObjectEnum mapObject) const;

  std::string GetSaveDate() const;  // of the active scene
  std::string GetSaveDateByScene(Scenes scene) const;
  void SetSaveDate();  // now, for the active scene; nothing outside rooms and sanctuary

 private:
  const UnlockedMapObjects* Find(MapObjectEnum mapObject) const;
  UnlockedMapObjects* Find(MapObjectEnum mapObject);
};

// How dates are written in records: local time as month/day/year hours:minutes:seconds, whatever the system's language.
std::string SaveDateText(const DateTime& date);
std::optional<DateTime> ParseSaveDate(const std::string& text);
// Whole seconds since a saved date; 0 for an empty or unreadable one, negative when the clock was set back.
int SecondsSince(const std::string& saveDate);
