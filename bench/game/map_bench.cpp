// Aim: a frame of the whole village costs 1 ms without drawing, 2 ms at most: everything is built, and all 23 pets are out, riding and
// strolling as they like for a minute.
#include <benchmark/benchmark.h>

#include "game.h"
#include "game/core/club_gate.h"
#include "game/core/session/scenes_management.h"
#include "game/world/map/map_manager.h"
#include "game/world/map/map_pet_behaviour.h"
#include "village.h"

namespace {

void Play(float seconds) {
  for (int i = 0; i < static_cast<int>(seconds * 60); ++i) engine::MainLoop::Frame();
}

void FinishTheVillage() {
  OwnTheVillage();
  ScenesManagement::instance->LoadScene(Scenes::MainMap, false);
  Play(2);
}

void FrameOfTheVillage(benchmark::State& state) {
  Game game("MainMap");
  Play(2);
  ClubGate::onPlayButtonClicked();
  Play(2);
  FinishTheVillage();
  const auto pets = MapManager::instance->GetActivePetsList();
  std::set<PetTypes::State> seen;
  for (auto _ : state) {
    engine::MainLoop::Frame();
    for (const MapPetBehaviour* pet : pets) seen.insert(pet->GetCurrentState());
  }
  state.counters["pets"] = static_cast<double>(pets.size());
  state.counters["states"] = static_cast<double>(seen.size());
  if (pets.size() < 23 || seen.size() < 4) state.SkipWithError("the village doesn't live");
}
BENCHMARK(FrameOfTheVillage)->Unit(benchmark::kMillisecond)->Iterations(3600);

}  // namespace
