// Aims: a frame with 8 pets, as many as a room has, costs 1 ms without drawing, one with 23, as many as there are, 2 ms. A game minute is played, with two of them asleep, the others
// walking, eating, bathing and idling as they like.
#include <benchmark/benchmark.h>

#include "../../tests/support/gifts.h"
#include "../allocations.h"
#include "game.h"
#include "game/core/club_gate.h"
#include "game/core/save/saved_stats.h"
#include "game/core/session/game_manager.h"
#include "game/core/stats.h"
#include "game/pets/room_pet_behaviour.h"
#include "game/room/toys/balls_machine_controller.h"
#include "game/room/toys/mini_ball.h"

namespace {

using Pet::RoomPetBehaviour;
using Breed = PetTypes::Breed;

void Play(float seconds) {
  for (int i = 0; i < static_cast<int>(seconds * 60); ++i) engine::MainLoop::Frame();
}

void AddPets(int count) {
  SavedStats::SetStat(Stats::TUTORIAL_PROGRESS, RoomPetBehaviour::MAX_TUTORIAL_STEP);
  Play(2);
  ClubGate::onPlayButtonClicked();
  OpenAllGifts();  // beds among them
  Play(2);
  Object* pets = RoomPetBehaviour::PetsInRoom().front()->GetPetContainer();
  constexpr Breed kFriends[] = {Breed::dalmatian, Breed::bernese, Breed::pomeranian, Breed::cockapoo, Breed::huskyDog};
  for (int i = static_cast<int>(RoomPetBehaviour::PetsInRoom().size()); i < count; ++i)
    engine::Templates::Make("pets/dog", pets)->GetInChildren<RoomPetBehaviour>()->breed = kFriends[i % std::size(kFriends)];
  engine::MainLoop::Frame();
  for (RoomPetBehaviour* pet : RoomPetBehaviour::PetsInRoom()) pet->SetHatchConfirmed();
  engine::MainLoop::Frame();
  const auto hatched = RoomPetBehaviour::PetsInRoom();
  for (std::size_t i = 0; i < 6; ++i) hatched[i]->SetAdultTransitionConfirmed(true);
  for (std::size_t i = 6; i < 8; ++i) hatched[i]->SnapToAction(*ActionControllerBase::GetSpecificAction(PetTypes::State::Sleeping));
  Play(10);
  RoomPetBehaviour::TestAskNeed();
}

void FrameWithPets(benchmark::State& state) {
  Game game("DogRoom");
  AddPets(static_cast<int>(state.range(0)));
  std::set<PetTypes::State> seen;
  const long before = Allocations();
  for (auto _ : state) {
    engine::MainLoop::Frame();
    for (const auto& pet : RoomPetBehaviour::petsInRoom) seen.insert(pet->GetCurrentState());
  }
  state.counters["allocations"] = benchmark::Counter(static_cast<double>(Allocations() - before), benchmark::Counter::kAvgIterations);
  if (GameManager::instance->IsGamePaused() || static_cast<int>(RoomPetBehaviour::petsInRoom.size()) != state.range(0) || seen.size() < 4)
    state.SkipWithError("the pets don't live");
}
// The same with all small balls that a machine leaves on the floor, and somebody who keeps them rolling: 2 ms.
void FrameWithBalls(benchmark::State& state) {
  Game game("DogRoom");
  AddPets(8);
  auto& machine = dynamic_cast<BallsMachineController&>(*ActionControllerBase::GetSpecificAction(PetTypes::State::BallsMachine));
  std::size_t balls = 0;
  for (auto _ : state) {
    engine::MainLoop::Frame();
    if (engine::Time::Frame() % 30 != 0) continue;
    const auto onTheFloor = engine::Scenes::Active().GetAll<MiniBall>();
    if (onTheFloor.size() < BallsMachineController::MAX_BALL_COUNT) machine.ShootBall();
    for (const MiniBall* ball : onTheFloor)
      ball->rb->Push({Random::Range(-1.0f, 1.0f), Random::Range(0.0f, 3.0f), Random::Range(-1.0f, 1.0f)});
    balls = std::max(balls, onTheFloor.size());
  }
  state.counters["balls"] = static_cast<double>(balls);
  if (balls < 20) state.SkipWithError("too few balls");
}
BENCHMARK(FrameWithBalls)->Unit(benchmark::kMillisecond)->Iterations(3600);

BENCHMARK(FrameWithPets)->Arg(8)->Arg(23)->Unit(benchmark::kMillisecond)->Iterations(3600);

}  // namespace
