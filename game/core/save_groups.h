#pragma once
// The record groups of a full save. DataHandler writes them in the order given here; the owner of a group registers how it is
// saved and core never learns what a shelf or a garden is.

#include <functional>
#include <map>
#include <vector>

#include "engine/base/question.h"

enum class SaveGroup {
  BeforePets,  // what must be settled before any record is built: coins on their way, pets that lie down
  SanctuaryPets,
  RoomPets,
  Player,
  Shelf,
  GiftBoxes,
  Stats,
  Trash,
  Decor,
  HolidayCards,
  Confetti,
  ChocolateEggs,
  MapItems,
  Sanctuary,
};

class SaveGroups {
 public:
  // Saved with every full save for as long as the owner lives.
  static void Add(engine::Tracked& owner, SaveGroup group, std::function<void()> save) {
    groups[group].push_back({&owner, std::move(save)});
  }
  static void SaveAll();

 private:
  struct Entry {
    engine::Ref<engine::Tracked> owner;
    std::function<void()> save;
  };
  static inline std::map<SaveGroup, std::vector<Entry>> groups;
};

// Coins that the player has earned but not got yet: they lie on the floor or fly to the counter. A record counts them, as it may be
// the last one.
struct EarnedCoins {
  static inline engine::Question<int()> onTheirWay;
};
