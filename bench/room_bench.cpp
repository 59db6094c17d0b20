// What a busy room costs per frame beside its drawing: tap and trigger areas, balls, walkers.

#include <benchmark/benchmark.h>

#include "engine/engine.h"

using namespace engine;

namespace {

// 300 colliders, 100 of them triggers that pets carry about.
void Colliders(benchmark::State& state) {
  // The fixed seed gives the same places in each run, so that results can be compared.
  MainLoop::Start({.headless = true, .draw = false, .seed = 1, .content = "/nowhere"});
  std::vector<Object*> pets;
  for (int i = 0; i < 300; ++i) {
    Object& object = Object::Create("thing");
    object.SetPosition({Random::Range(-20.0f, 20.0f), 0, Random::Range(0.0f, 8.0f)});
    object.Add<Collider>().trigger = i % 3 == 0;
    if (i % 3 == 0) pets.push_back(&object);
  }
  for (auto _ : state) {
    // Every trigger moves in each frame, but so little that the room stays much the same: 1,000
    // frames make one unit.
    for (Object* pet : pets) pet->SetPosition(pet->Position() + Vec3(0.001f, 0, 0));
    MainLoop::Frame();
  }
  MainLoop::Stop();
}
BENCHMARK(Colliders)->Unit(benchmark::kMicrosecond);

void Balls(benchmark::State& state) {
  MainLoop::Start({.headless = true, .draw = false, .seed = 1, .content = "/nowhere"});
  Object& floor = Object::Create("floor");
  // With a height of 1 around y = -0.5, the top of the floor lies at 0.
  floor.SetPosition({0, -0.5f, 0});
  floor.Add<Collider>().size = {60, 1, 30};
  std::vector<Body*> balls;
  for (int i = 0; i < 20; ++i) {
    Object& object = Object::Create("ball");
    // Four layers of five balls, at heights 1 to 4, that fall at the start.
    object.SetPosition({i % 5, 1 + i / 5, 0});
    object.Add<Collider>().shape = Collider::Shape::Sphere;
    balls.push_back(&object.Add<Body>());
  }
  for (auto _ : state) {
    // A push upwards every 120 frames, with a little to the side, keeps the balls from lying still
    // for the whole run.
    if (Time::Frame() % 120 == 0)
      for (Body* ball : balls) ball->Push({Random::Range(-1.0f, 1.0f), 4, 0});
    MainLoop::Frame();
  }
  MainLoop::Stop();
}
BENCHMARK(Balls)->Unit(benchmark::kMicrosecond);

// 12 walkers among 25 obstacles, each with a new target now and then.
void Walkers(benchmark::State& state) {
  MainLoop::Start({.headless = true, .draw = false, .seed = 1, .content = "/nowhere"});
  Object& floor = Object::Create("floor");
  auto& surface = floor.Add<WalkSurface>();
  surface.size = {40, 8};
  // Comes after the size is set; obstacles and walkers are added to the finished surface.
  surface.Rebuild();
  const auto somewhere = [] { return Vec3(Random::Range(-20.0f, 20.0f), 0, Random::Range(-4.0f, 4.0f)); };
  for (int i = 0; i < 25; ++i) {
    Object& object = Object::Create("thing");
    object.SetPosition(somewhere());
    // 12 of the 25, those with odd numbers, get a radius of 0.5, the other 13 get 0.
    object.Add<WalkObstacle>().radius = i % 2 ? 0.5f : 0;
  }
  std::vector<WalkAgent*> walkers;
  for (int i = 0; i < 12; ++i) {
    Object& object = Object::Create("walker");
    object.SetPosition(somewhere());
    walkers.push_back(&object.Add<WalkAgent>());
  }
  for (auto _ : state) {
    // About one chance in a hundred per walker and frame: with 12 walkers, a new target is set
    // roughly every eighth frame, so the search for ways is spread over the run.
    for (WalkAgent* walker : walkers)
      if (Random::Range(0, 100) == 0) walker->SetDestination(somewhere());
    MainLoop::Frame();
  }
  MainLoop::Stop();
}
BENCHMARK(Walkers)->Unit(benchmark::kMicrosecond);

}  // namespace
