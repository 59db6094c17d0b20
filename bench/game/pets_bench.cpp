// Aim: a frame of a room with eight pets costs 1 ms without drawing. A game minute is played, with two of them asleep, the others
// walking, eating, bathing and idling as they like.
#include <benchmark/benchmark.h>

#include "game.h"
#include "game/core/game_manager.h"
#include "game/core/saved_stats.h"
#include "game/core/stats.h"
#include "game/pets/room_pet_behaviour.h"

namespace {

using Pet::RoomPetBehaviour;
using Breed = PetTypes::Breed;

void AddPets() {
  SavedStats::SetStat(Stats::TUTORIAL_PROGRESS, RoomPetBehaviour::MAX_TUTORIAL_STEP);
  GameManager::instance->SetGamePaused(false);
  Object* pets = RoomPetBehaviour::PetsInRoom().front()->GetPetContainer();
  for (Breed breed : {Breed::dalmatian, Breed::bernese, Breed::pomeranian, Breed::cockapoo, Breed::rainbowCorgi, Breed::portoDog, Breed::huskyDog})
    engine::Templates::Make("pets/dog", pets)->GetInChildren<RoomPetBehaviour>()->breed = breed;
  engine::MainLoop::Frame();
  for (RoomPetBehaviour* pet : RoomPetBehaviour::PetsInRoom()) pet->SetHatchConfirmed();
  engine::MainLoop::Frame();
  const auto hatched = RoomPetBehaviour::PetsInRoom();
  for (std::size_t i = 0; i < 6; ++i) hatched[i]->SetAdultTransitionConfirmed(true);
  for (std::size_t i = 6; i < 8; ++i) hatched[i]->SnapToAction(*ActionControllerBase::GetSpecificAction(PetTypes::State::Sleeping));
  for (int i = 0; i < 600; ++i) engine::MainLoop::Frame();
}

void FrameOfARoomWithEightPets(benchmark::State& state) {
  Game game("DogRoom");
  AddPets();
  for (auto _ : state) engine::MainLoop::Frame();
}
BENCHMARK(FrameOfARoomWithEightPets)->Unit(benchmark::kMillisecond)->Iterations(3600);

}  // namespace
