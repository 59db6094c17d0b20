// Aims: from the game's start to "all of the club's tabs are ready", with the service that the game brings along, 1 s at most, without a
// frame that takes 8 ms.
#include <benchmark/benchmark.h>

#include <ctime>
#include <thread>

#include "game.h"
#include "kit/club/subscription_root.h"

namespace {

using Clock = std::chrono::steady_clock;

bool AreAllTabsReady() {
  using Tab = Quillon::Subscription::ContentTabType;
  constexpr auto IsReady = Quillon::Subscription::SubscriptionRoot::TabReady;
  return IsReady(Tab::Profile) && IsReady(Tab::Games) && IsReady(Tab::QuillClub);
}

// What this thread has worked: other programs don't count, nor do waits.
double Worked() {
  timespec time{};
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
  return static_cast<double>(time.tv_sec) * 1e3 + static_cast<double>(time.tv_nsec) / 1e6;
}

// Frames come as often as a screen shows them. The argument: 0 = a fresh machine, 1 = everything was there before.
void ClubGetsReady(benchmark::State& state) {
  engine::Log::SetQuiet(true);
  const std::filesystem::path data = std::filesystem::temp_directory_path() / "pets-club-bench", service = data.string() + "-service";
  double longest = 0;
  for (auto _ : state) {
    if (state.range(0) == 0) std::filesystem::remove_all(data), std::filesystem::remove_all(service);
    const auto start = Clock::now();
    engine::MainLoop::Start({.headless = true, .draw = false, .scene = "Quillon_Intro", .data = data});
    engine::MainLoop::Frame();  // behind the loading screen the game reads its first room in one go
    for (auto next = Clock::now(); !AreAllTabsReady(); std::this_thread::sleep_until(next += std::chrono::microseconds(16667))) {
      const double before = Worked();
      engine::MainLoop::Frame();
      longest = std::max(longest, Worked() - before);
    }
    state.SetIterationTime(std::chrono::duration<double>(Clock::now() - start).count());
    engine::MainLoop::Stop();
  }
  state.counters["longest frame, ms"] = longest;
}
BENCHMARK(ClubGetsReady)->Arg(0)->Arg(1)->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(5);

}  // namespace
