#pragma once
// WalkProgress: whether somebody who walks gets on. Who is held up grows a little thinner with every frame, and in the end ignores the
// others: a crowd in a doorway dissolves by itself. Each walk begins with a new one.

#include "game/core/words.h"

struct WalkProgress {
  static constexpr float STUCK_TIMER = 0.3f, STUCK_DISTANCE_MAGNITUDE = 0.01f;

  bool isStuck = false;            // at the last look
  bool gotStuck = false;           // at any
  int stuckCount = 0;              // looks that found it stuck
  float currentStuckTime = 0;      // since the last look
  Vec3 lastPos = Vec3(kInfinity);  // so the first one finds nobody stuck

  // Every frame of the walk. Tells how far it came since the last look, when it is time for another.
  std::optional<float> Follow(engine::WalkAgent& agent, Vec3 position);
};
