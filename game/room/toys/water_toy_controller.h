#pragma once
// The dogs' whale that shoots water. Its jets drive the dog from side to side.

#include "game/room/toys/toy.h"

class WaterToyController : public Toy {
 public:
  Ref<Object> placeholderBone;  // where the water has driven the dog
  MORE_FIELDS(Toy, NEEDED(placeholderBone))
  WaterToyController() { nearEnough = 5, glides = true; }

 protected:
  void Rest() override { animationsController->SetEmptyAnimation(0); }
  Routine Course(PetBehaviour& pet) override;
};
