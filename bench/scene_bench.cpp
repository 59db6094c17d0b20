// Aims: 1,000 running tweens 0.1 ms a frame; 10,000 components without a frame step nothing that can be
// measured; a scene of 2,000 objects loads in 100 ms.
#include <benchmark/benchmark.h>

#include <filesystem>

#include "engine/engine.h"

using namespace engine;

namespace {

// A component that overrides nothing but OnCreated, so it has no step of its own in a frame. Its
// fields are listed so that a scene file can fill them, as the large scene below does.
class Idle : public Component {
 public:
  float speed = 1;
  std::string word;
  Ref<Object> friendly;
  FIELDS(speed, word, friendly)
  void OnCreated() override { ++created; }
  static inline int created = 0;
};
REGISTER_COMPONENT(Idle);

// Holds the main loop for the length of one benchmark. The folder is declared last but is still
// set before the constructor's body runs, which writes the empty scene before the loop starts with
// it. At the end the loop stops before the folder goes.
struct Running {
  Running() {
    Files::Write(folder / "scenes/empty.json", R"({ "objects": [] })");
    MainLoop::Start({.headless = true, .draw = false, .scene = "empty", .data = folder, .content = folder});
  }
  ~Running() {
    MainLoop::Stop();
    std::filesystem::remove_all(folder);
  }
  const std::filesystem::path folder = std::filesystem::temp_directory_path() / "pets-bench";
};

void EmptyFrame(benchmark::State& state) {
  Running program;
  for (auto _ : state) MainLoop::Frame();
}
BENCHMARK(EmptyFrame)->Unit(benchmark::kMicrosecond);

// To be read against EmptyFrame: the difference is what the idle components cost.
void FrameWith10000IdleComponents(benchmark::State& state) {
  Running program;
  for (int i = 0; i < 10000; ++i) Object::Create("idle").Add<Idle>();
  for (auto _ : state) MainLoop::Frame();
}
BENCHMARK(FrameWith10000IdleComponents)->Unit(benchmark::kMicrosecond);

void FrameWith1000Tweens(benchmark::State& state) {
  Running program;
  // A tween lasts one second; ping-pong keeps all of them running however long the benchmark
  // takes.
  for (int i = 0; i < 1000; ++i)
    Tweens::MoveLocal(Object::Create("ball"), {1, 2, 3}, 1).SetEase(Ease::InOutQuad).SetPingPong();
  for (auto _ : state) MainLoop::Frame();
}
BENCHMARK(FrameWith1000Tweens)->Unit(benchmark::kMicrosecond);

void PauseOf100ObjectsAmong1000Tweens(benchmark::State& state) {
  Running program;
  for (int i = 0; i < 1000; ++i) Tweens::MoveLocal(Object::Create("ball"), {1, 2, 3}, 1).SetPingPong();
  // Fetched outside the timed loop, so only the pauses count. The time told is for 100 of them.
  const auto balls = Scenes::Active().Roots();
  for (auto _ : state)
    for (int i = 0; i < 100; ++i) Tweens::Pause(*balls[static_cast<std::size_t>(i)]);
}
BENCHMARK(PauseOf100ObjectsAmong1000Tweens)->Unit(benchmark::kMicrosecond);

void ChangeToASceneOf2000Objects(benchmark::State& state) {
  Running program;
  std::string objects;
  // Each round adds four objects, shelf, box, lid and doll, which makes 2,000. "friendly" names
  // the lid by its path below the shelf.
  for (int i = 0; i < 500; ++i)
    objects += R"({ "name": "shelf", "position": [1, 2, 3], "components": { "Idle": { "speed": 3, "word": "ball", "friendly": "box/lid" } },
        "children": [ { "name": "box", "children": [ { "name": "lid", "components": { "SpriteRenderer": { "order": 3, "flipX": true } } } ] },
                      { "name": "doll", "euler": [0, 0, 30], "components": { "Idle": { "word": "doll" }, "Collider": { "radius": 2 } } } ] },)";
  // Every shelf ends with a comma, which JSON forbids after the last element, so a plain object
  // closes the list.
  Files::Write(program.folder / "scenes/big.json", R"({ "objects": [)" + objects + R"({ "name": "last" } ] })");
  for (auto _ : state) {
    Scenes::Load("big");
    MainLoop::Frame();
  }
  // Counts components, not objects: each shelf with its children names four in the file, two Idle,
  // a SpriteRenderer and a Collider.
  state.counters["objects"] = static_cast<double>(Scenes::Active().GetAll<Component>(true).size());
}
BENCHMARK(ChangeToASceneOf2000Objects)->Unit(benchmark::kMillisecond);

}  // namespace
