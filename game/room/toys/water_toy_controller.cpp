/*
 * Picks one of four games and starts the toy's animation and the dog's dodging together. Meanwhile
 * a tween lets the dog's x follow placeholderBone, while y and z stay the dog's own.
 */
#include "game/room/toys/water_toy_controller.h"

REGISTER_COMPONENT(WaterToyController);

Routine WaterToyController::Course(PetBehaviour& pet) {
  const int game = Random::Range(1, 5);
  // The toy's names count from 1, the dog's list from 0: game 3 plays waterToy3 and entry 2.
  const std::string water = "waterToy" + std::to_string(game), dodges = pet.animNames.toys.dogs.waterToy.GetByIndex(game - 1);
  Begin(pet);
  pet.DisableObstacle();
  pet.SetParent(parent.get());
  pet.SetRotation(PetTypes::Rotation::Right);
  const auto drive = [this, &pet](float) { pet.object().SetPosition({placeholderBone->Position().x, pet.Position().y, pet.Position().z}); };
  Tweens::Value(Use(pet), 0.0f, 1.0f, animationsController->GetAnimationDuration(water), drive);
  animationsController->SetAnimation(water, 0);
  co_await Played(*pet.GetAnimControl(), dodges);
  Finish(pet);
}
