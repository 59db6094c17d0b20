#include "game/room/care/feeder_controller.h"

REGISTER_COMPONENT(FoodFeederController);
REGISTER_COMPONENT(WaterFeederController);

FeederController::Meal FoodFeederController::GetMeal(const PetBehaviour& pet) const {
  const CareActivityAnimations& care = pet.animNames.care;
  return {"foodBowlFilling", "foodBowlDepletion", "VQ-tray-fillup-food", care.eatFirst, care.eatSecond, care.eatThird};
}
FeederController::Meal WaterFeederController::GetMeal(const PetBehaviour& pet) const {
  const CareActivityAnimations& care = pet.animNames.care;
  return {"waterBowlFilling", "waterBowlDepletion", "VQ-tray-fillup-water", care.drinkFirst, care.drinkSecond, care.drinkThird};
}

// The pet must stand exactly at the bowl, so it walks up to the very point and makes way for nobody.
void FeederController::AssignPetToAction(PetBehaviour& pet) {
  ActionWithObject::AssignPetToAction(pet);
  pet.PrepareAgentForAction(0, true);
}

Routine FeederController::Course(PetBehaviour& pet) {
  const Meal meal = GetMeal(pet);
  AnimationsController& body = *pet.GetAnimControl();
  if (clickCollider) clickCollider->SetEnabled(false);
  if (pet.species != PetTypes::Species::bunny) {
    pet.DisableSortingGroup();
    pet.SetParent(parent.get());
    if (nearLeg && farLeg) engine::Routines::Start(Use(pet), StandBehind(pet));
  }
  pet.SetRotation(petRotation);
  body.SetAnimation(meal.first, 0).SetOnComplete(Use(pet), [&body, meal](auto&) { body.SetAnimation(meal.loop, 0).SetLoop(); });
  Sound(meal.sound);

  co_await Played(*animationsController, meal.filling);
  co_await Played(*animationsController, meal.depletion, refillTime);
  co_await Played(body, meal.last);
  SetFree();
  Leave(pet, true);
}

// A paw that is lifted, to try the water or to be washed, is in front again.
Routine FeederController::StandBehind(PetBehaviour& pet) {
  constexpr float kRim = 0.55f;
  engine::WorldSkeleton& body = *pet.GetAnimControl()->GetSkeletonAnimation();
  const int paw = body.Pose().FindBone("paw-front-near");
  nearLeg->skeleton = farLeg->skeleton = &body;
  farLeg->SetEnabled(true);
  while (true) {
    nearLeg->SetEnabled(body.Pose().BonePosition(paw).y < kRim);
    co_await NextFrame();
  }
}

void FeederController::SetFree() {
  if (clickCollider) clickCollider->SetEnabled(true);
  for (const auto& leg : {nearLeg, farLeg})
    if (leg) leg->SetEnabled(false);
}

void FeederController::ResetObject() {
  if (animationsController) animationsController->SetEmptyAnimation(0);  // it is full again, but not in one frame
  SetFree();
}
