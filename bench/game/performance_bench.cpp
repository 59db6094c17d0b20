// What the developers' performance pop-up adds to a frame, painting aside: at most 0.1 ms, also with its graphs open.
#include <benchmark/benchmark.h>

#include "game.h"
#include "tools/performance/performance_pop_up.h"

namespace {

void Popup(benchmark::State& state) {
  Game game("Playground", true);
  const int look = static_cast<int>(state.range(0));  // none, collapsed, expanded
  if (look > 0) {
    engine::Object& made = *engine::Templates::Make("performance/pop-up");
    made.SetActive(true);
    engine::MainLoop::Frame();
    if (look > 1) made.GetInChildren<Quillon::PerformanceMonitor::PerformancePopUp>()->ExpandCollapse();
  }
  for (int i = 0; i < 300; ++i) engine::MainLoop::Frame();
  for (auto _ : state) engine::MainLoop::Frame();
}
BENCHMARK(Popup)->DenseRange(0, 2)->Unit(benchmark::kMillisecond)->Iterations(3000);

}  // namespace
