/*
 * Plays a bunny's turn at the xylophone, with one branch for adults and one for children. In both,
 * the toy's animation and the bunny's start side by side, and the course waits for the bunny's
 * before it goes on. GetOn ties the bunny to a bone of the toy first, and PutOnTheFloor takes it
 * off before Finish gives it free.
 */
#include "game/room/toys/xylophone_controller.h"

REGISTER_COMPONENT(XylophoneController);

Routine XylophoneController::Course(PetBehaviour& pet) {
  AnimationsController& body = *pet.GetAnimControl();
  const BunnyToysAnimations& bunny = pet.animNames.toys.bunnies;
  Begin(pet);
  pet.SetRotation(PetTypes::Rotation::Right);
  GetOn(pet, pet.IsAdult() ? "placeholder-1" : "placeholder-2");
  if (!pet.IsAdult()) pet.SetSortingGroupSortingOrder(ON_THE_BARS);
  if (pet.IsAdult()) {
    // The upper end is excluded, so tunes are 1 to 4: tune 4 plays xylophone4 and entry 3 of the
    // bunny's list.
    const int tune = Random::Range(1, 5);
    const std::string plays = bunny.xylophoneAdult.GetByIndex(tune - 1);
    animationsController->SetAnimation("xylophoneStart", 0);
    co_await Played(body, bunny.xylophoneAdult.start);
    animationsController->SetAnimation("xylophone" + std::to_string(tune), 0);
    co_await Played(body, plays);
    animationsController->SetAnimation("xylophoneend", 0);
    co_await Played(body, bunny.xylophoneAdult.end);
  } else {
    const int dance = Random::Range(1, 3);
    const std::string hops = bunny.xylophoneChild.GetByIndex(dance - 1);
    animationsController->SetAnimation("xylophoneChild" + std::to_string(dance), 0, true);  // or the bone would still be where it rests
    co_await Played(body, hops);
  }
  PutOnTheFloor(pet);
  Finish(pet);
}

// Emptying the track ends the animation; the setup pose then takes back what it moved.
void XylophoneController::Rest() {
  animationsController->ResetTrack(0);
  animationsController->SetToSetupPose();
}
