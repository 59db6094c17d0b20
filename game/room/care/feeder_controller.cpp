#include "game/room/care/feeder_controller.h"

#include "game/core/sound/sounds_controller.h"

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

void FeederController::ExecuteActionSequence(PetBehaviour&) {
  PetBehaviour* pet = assignedPet.get();
  if (!pet) return;
  use_.Begin();
  const Meal meal = GetMeal(*pet);
  if (clickCollider) clickCollider->SetEnabled(false);
  animationsController->SetAnimation(meal.filling, 0).SetOnComplete(*this, use_.Then([this, meal] {
    animationsController->SetAnimation(meal.depletion, 0).SetDuration(refillTime).SetOnComplete(*this, use_.Then([this, meal] {
      FinishMeal(meal.last);
    }));
  }));
  Sounds::SoundsController::PlayShot(meal.sound);
  if (pet->species != PetTypes::Species::bunny) {
    pet->DisableSortingGroup();
    pet->SetParent(parent.get());
  }
  pet->SetRotation(petRotation);
  AnimationsController& control = *pet->GetAnimControl();
  control.SetAnimation(meal.first, 0).SetOnComplete(*this, use_.Then([&control, meal] { control.SetAnimation(meal.loop, 0).SetLoop(); }));
}

void FeederController::FinishMeal(const std::string& lastBite) {
  assignedPet->GetAnimControl()->SetAnimation(lastBite, 0).SetOnComplete(*this, use_.Then([this] {
    const auto pet = std::exchange(assignedPet, nullptr);
    use_.End();
    if (clickCollider) clickCollider->SetEnabled(true);
    pet->OnActionFinish(true);
  }));
}

void FeederController::ResetObject() {
  use_.End();
  if (animationsController) {
    animationsController->ResetTrack(0);
    animationsController->SetToSetupPose();
  }
  if (clickCollider) clickCollider->SetEnabled(true);
}
