#include "game/room/care/wc_controller.h"

REGISTER_COMPONENT(DogWCController);
REGISTER_COMPONENT(CatBunnyWCController);

using Rotation = PetTypes::Rotation;

// --- dogs ---------------------------------------------------------------------------------------

Vec3 DogWCController::GetActionStartPosition(PetBehaviour& pet) {
  const auto& place = pet.stage == PetTypes::Stage::Child ? childWalkTarget : adultWalkTarget;
  return place ? place->Position() : Vec3(kInfinity);
}

void DogWCController::ExecuteActionSequence(PetBehaviour&) {
  PetBehaviour* pet = assignedPet.get();
  if (!pet) return;
  use_.Begin();
  const bool isAdult = pet->IsAdult();
  AnimationsController& control = *pet->GetAnimControl();
  const CareActivityAnimations& care = pet->animNames.care;
  pet->SetRotation(isAdult ? Rotation::Left : Rotation::Right);
  control.SetAnimation(care.wc1, 0).SetDuration(refillTime).SetOnComplete(*this, use_.Then([this, isAdult, &control, &care] {
    animationsController->SetAnimation("wc2", 0).SetOnComplete(
        *this, [this](auto&) { animationsController->SetAnimation("wcIdle1", 0).SetLoop(); });
    if (isAdult) control.SetAnimation(care.wc2, 0).SetOnComplete(*this, use_.Then([this] { Leave(); }));
    else Leave();
  }));
}

void DogWCController::Leave() {
  const auto pet = std::exchange(assignedPet, nullptr);
  use_.End();
  pet->OnActionFinish(false);
}
void DogWCController::ResetObject() {
  use_.End();
  if (animationsController) animationsController->SetAnimation("wcIdle1", 0).SetLoop();
}

// --- cats and bunnies ---------------------------------------------------------------------------

// The pet is drawn over the whole box while it hops in and out, and inside it between.
void CatBunnyWCController::ExecuteActionSequence(PetBehaviour&) {
  PetBehaviour* pet = assignedPet.get();
  if (!pet) return;
  use_.Begin();
  pet->SetParent(parent.get());
  pet->SetSortingGroupSortingOrder(BEFORE_THE_BOX);
  Tweens::Call(use_.Owner(), OVER_THE_RIM, [pet = Ref(pet)] {
    if (pet) pet->SetSortingGroupSortingOrder(0);
  });
  if (skeletonRenderer) pet->EnableBoneFollower(*skeletonRenderer, "placeholder");
  pet->SetRotation(Rotation::Right);
  AnimationsController& control = *pet->GetAnimControl();
  control.AddEventHandleCallback(use_.Owner(),
                                 [pet = Ref(pet), turned = std::make_shared<bool>(false)](auto&, const engine::SkeletonEvent& event) {
                                   if (event.name != "flip" || !pet || std::exchange(*turned, true)) return;
                                   pet->SetRotation(Rotation::Left);
                                   pet->SetSortingGroupSortingOrder(BEFORE_THE_BOX);
                                 });
  animationsController->SetAnimation("wc1", 1);
  control.SetAnimation("adult00careActivityWc1", 0).SetOnComplete(*this, use_.Then([this] { Leave(); }));
}

void CatBunnyWCController::Leave() {
  const auto pet = std::exchange(assignedPet, nullptr);
  ResetObject();
  pet->DisableBoneFollower();
  const Vec3 landed = GetActionStartPosition(*pet);  // the hop out of the box ends there
  if (landed.x < kInfinity) pet->object().SetPosition(landed);
  pet->OnActionFinish(false);
}

void CatBunnyWCController::ResetObject() {
  use_.End();
  if (!animationsController) return;
  animationsController->StopAnimationOnTrack(1);
  animationsController->SetToSetupPose();
}
