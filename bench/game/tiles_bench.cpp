// 64 tiles of Match2 that burst at once: a frame takes at most 1.5 ms, without drawing.
#include <benchmark/benchmark.h>

#include "game.h"
#include "game/minigames/match2/level_manager.h"
#include "game/minigames/match2/tile.h"

namespace {

void TilesThatBurst(benchmark::State& state) {
  Game game("Match2");
  for (int i = 0; i < 120; ++i) engine::MainLoop::Frame();
  std::vector<engine::Ref<Match2::Tile>> board;
  double longest = 0;
  for (auto _ : state) {
    state.PauseTiming();
    // Fills a square of 8 x 8 with seven kinds in turn: tile 0 is Item1, tile 6 Item7, tile 7
    // Item1 again.
    for (int i = 0; i < 64; ++i) {
      engine::Object* made = engine::Templates::Make("match2/Item" + std::to_string(1 + i % 7));
      made->SetPosition({i % 8, i / 8, 0});
      board.push_back(made->Get<Match2::Tile>());
    }
    // Still untimed, so the tiles' first frame doesn't count as part of the burst.
    engine::MainLoop::Frame();
    state.ResumeTiming();
    for (int i = 0; i < 60; ++i) {
      // The benchmark's own time covers all 60 frames of a round, so each frame is also timed
      // singly. The first includes the calls of Destroy.
      const auto start = std::chrono::steady_clock::now();
      if (i == 0)
        for (auto& tile : board) tile->Destroy();
      engine::MainLoop::Frame();
      longest = std::max(longest, std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count());
    }
    // Lets the rest of the burst run out untimed before the next board is made.
    state.PauseTiming();
    board.clear();
    for (int i = 0; i < 60; ++i) engine::MainLoop::Frame();
    state.ResumeTiming();
  }
  state.counters["longest frame, ms"] = longest;
}
BENCHMARK(TilesThatBurst)->Unit(benchmark::kMillisecond)->Iterations(10);

}  // namespace
