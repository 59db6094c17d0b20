#pragma once
// The tree slide. A pet goes in at the door, comes out of the hole up there, and down it slides.

#include "game/world/rides/ride.h"

class TreeSlideController : public Ride {
 public:
  static constexpr float FADE = 0.25f, WALKS_OFF = 1;
  Ref<Object> exitPos;
  Ref<Object> placeholder;  // leads the pet
  PetTypes::Rotation petRotation = PetTypes::Rotation::Right;
  MORE_FIELDS(Ride, NEEDED(exitPos), NEEDED(placeholder), petRotation)
  void ResetObjectMidAction(PetBehaviour& pet) override;

 protected:
  void Rest() override { animationsController->SetAnimation("idle", 0).SetLoop(); }
  Routine Course(PetBehaviour& pet) override;

 private:
  void FadeAtEvents(PetBehaviour& pet);
};
