#pragma once
// DoubleCoinsController: the bar with the coins of a win. It has room for an offer to double them, which the game never makes, so the
// bar keeps its plain layout.

#include "game/core/words.h"

class DoubleCoinsController : public Component {
 public:
  Ref<Object> coinsContainer, coinsBar, buttonGO;
  Vec3 coinsContainerDefaultPos{0, 0, 0};
  float coinsBarDefaultXPos = 196.361f, coinsBarDefaultWidth = 759.482f;
  FIELDS(coinsContainer, coinsBar, buttonGO, coinsContainerDefaultPos, coinsBarDefaultXPos, coinsBarDefaultWidth)
  int currentReward = 0;

  void OnCreated() override { Initialize(); }
  void Initialize() { SetToDefaultBar(); }
  void SetToDefaultBar();
  void SetCurrentReward(int rewardAmount) { currentReward = rewardAmount; }
};
