#pragma once
// The dogs' lava lamp. It dreams of a bone or a heart while a dog looks on.

#include "game/room/toys/toy.h"

class LavaLampController : public Toy {
 public:
  MORE_FIELDS(Toy)
  LavaLampController() { nearEnough = 1.2f, glides = true; }

 protected:
  void Rest() override { animationsController->SetAnimation("idle" + std::to_string(Random::Range(1, 3)), 0).SetLoop(); }
  Routine Course(PetBehaviour& pet) override;
};
