#pragma once
// RoomContract: what the core asks of the room that is played. The floors above answer.

#include <string>
#include <utility>

#include "engine/base/question.h"

struct RoomContract {
  // Breed name and skin of the pet that was chosen for a mini-game; asked whenever a room is left.
  static inline engine::Question<std::pair<std::string, std::string>()> getMiniGamePetNameAndSkin;
  // The current room's experience, with a coin gift box worth it or without. Nobody answers where the scene has no progress.
  static inline engine::Question<void(int value, bool giveCoinGiftBox)> addXp;
  static inline engine::Question<int()> getCurrentLevel;
  static inline engine::Question<void(int level)> setLevel;  // for developers
  static inline engine::Signal<> onUnboxAvailableGifts;   // for developers

  // A scene's managers begin: registries of pets and activities start anew, before any of them is created.
  static inline engine::Signal<> onPrepareRegistries;
  // The scene is being left: its registry of activities is emptied.
  static inline engine::Signal<> onClearActions;
  // The player has come to another place than before: per-visit counters start again.
  static inline engine::Signal<> onOtherPlace;
  // Coins were gained or spent: whoever shows what can be bought looks again.
  static inline engine::Signal<> onBalanceChanged;
  // The start screen opened: pets drop what they do.
  static inline engine::Signal<> onResetActions;
  // The player is back from the start screen: what waited for him may show itself.
  static inline engine::Signal<> onResumed;
};
