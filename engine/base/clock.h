#pragma once
// Clock: what moves Time on. Only the frame loop and tests use it.

namespace engine {

struct Clock {
  // Begins the next frame; `realSeconds` have passed since the last one (Time cuts them to its longest frame).
  static void NextFrame(double realSeconds);
  static void Reset();  // frame 0, time 0, scale 1
};

}  // namespace engine
