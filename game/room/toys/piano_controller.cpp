/*
 * Plays the dog's opening clip and, for a grown dog, a drawn tune on piano and dog together.
 */
#include "game/room/toys/piano_controller.h"

REGISTER_COMPONENT(PianoController);

Routine PianoController::Course(PetBehaviour& pet) {
  AnimationsController& body = *pet.GetAnimControl();
  const auto& dog = pet.animNames.toys.dogs.piano;
  pet.SetRotation(PetTypes::Rotation::Right);
  co_await Played(body, dog.toyPiano1);
  if (!pet.IsAdult()) {
    Leave(pet);
    co_return;
  }
  const int tune = Random::Range(2, 4);
  animationsController->SetAnimation("piano" + std::to_string(tune), 0).SetOnComplete(*this, [this](auto&) { Rest(); });
  co_await Played(body, tune == 2 ? dog.toyPiano2 : dog.toyPiano3);
  // Dropped here, since this course does not end with Finish.
  DropCoin();
  co_await Played(body, dog.toyPiano4);
  Leave(pet);
}
