// Aims: a full save of a room with 30 records takes 10 ms, a change between two rooms 0.3 s besides its fades.
#include <benchmark/benchmark.h>

#include "game.h"
#include "game/core/data_handler.h"
#include "game/core/data_manager.h"
#include "game/core/save_groups.h"
#include "game/pets/room_pet_behaviour.h"

namespace {

void FullSaveOfThirtyRecords(benchmark::State& state) {
  Game game("DogRoom");
  engine::Tracked pets;
  SaveGroups::Add(pets, SaveGroup::RoomPets, [] {
    const PetData record = Pet::RoomPetBehaviour::PetsInRoom().front()->MakeRecord();
    for (int i = 0; i < 30; ++i) DataManager::SaveData("pet_" + std::to_string(i), record);
  });
  for (auto _ : state) DataHandler::instance->SaveAllData();
}
BENCHMARK(FullSaveOfThirtyRecords)->Unit(benchmark::kMillisecond);

// With pictures, since those are what takes its time.
void ChangeOfRooms(benchmark::State& state) {
  Game game("DogRoom", true);
  bool toCats = true;
  for (auto _ : state) {
    const std::string next = toCats ? "CatRoom" : "DogRoom";
    engine::Scenes::Load(next);
    while (engine::Scenes::Active().Name() != next) engine::MainLoop::Frame();
    engine::MainLoop::Frame();
    toCats = !toCats;
  }
}
BENCHMARK(ChangeOfRooms)->Unit(benchmark::kMillisecond)->Iterations(6);

}  // namespace
