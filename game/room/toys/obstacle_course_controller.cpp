/*
 * Plays the toy's run and the pet's clip side by side, the pet hanging on the toy's bone until its
 * clip ends.
 */
#include "game/room/toys/obstacle_course_controller.h"

REGISTER_COMPONENT(ObstacleCourseController);

Routine ObstacleCourseController::Course(PetBehaviour& pet) {
  Begin(pet);
  GetOn(pet);
  pet.SetRotation(PetTypes::Rotation::Right);
  animationsController->SetAnimation(pet.IsAdult() ? "course1" : "course1child", 0);
  co_await Played(*pet.GetAnimControl(), pet.animNames.toys.bunnies.obstacleCourse.course1);
  PutOnTheFloor(pet);
  Rest();
  Finish(pet);
}
