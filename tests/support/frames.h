/*
 * Steps the engine's stages by hand, a sixtieth of a second each frame, and gives tests a finger
 * to press, move and lift. Each test starts with a reset clock and ends its objects before the
 * Stop moment runs.
 */
#pragma once
// Frames: runs whole frames without the program around them. What a test creates lives as in a scene.

#include <gtest/gtest.h>

#include "engine/base/clock.h"
#include "engine/input/inject.h"
#include "engine/play/stage_list.h"
#include "engine/scene/core.h"

namespace engine {

class Frames : public testing::Test {
 protected:
  void SetUp() override { Clock::Reset(); }
  void TearDown() override {
    SceneCore::EndAll();
    StageList::Run(Moment::Stop);
  }
  void Run(int frames = 1) {
    while (frames-- > 0) {
      Clock::NextFrame(1.0 / 60);
      // Stages run in the order of their enum, without Draw, so nothing is painted.
      for (int stage = 0; stage < static_cast<int>(Stage::Count); ++stage)
        if (static_cast<Stage>(stage) != Stage::Draw) StageList::Run(static_cast<Stage>(stage));
    }
  }
  void Press(Vec2 at, int finger = 0) { InjectPointer(finger, at, true), Run(); }
  void Move(Vec2 to, int finger = 0) { Press(to, finger); }
  void Lift(Vec2 at, int finger = 0) { InjectPointer(finger, at, false), Run(); }
  void Tap(Vec2 at) { Press(at), Lift(at); }
  // With 10 frames each move goes a tenth of the way; press and lift take a frame each, 12 in all.
  void Drag(Vec2 from, Vec2 to, int frames = 10) {
    Press(from);
    for (int i = 1; i <= frames; ++i) Move(from + (to - from) * (static_cast<float>(i) / static_cast<float>(frames)));
    Lift(to);
  }
};

}  // namespace engine
