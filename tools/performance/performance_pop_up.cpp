#include "tools/performance/performance_pop_up.h"

#include "kit/core/quill_tools.h"

namespace Quillon::PerformanceMonitor {

// Read by people: a few times a second will do, and costs the frames nothing.
void PerformancePopUp::OnFrame() {
  constexpr float kEvery = 0.25f;
  ++frames;
  passed += engine::Time::RealDelta();
  untilNext -= engine::Time::UnscaledDelta();
  if (untilNext > 0) return;
  const int used = QuillTools::GetCurrentlyUsedMemory(), total = QuillTools::GetTotalAvailableMemory();
  frameData->Set(engine::Format("FPS: {0:0}", passed > 0 ? static_cast<float>(frames) / passed : 0));
  memoryData->Set(engine::Format("Memory: {0} MB / {1} MB ({2:0.0} %)", used, total,
                                 total > 0 ? 100.f * static_cast<float>(used) / static_cast<float>(total) : 0));
  untilNext = kEvery, frames = 0, passed = 0;
}

REGISTER_COMPONENT(PerformancePopUp);

}  // namespace Quillon::PerformanceMonitor
