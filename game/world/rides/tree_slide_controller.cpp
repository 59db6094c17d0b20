/*
 * Takes one pet through one of two slide variants, with the pet's and the tree's animations chosen
 * to match. Course then walks it to the exit and calls ResetObjectMidAction, the same clean-up
 * that serves a ride broken off midway.
 */
#include "game/world/rides/tree_slide_controller.h"

REGISTER_COMPONENT(TreeSlideController);

Routine TreeSlideController::Course(PetBehaviour& pet) {
  AnimationsController& body = *pet.GetAnimControl();
  const std::string way = Random::Value() < 0.5f ? "1" : "2", slides = "adult00mapSlide0" + way, tree = "slide0" + way;
  SetOpen(false);
  ClimbOnto(pet, *placeholder, FADE);
  pet.SetRotation(petRotation);  // climbing, it looked at its seat
  FadeAtEvents(pet);
  // Track 1 lies over the idle loop on track 0, so the reset only has to empty track 1.
  animationsController->SetAnimation(tree, 1);
  co_await Played(body, slides);

  const Vec3 exit = FindLanding(*exitPos);
  ClimbDown(pet, WALKS_OFF);
  body.SetAnimation(pet.animNames.walk.walk1, 0).SetLoop();
  pet.SimulateMovementInFixedDuration(WALKS_OFF, exit, true, Vec3(0));
  co_await Seconds(WALKS_OFF);
  ResetObjectMidAction(pet);
  Leave(pet);
}

// Nobody is seen inside the trunk.
void TreeSlideController::FadeAtEvents(PetBehaviour& pet) {
  AnimationsController& body = *pet.GetAnimControl();
  body.AddEventHandleCallback(Use(pet), [this, &pet, &body](auto&, const engine::SkeletonEvent& event) {
    const auto fade = [&](float from, float to) {
      Tweens::Value(Use(pet), from, to, FADE, [&body](float alpha) { body.SetAlpha(alpha); });
    };
    if (event.name == "fadeOut") fade(1, 0);
    if (event.name == "fadeIn") fade(0, 1);
  });
}

void TreeSlideController::ResetObjectMidAction(PetBehaviour& pet) {
  if (!IsRiding(pet)) return;  // it only came here
  PutDown(pet, FindLanding(*exitPos));
  // A ride broken off between fadeOut and fadeIn would otherwise leave the pet invisible.
  pet.GetAnimControl()->SetAlpha(1);
  animationsController->SetEmptyAnimation(1);
  SetOpen(true);
}
