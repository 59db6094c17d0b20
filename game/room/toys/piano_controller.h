#pragma once
// The dogs' piano. A grown dog plays a tune; a puppy only gets as far as the first key.

#include "game/room/toys/toy.h"

class PianoController : public Toy {
 public:
  MORE_FIELDS(Toy)
  PianoController() { nearEnough = 1.2f, glides = true; }

 protected:
  void Rest() override { animationsController->SetAnimation("piano1idle", 0).SetLoop(); }
  Routine Course(PetBehaviour& pet) override;
};
