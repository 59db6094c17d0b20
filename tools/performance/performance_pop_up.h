#pragma once
// PerformancePopUp: what a frame costs and how much memory is used, in two lines over the game.

#include "engine/engine.h"

namespace Quillon::PerformanceMonitor {

class PerformancePopUp : public engine::Component {
 public:
  engine::Ref<engine::Text> frameData, memoryData;
  FIELDS(frameData, memoryData)

  void OnFrame() override;

 private:
  float untilNext = 0;
  int frames = 0;
  float passed = 0;
};

}  // namespace Quillon::PerformanceMonitor
