/*
 * Runs a pet's visit to the toilet as one coroutine for each kind of toilet. The dog's course
 * turns the dog, waits out its animation and starts a flush that runs on without it. The box's
 * course ties the pet to a bone of the box, so that the box's own animation carries it, and
 * changes its drawing order on the way. ResetObject brings the toilet back to rest in both.
 */
#include "game/room/care/wc_controller.h"

REGISTER_COMPONENT(DogWCController);
REGISTER_COMPONENT(CatBunnyWCController);

using Rotation = PetTypes::Rotation;

// --- dogs ---------------------------------------------------------------------------------------

Vec3 DogWCController::GetActionStartPosition(PetBehaviour& pet) {
  const auto& place = pet.stage == PetTypes::Stage::Child ? childWalkTarget : adultWalkTarget;
  // Without a target for its size the place lies at infinity, which no distance can count as near.
  return place ? place->Position() : Vec3(kInfinity);
}

Routine DogWCController::Course(PetBehaviour& pet) {
  AnimationsController& body = *pet.GetAnimControl();
  pet.SetRotation(pet.IsAdult() ? Rotation::Left : Rotation::Right);
  co_await Played(body, pet.animNames.care.wc1, refillTime);
  // Not awaited: a small dog leaves while the flush still plays. The callback hangs on the toilet
  // and not on the pet, so the idle loop returns after the pet has gone.
  animationsController->SetAnimation("wc2", 0).SetOnComplete(*this, [this](auto&) { ResetObject(); });  // flushes, whoever is there
  if (pet.IsAdult()) co_await Played(body, pet.animNames.care.wc2);
  Leave(pet);
}

void DogWCController::ResetObject() {
  if (animationsController) animationsController->SetAnimation("wcIdle1", 0).SetLoop();
}

// --- cats and bunnies ---------------------------------------------------------------------------

// The pet is drawn over the whole box while it hops in and out, and inside it between.
Routine CatBunnyWCController::Course(PetBehaviour& pet) {
  // Taken before the bone moves the pet, for the way back.
  const Vec3 before = pet.Position();
  pet.SetParent(parent.get());
  pet.SetSortingGroupSortingOrder(BEFORE_THE_BOX);
  // The order goes from 2 to 0 after 0.45, and the "flip" event in TurnInside raises it to 2 again
  // for the hop out.
  Tweens::Call(Use(pet), OVER_THE_RIM, [&pet] { pet.SetSortingGroupSortingOrder(0); });
  animationsController->SetAnimation("wc1", 1, true).UpdateSkeleton();  // or the bone would still be where it rests
  if (skeletonRenderer) pet.EnableBoneFollower(*skeletonRenderer, "placeholder");
  pet.SetRotation(Rotation::Right);
  TurnInside(pet);
  co_await Played(*pet.GetAnimControl(), "adult00careActivityWc1");
  ResetObject();
  pet.DisableBoneFollower();
  pet.object().SetPosition(before);  // the hop out of the box ends there
  Leave(pet);
}

void CatBunnyWCController::TurnInside(PetBehaviour& pet) {
  const auto turn = [&pet, turned = false](auto&, const engine::SkeletonEvent& event) mutable {
    // The first "flip" counts and later ones are ignored; the flag lives in the callback, so each
    // visit starts afresh.
    if (event.name != "flip" || std::exchange(turned, true)) return;
    pet.SetRotation(Rotation::Left);
    pet.SetSortingGroupSortingOrder(BEFORE_THE_BOX);
  };
  pet.GetAnimControl()->AddEventHandleCallback(Use(pet), turn);
}

void CatBunnyWCController::ResetObject() {
  if (!animationsController) return;
  animationsController->StopAnimationOnTrack(1);
  animationsController->SetToSetupPose();
}
