#pragma once
// What content says of a level of BubbleShooter: the fruits it asks for, the balls it gives, and what hangs where. A layout doesn't fix
// its fruits: each place serves a goal of the level, so levels with other goals can share it.

#include "game/core/words.h"

namespace MiniGames::BubbleShooter {

NAMED_ENUM(TargetType, Watermelon = 0, Orange = 1, Kiwi = 2, PassionFruit = 3, Pineapple = 4, Apple = 5, Peach = 6, Pomegranate = 7)

// A kind of fruit.
struct Goal {
  Asset<Sprite> thumbnail, hit, splash, shadow;  // as it hangs, as it flies away, its juice
  Vec2 shadowPos{0, 0};
  float shadowScale = 1;
  TargetType targetType = TargetType::Watermelon;
  FIELDS(thumbnail, hit, splash, shadow, shadowPos, shadowScale, targetType)
};
struct GoalInfo {
  Table<Goal> goal;
  int amount = 0;
  FIELDS(NEEDED(goal), amount)
};

struct Level {
  NAMED_ENUM_IN_CLASS(Difficulty, Easy = 0, Medium = 1, Hard = 2)
  int ballsAmount = 0;
  std::vector<GoalInfo> goals;  // each kind once
  TemplateName layout, background;
  bool canSpawnPowerUps = false;
  Difficulty difficulty = Difficulty::Easy;
  FIELDS(ballsAmount, NEEDED(goals), layout, background, canSpawnPowerUps, difficulty)
};

}  // namespace MiniGames::BubbleShooter
