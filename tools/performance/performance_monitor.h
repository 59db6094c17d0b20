#pragma once
// PerformanceMonitor: how long each frame took, as a strip of bars that runs through the picture's corner. Put it into a scene while you
// look for a stutter: the overlay makes itself and stays for the rest of the program. A touch in the upper left corner hides and shows it,
// so it stands in no scene that players see.

#include "engine/engine.h"

// A bar for each of the latest frames, the newest to the right.
class FrameTimeBars : public engine::Graphic {
 public:
  MORE_FIELDS(Graphic)
  void Start(int count) { heights.assign(static_cast<std::size_t>(std::max(count, 1)), 0); }
  void Add(float part);  // of the full height
  void Build(engine::DrawList& list) override;

 private:
  std::vector<float> heights;
};

class PerformanceMonitor : public engine::Component {
 public:
  float maxDeltaTime = 0.1f;  // seconds that fill a bar
  float fpsUpdateRate = 1;    // per second
  int maxMsCount = 300;       // bars
  FIELDS(maxDeltaTime, fpsUpdateRate, maxMsCount)

  void OnFirstRun() override;
  void OnFrame() override;

 private:
  void CreateCanvas();
  void CalculateFps();
  void CheckToTurnOffOnGraph();

  static inline engine::Ref<PerformanceMonitor> first;
  engine::Ref<FrameTimeBars> bars;
  engine::Ref<engine::Text> label;
  float fps = 0, deltaTime = 0;
  int frameCount = 0;
};
