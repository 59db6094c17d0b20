#pragma once
// The rooms' toilets: dogs have one that flushes, cats and bunnies a litter box.

#include "game/pets/room_pet_behaviour.h"
#include "game/things/activity_use.h"

class DogWCController : public ActionWithObject {
 public:
  Ref<AnimationsController> animationsController;
  float refillTime = 4;                          // how long it takes
  Ref<Object> adultWalkTarget, childWalkTarget;  // where a big and where a small dog stands
  MORE_FIELDS(ActionWithObject, animationsController, refillTime, adultWalkTarget, childWalkTarget)

  void OnFirstRun() override { ResetObject(); }
  Vec3 GetActionStartPosition(PetBehaviour& pet) override;
  void ExecuteActionSequence(PetBehaviour& pet) override;
  void ResetObjectMidAction(PetBehaviour&) override { ResetObject(); }
  void ResetObject() override;

 private:
  void Leave();
  ActivityUse use_;
};

class CatBunnyWCController : public ActionWithObject {
 public:
  static constexpr float OVER_THE_RIM = 0.45f;  // of the hop in: from then on the pet is inside
  static constexpr int BEFORE_THE_BOX = 2;      // order within the box

  Ref<AnimationsController> animationsController;
  Ref<Object> parent;
  Ref<engine::WorldSkeleton> skeletonRenderer;  // its bone "placeholder" carries the pet
  MORE_FIELDS(ActionWithObject, animationsController, parent, skeletonRenderer)

  void ExecuteActionSequence(PetBehaviour& pet) override;
  void ResetObjectMidAction(PetBehaviour&) override { ResetObject(); }
  void ResetObject() override;

 private:
  void Leave();
  ActivityUse use_;
};
