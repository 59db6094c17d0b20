// Aims: a full save of a room with 30 records takes 10 ms, a change between two rooms 0.3 s besides its fades.
#include <benchmark/benchmark.h>

#include "engine/draw/texture.h"
#include "game.h"
#include "game/core/save/data_handler.h"
#include "game/core/save/data_manager.h"
#include "game/core/save_groups.h"
#include "game/pets/room_pet_behaviour.h"

namespace {

// The argument: how many of them have changed since the last save.
void FullSaveOfThirtyRecords(benchmark::State& state) {
  Game game("DogRoom");
  engine::Tracked pets;
  float age = 0;
  SaveGroups::Add(pets, SaveGroup::RoomPets, [&] {
    PetData record = Pet::RoomPetBehaviour::PetsInRoom().front()->MakeRecord();
    ++age;
    for (int i = 0; i < 30; ++i) {
      record.ageAlpha = i < state.range(0) ? age : 0;
      DataManager::SaveData("pet_" + std::to_string(i), record);
    }
  });
  for (auto _ : state) DataHandler::instance->SaveAllData();
}
BENCHMARK(FullSaveOfThirtyRecords)->Arg(0)->Arg(8)->Arg(30)->Unit(benchmark::kMillisecond);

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
    state.counters["MB"] = static_cast<double>(engine::Texture::BytesInUse()) / 1e6;  // of pictures, with the whole interface
  }
}
BENCHMARK(ChangeOfRooms)->Unit(benchmark::kMillisecond)->Iterations(6);

}  // namespace
