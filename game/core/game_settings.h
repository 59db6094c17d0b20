#pragma once
// GameSettings: what things cost, how long they take, and how much the mini-games pay. The balance version picks the column of
// every list and one of two fixed sets of reward modifiers.

#include "game/core/purchasable.h"

struct GameSettings {
  std::vector<PetPurchasableInfoSO> pets;
  std::vector<MapObjectPurchasableInfoSO> rooms, activityObjects;
  FIELDS(pets, rooms, activityObjects)

  static float GetRunnerRewardModifier() { return Modifier(0.7f); }
  static float GetMatch2RewardModifier() { return Modifier(0.91f); }
  static float GetBubbleShooterRewardModifier() { return Modifier(1.29f); }
  static float GetTrashPandaRewardModifier() { return Modifier(1.17f); }
  static float GetFindBunniesRewardModifier() { return Modifier(2.59f); }
  static float GetJumperRewardModifier() { return Modifier(3.0f); }

 private:
  static float Modifier(float inOtherVersions);
};
