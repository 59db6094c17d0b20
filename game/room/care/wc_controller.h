#pragma once
// The rooms' toilets: dogs have one that flushes, cats and bunnies a litter box.

#include "game/pets/room_pet_behaviour.h"
#include "game/things/activity.h"

class DogWCController : public Activity {
 public:
  Ref<AnimationsController> animationsController;
  float refillTime = 4;                          // how long it takes
  Ref<Object> adultWalkTarget, childWalkTarget;  // where a big and where a small dog stands
  MORE_FIELDS(Activity, NEEDED(animationsController), refillTime, adultWalkTarget, childWalkTarget)

  DogWCController() { nearEnough = 5, glides = true; }
  void OnFirstRun() override { ResetObject(); }
  Vec3 GetActionStartPosition(PetBehaviour& pet) override;
  void ResetObject() override;

 protected:
  Routine Course(PetBehaviour& pet) override;
};

class CatBunnyWCController : public Activity {
 public:
  static constexpr float OVER_THE_RIM = 0.45f;  // of the hop in: from then on the pet is inside
  static constexpr int BEFORE_THE_BOX = 2;      // order within the box

  Ref<AnimationsController> animationsController;
  Ref<Object> parent;
  Ref<engine::WorldSkeleton> skeletonRenderer;  // its bone "placeholder" carries the pet
  MORE_FIELDS(Activity, NEEDED(animationsController), parent, skeletonRenderer)

  CatBunnyWCController() { nearEnough = 5, glides = true; }
  void ResetObject() override;

 protected:
  Routine Course(PetBehaviour& pet) override;

 private:
  void TurnInside(PetBehaviour& pet);
};
