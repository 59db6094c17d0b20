// Drawing a room: 200 things of 12 drawings strewn about. `calls` is what goes to the graphics card.

#include <benchmark/benchmark.h>

#include "engine/draw/frame.h"
#include "engine/draw/recording.h"
#include "engine/engine.h"

using namespace engine;

namespace {

Asset<Sprite> Square() {
  const std::vector<std::uint8_t> pixels(64 * 64 * 4, 255);
  auto sprite = std::make_shared<Sprite>();
  sprite->texture = Texture::FromPixels(64, 64, pixels.data());
  sprite->uv = {{0, 0}, {1, 1}}, sprite->size = {64, 64};
  return Asset<Sprite>(sprite);
}

// The processor's part; with `painted` also what the driver does on this thread.
void Room(benchmark::State& state) {
  MainLoop::Start({.headless = true, .paintAll = state.range(0) != 0, .seed = 1, .content = "/nowhere"});
  Object& camera = Object::Create("camera");
  camera.SetPosition({0, 0, -20});
  camera.Add<Camera>();
  std::vector<Asset<Sprite>> drawings;
  for (int i = 0; i < 12; ++i) drawings.push_back(Square());
  for (int i = 0; i < 200; ++i) {
    Object& thing = Object::Create("thing");
    thing.SetPosition({Random::Range(-12.0f, 12.0f), Random::Range(-7.0f, 7.0f), Random::Range(0.0f, 4.0f)});
    thing.Add<SpriteRenderer>().sprite = Random::Pick(drawings);
  }
  for (auto _ : state) MainLoop::Frame();
  const auto& commands = BeginScreen({{0, 0}, {1, 1}}).state().commands;
  state.counters["calls"] = double(std::count_if(commands.begin(), commands.end(), [](auto& c) { return c.count > 0; }));
  MainLoop::Stop();
}
BENCHMARK(Room)->Arg(0)->Arg(1)->ArgName("painted")->Unit(benchmark::kMicrosecond);

}  // namespace
