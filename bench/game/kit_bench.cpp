// Aim: everything that runs beside the game costs less than 0.05 ms a frame, also while a player is busy and a server takes the events.
#include <benchmark/benchmark.h>

#include "../allocations.h"
#include "game.h"
#include "kit/analytics/quill_pulse_events_manager.h"
#include "kit/analytics/quill_pulse_wrapper.h"
#include "kit/core/kit_settings.h"
#include "service/server.h"

namespace {

using Quillon::QuillPulsePackage::QuillPulseWrapper;

const std::filesystem::path folder = std::filesystem::temp_directory_path() / "pets-kit-bench";

// What every scene has of the kit, and nothing else; an empty scene to compare it with.
void WriteScenes() {
  engine::Files::Write(folder / "content/scenes/empty.json", R"({ "objects": [ { "name": "Nothing" } ] })");
  engine::Files::Write(folder / "content/scenes/kit.json", R"({ "objects": [
      { "name": "Kit", "components": { "Quillon": {} } }, { "name": "Tools", "components": { "QuillTools": {} } },
      { "name": "Analytics", "components": { "QuillPulseWrapper": {} } }, { "name": "App Analytics", "components": { "FirebaseWrapper": {} } },
      { "name": "Attribution", "components": { "SingularWrapper": {} } }, { "name": "Frame Rate", "components": { "SceneFPSTracker": {} } },
      { "name": "Links", "components": { "DeepLinkingManager": {} } }, { "name": "Last Link", "components": { "DeepLinkManager": {} } },
      { "name": "Quillon", "components": { "QuillAds": {} } }, { "name": "Test Ads", "components": { "TestAdsController": {} } } ] })");
  engine::Files::Write(folder / "content/app_config.android", R"({"info":{"country":"LV"},"settings":{}})");
}

// The argument: 0 = an empty scene, 1 = the kit without a network, 2 = with a server, and an event every two seconds.
void FrameOfTheKit(benchmark::State& state) {
  engine::Log::SetQuiet(true);
  std::filesystem::remove_all(folder);
  WriteScenes();
  const bool isReported = state.range(0) == 2;
  service::Server server(0, folder / "service");
  Quillon::KitSettings::Set({.bundle_id = "x", .analytics_url = isReported ? server.Address() : ""});
  engine::MainLoop::Start(
      {.headless = true, .draw = false, .scene = state.range(0) ? "kit" : "empty", .data = folder / "data", .content = folder / "content"});
  for (int i = 0; i < 1200 || (isReported && !QuillPulseWrapper::IsInitialized()); ++i) engine::MainLoop::Frame();
  int frame = 0;
  const long before = Allocations();
  for (auto _ : state) {
    if (isReported && ++frame % 120 == 0)
      QuillPulseEventsManager::SendCustomEvent("Player Behavior", "Mini Games", "Match2", "play_times", frame);
    engine::MainLoop::Frame();
  }
  state.counters["allocations"] = benchmark::Counter(static_cast<double>(Allocations() - before), benchmark::Counter::kAvgIterations);
  engine::MainLoop::Stop();
}
BENCHMARK(FrameOfTheKit)->Arg(0)->Arg(1)->Arg(2)->Unit(benchmark::kMicrosecond)->Iterations(60 * 60 * 60);  // an hour of play

}  // namespace
