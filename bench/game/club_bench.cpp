// Aims: from the game's start to "all of the club's tabs are ready", with the service that the game brings along, 1 s at most; the club
// then never holds up a frame for 8 ms.
#include <benchmark/benchmark.h>

#include <thread>

#include "game.h"
#include "kit/club/club_host.h"
#include "kit/club/subscription_root.h"

namespace {

using Root = Quillon::Subscription::SubscriptionRoot;
using Tab = Quillon::Subscription::ContentTabType;
using Clock = std::chrono::steady_clock;
using Milliseconds = std::chrono::duration<double, std::milli>;

bool AreAllTabsReady() { return Root::TabReady(Tab::Profile) && Root::TabReady(Tab::Games) && Root::TabReady(Tab::QuillClub); }

// As on a fresh machine, with its frames as far apart as a screen shows them. The argument: 1 = the second start, with everything in place.
void ClubGetsReady(benchmark::State& state) {
  engine::Log::SetQuiet(true);
  const auto data = std::filesystem::temp_directory_path() / "pets-club-bench";
  double longest = 0;
  for (auto _ : state) {
    if (state.range(0) == 0) std::filesystem::remove_all(data), std::filesystem::remove_all(data.string() + "-service");
    const auto start = Clock::now();
    engine::MainLoop::Start({.headless = true, .draw = false, .scene = "DogRoom", .data = data, .content = PETS_CONTENT});
    while (!AreAllTabsReady() && Clock::now() - start < std::chrono::seconds(20)) {
      const auto frame = Clock::now();
      engine::MainLoop::Frame();
      longest = std::max(longest, Milliseconds(Clock::now() - frame).count());
      if (std::getenv("X")) std::fprintf(stderr, "%.1f ", Milliseconds(Clock::now() - frame).count());
      std::this_thread::sleep_until(frame + std::chrono::microseconds(16667));
    }
    state.SetIterationTime(std::chrono::duration<double>(Clock::now() - start).count());
    engine::MainLoop::Stop();
  }
  state.counters["longest frame, ms"] = longest;
}
BENCHMARK(ClubGetsReady)->Arg(0)->Arg(1)->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(5);

}  // namespace
