/*
 * Plays one of two dreams on the lamp with the dog's animation to match, and rests once the dog's
 * has ended.
 */
#include "game/room/toys/lava_lamp_controller.h"

REGISTER_COMPONENT(LavaLampController);

Routine LavaLampController::Course(PetBehaviour& pet) {
  const auto& dog = pet.animNames.toys.dogs.lavaLamp;
  const int dream = Random::Range(1, 3);
  Begin(pet);
  pet.SetRotation(PetTypes::Rotation::Left);
  animationsController->SetAnimation("dogLavaLamp" + std::to_string(dream), 0);
  co_await Played(*pet.GetAnimControl(), dream == 1 ? dog.toyLavaLamp1 : dog.toyLavaLamp2);
  Rest();
  Finish(pet);
}
