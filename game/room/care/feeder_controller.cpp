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
  }
  pet.SetRotation(petRotation);
  body.SetAnimation(meal.first, 0).SetOnComplete(Use(pet), [&body, meal](auto&) { body.SetAnimation(meal.loop, 0).SetLoop(); });
  Sound(meal.sound);

  co_await Played(*animationsController, meal.filling);
  co_await Played(*animationsController, meal.depletion, refillTime);
  co_await Played(body, meal.last);
  if (clickCollider) clickCollider->SetEnabled(true);
  Leave(pet, true);
}

void FeederController::ResetObject() {
  if (animationsController) animationsController->SetEmptyAnimation(0);  // it is full again, but not in one frame
  if (clickCollider) clickCollider->SetEnabled(true);
}
