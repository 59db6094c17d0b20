// What the three pets' rigs cost when a game starts, and a hundred pets with 40 joints that play on three tracks each: advance, pose
// and fill their batches.

#include <benchmark/benchmark.h>

#include "allocations.h"
#include "engine/base/files.h"
#include "engine/draw/recording.h"
#include "engine/engine.h"
#include "engine/skeleton/drawing.h"
#include "engine/skeleton/pose.h"

using namespace engine;

namespace {

constexpr int kPets = 100;

// All pets share one set of read-only data; the pose and the running animations are each pet's
// own.
struct Pet {
  Skeleton skeleton;
  AnimationState state;
  explicit Pet(const std::shared_ptr<const SkeletonData>& data) : skeleton(data), state(data) {}
};

void LoadRigs(benchmark::State& run) {
  Files::SetFolders({}, {});
  for (auto _ : run)
    for (const char* pet : {"dog", "cat", "bunny"}) benchmark::DoNotOptimize(SkeletonData::Load(pet));
}
BENCHMARK(LoadRigs)->Unit(benchmark::kMillisecond);

void Pets(benchmark::State& run) {
  Files::SetFolders({}, {});
  const auto data = SkeletonData::Load("dog");
  // Without the rig there is nothing to measure, and the skeletons below need its data.
  if (!data) return run.SkipWithError("there is no dog");
  std::vector<std::unique_ptr<Pet>> pets;
  for (int i = 0; i < kPets; ++i) {
    Pet& pet = *pets.emplace_back(std::make_unique<Pet>(data));
    // Half of the pets are retrievers that walk, the other half dalmatians that eat, so two skins
    // and two movements are mixed.
    pet.skeleton.SetSkin(i % 2 ? "retrieverChild" : "dalmatianChild");
    pet.state.Set(0, i % 2 ? "adult00walk1" : "adult00careActivityEatSecond", true);
    pet.state.Set(1, "adult01sleepyEyes", true);
    pet.state.Set(6, "06age", true)->alpha = 0.5f;
    // Sets the pets apart in time, the last by 99 x 0.037 = 3.66 seconds, so they don't all stand
    // at the same point of an animation.
    pet.state.Advance(0.037f * i);
  }
  DrawList list;
  // The order matters: the tracks move on, then set the joints, and only then is the skeleton
  // drawn from them.
  const auto frame = [&] {
    list.state().Begin({1920, 1080});
    list.state().SetView(glm::orthoLH_NO(-10.0f, 10.0f, -1.0f, 10.0f, -1.0f, 1.0f), 0.01f, 0);
    for (auto& pet : pets) {
      pet->state.Advance(1 / 60.0f);
      pet->state.Apply(pet->skeleton);
      DrawSkeleton(pet->skeleton, list, {});
    }
  };
  for (int i = 0; i < 300; ++i) frame();  // by then all memory that is kept is there
  // Read after the warm-up. The counter is the sum over all timed frames, not an average, so even
  // a single allocation shows.
  const long before = Allocations();
  for (auto _ : run) frame();
  run.counters["allocations"] = static_cast<double>(Allocations() - before);
  run.counters["joints"] = static_cast<double>(data->BoneNames().size());
}
BENCHMARK(Pets)->Unit(benchmark::kMillisecond);

}  // namespace
