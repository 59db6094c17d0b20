// How long the longest frame gets when a thing of the room changes its look, beyond an ordinary one: at most 8 ms. Windows have the
// largest pictures, walls the most. Also what a room's pictures take in memory, before and after every thing has shown all its looks.
#include <benchmark/benchmark.h>

#include "engine/draw/texture.h"
#include "game.h"
#include "game/room/decor/decor_controller.h"
#include "game/room/decor/decor_item.h"
#include "game/room/decor/decor_ui_controller.h"

namespace {

using Decor::DecorController;
using Decor::DecorUIController;
using Decor::Theme;

// The main thread's own time: what else runs on the machine is not the game's.
double Now() {
  timespec now{};
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &now);
  return static_cast<double>(now.tv_sec) * 1e3 + static_cast<double>(now.tv_nsec) / 1e6;
}
double Frame() {
  const double start = Now();
  engine::MainLoop::Frame();
  return Now() - start;
}
// Until the thing shows that look, and a little longer: its pictures are loaded beside the game, which takes as long as it takes.
double LongestUntil(Decor::DecorItem& item, Theme theme) {
  double longest = 0;
  for (int after = 0; after < 20; after += item.GetCurrentTheme() == theme) longest = std::max(longest, Frame());
  return longest;
}
double Median(int frames) {
  std::vector<double> all;
  for (int i = 0; i < frames; ++i) all.push_back(Frame());
  std::nth_element(all.begin(), all.begin() + frames / 2, all.end());
  return all[static_cast<std::size_t>(frames) / 2];
}

void ChangeOfALook(benchmark::State& state, const char* id) {
  Game game("DogRoom", true);
  for (const auto& item : DecorController::instance->decorItems)
    if (item->itemData->id == id) DecorUIController::instance->TryToSelectItem(*item);
  Median(240);  // the room's own pictures arrive first
  const auto bytes = [] { return static_cast<double>(engine::Texture::BytesInUse()) / 1e6; };
  state.counters["MB before"] = bytes();
  const Theme themes[] = {Theme::Cash1, Theme::Special1, Theme::Special2, Theme::Default};
  int turn = 0;
  double beyond = 0;
  for (auto _ : state) {
    const double ordinary = Median(9);
    const Theme theme = themes[turn++ % 4];
    DecorUIController::instance->ChangeTheme(theme);
    const double longest = LongestUntil(*DecorUIController::instance->GetSelectedItem(), theme) - ordinary;
    beyond = std::max(beyond, longest);
    state.SetIterationTime(longest / 1000);
  }
  state.counters["longest ms"] = beyond;
  state.counters["MB after"] = bytes();
}
BENCHMARK_CAPTURE(ChangeOfALook, Bed, "dogs-bed")->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(8);
BENCHMARK_CAPTURE(ChangeOfALook, Wall, "dogs-wall")->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(8);
BENCHMARK_CAPTURE(ChangeOfALook, Windows, "dogs-window")->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(8);

}  // namespace
