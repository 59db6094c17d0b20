#pragma once
// A frame as a slow tablet counts it: without a window the program itself steps evenly.

#include "engine/base/clock.h"
#include "engine/base/stage_list.h"
#include "engine/base/time.h"

inline void LongFrame(double seconds) {
  using namespace engine;
  Clock::NextFrame(seconds);
  for (int i = 0; i < static_cast<int>(Stage::Count); ++i) {
    const auto stage = static_cast<Stage>(i);
    double& left = StageList::untilPhysics;
    if (stage == Stage::Physics)
      for (left += Time::Delta(); left >= Time::kPhysicsStep; left -= Time::kPhysicsStep) StageList::Run(stage);
    else if (stage != Stage::Draw) StageList::Run(stage);
  }
}
