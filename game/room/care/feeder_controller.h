#pragma once
// The room's food and water bowls. The bowl fills up, the pet eats while it slowly empties, and takes a last bite. Both bowls are
// one design; FoodFeederController and WaterFeederController say what differs.

#include "game/pets/room_pet_behaviour.h"
#include "game/things/activity.h"

class FeederController : public Activity {
 public:
  Ref<AnimationsController> animationsController;
  Ref<Collider> clickCollider;                 // off while a pet eats
  Ref<Object> parent;                          // dogs and cats are drawn in the bowl's order while they eat
  Ref<engine::SkeletonParts> nearLeg, farLeg;  // of the pet that eats: they stand behind the bowl, not in the food
  PetTypes::Rotation petRotation = PetTypes::Rotation::Right;
  float refillTime = 5;  // how long the bowl takes to empty, and the pet to eat
  MORE_FIELDS(Activity, NEEDED(animationsController), clickCollider, parent, nearLeg, farLeg, petRotation, refillTime)

  // Somebody who stands beside the bowl keeps a pet a little away from its place: then it slides there.
  FeederController() { nearEnough = 1.2f, glides = true, needsMouth = true; }
  void AssignPetToAction(PetBehaviour& pet) override;
  void ResetObject() override;

 protected:
  struct Meal {
    const char *filling, *depletion, *sound;  // of the bowl
    const std::string &first, &loop, &last;   // of the pet
  };
  virtual Meal GetMeal(const PetBehaviour& pet) const = 0;
  Routine Course(PetBehaviour& pet) override;

 private:
  Routine StandBehind(PetBehaviour& pet);
  void SetFree();
};

class FoodFeederController : public FeederController {
 public:
  MORE_FIELDS(FeederController)

 protected:
  Meal GetMeal(const PetBehaviour& pet) const override;
};
class WaterFeederController : public FeederController {
 public:
  MORE_FIELDS(FeederController)

 protected:
  Meal GetMeal(const PetBehaviour& pet) const override;
};
