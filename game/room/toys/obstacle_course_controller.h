#pragma once
// The bunnies' obstacle course: over a hurdle, through the caterpillar, over another hurdle.

#include "game/room/toys/toy.h"

class ObstacleCourseController : public Toy {
 public:
  MORE_FIELDS(Toy)
  ObstacleCourseController() { nearEnough = 5, glides = true, needsMouth = true; }

 protected:
  void Rest() override { animationsController->SetEmptyAnimation(0); }
  Routine Course(PetBehaviour& pet) override;
};
