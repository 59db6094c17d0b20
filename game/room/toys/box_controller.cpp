/*
 * Takes a cat into the box, lets it play one of two animations and brings it out again. Course
 * sets the order, while events in the cat's animations start the glides, so that the body moves
 * only when the feet leave the floor. The handlers are added before the animation that fires them.
 */
#include "game/room/toys/box_controller.h"

REGISTER_COMPONENT(BoxController);

Routine BoxController::Course(PetBehaviour& pet) {
  AnimationsController& body = *pet.GetAnimControl();
  const auto& cat = pet.animNames.toys.cats.box;
  const Vec3 middle = object().Position();
  // A cat at x 2 and a box at x 5 give "jumpInLeft"; equal positions count as right.
  const std::string jumpIn = pet.Position().x < middle.x ? "jumpInLeft" : "jumpInRight";
  const bool isFirst = Random::Value() < 0.5f;

  Begin(pet);
  pet.DisableObstacle();
  pet.SetRotationToLookAt(middle);
  Tweens::Call(Use(pet), OVER_THE_RIM, [this, &pet] { pet.SetParent(parent.get()); });
  JumpAtEvent(pet, jumpIn, pet.Position(), middle);
  TurnLeftAtEvent(pet);
  animationsController->SetAnimation(jumpIn, 0, true);
  co_await Played(body, cat.jumpIn);

  // From here the cat hangs on the box's bone and moves with it, until it gets its old parent back
  // for the jump out.
  pet.SetParent(placeholder.get());
  animationsController->SetAnimation(isFirst ? "inside1" : "inside2", 0);
  co_await Played(body, isFirst ? cat.inside1 : cat.inside2);

  const Vec3 landing = FindLanding(*exitPosition);
  pet.SetParent(parent.get());
  pet.SetRotationToLookAt(landing);  // while it ducks
  JumpAtEvent(pet, "jumpOut", middle, landing);
  OpenAndClose();
  co_await Played(body, cat.jumpOut);
  // Puts the cat exactly on the landing, wherever the glide has left it.
  pet.object().SetPosition(landing);
  Finish(pet);
}

// The glide takes what is left of the box's own motion when the cat leaves the floor.
void BoxController::JumpAtEvent(PetBehaviour& pet, const std::string& boxAnimation, Vec3 from, Vec3 to) {
  // If the box's animation lasts 1 s and "jump" comes after 0.4 s, the glide gets 0.6 s. An event
  // that comes late still gets 0.05 s.
  const double ends = Time::Now() + animationsController->GetAnimationDuration(boxAnimation);
  const bool leaves = boxAnimation == "jumpOut";
  const auto jump = [=, this, &pet, done = false](auto&, const engine::SkeletonEvent& event) mutable {
    // Each handler acts on one "jump" only. Otherwise the one from the way in would glide the cat
    // again when it jumps out.
    if (event.name != "jump" || std::exchange(done, true)) return;
    if (leaves) Tweens::Call(Use(pet), OUT_OF_THE_BOX, [&pet] { pet.SetSortingGroupSortingOrder(2); });
    Glide(pet, std::max(0.05f, static_cast<float>(ends - Time::Now())), from, to, *placeholder);
  };
  pet.GetAnimControl()->AddEventHandleCallback(Use(pet), jump);
}

void BoxController::TurnLeftAtEvent(PetBehaviour& pet) {
  pet.GetAnimControl()->AddEventHandleCallback(Use(pet), [&pet](auto&, const engine::SkeletonEvent& event) {
    if (event.name == "flip") pet.SetRotation(PetTypes::Rotation::Left);
  });
}

void BoxController::OpenAndClose() {
  // Owned by the box and not by the cat's use of it, so the lid can still close after the cat has
  // gone.
  animationsController->SetAnimation("jumpOut", 0).SetOnComplete(*this, [this](auto&) {
    animationsController->SetAnimation("close", 0).SetOnComplete(*this, [this](auto&) { Rest(); });
  });
}

void BoxController::ResetObjectMidAction(PetBehaviour& pet) {
  SetOpen(true);
  // A cat that was only on its way has not opened the box, so there is nothing to close.
  if (IsUsing(pet)) OpenAndClose();
}
