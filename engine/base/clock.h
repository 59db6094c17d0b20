#pragma once
// Clock: what moves Time on. Only the frame loop and tests use it.

namespace engine {

struct Clock {
  // Begins the next frame; `realSeconds` have passed since the last one (Time cuts them to its longest frame).
  static void NextFrame(double realSeconds);
  static void Reset();  // frame 0, time 0, scale 1
  // The wall clock shows this moment now and goes on with game time, so that a run can be repeated. Until the next Reset.
  static void SetDate(double secondsSince1970);
};

}  // namespace engine
