#pragma once
// The dogs' two swings: a sausage to lie on and a tire to stand in. Grown dogs are lifted by the swing; puppies climb up by themselves.
// A dog begins to climb while the swing still hangs and fades into its motion.

#include "game/room/toys/toy.h"

class SwingController : public Toy {
 public:
  static constexpr float HANGS_STILL = 0.25f;
  PetTypes::Rotation petRotation = PetTypes::Rotation::Right;
  MORE_FIELDS(Toy, petRotation)
  SwingController() { nearEnough = 5, glides = true; }

 protected:
  void GetOnTheSwing(PetBehaviour& pet);
  void Swing(PetBehaviour& pet, const std::string& animation);
  void GetOff(PetBehaviour& pet);
};

class SwingSausageController : public SwingController {
 public:
  MORE_FIELDS(SwingController)
  SwingSausageController() { needsMouth = true; }

 protected:
  void Rest() override { animationsController->SetAnimation("idle", 0).SetLoop(); }
  Routine Course(PetBehaviour& pet) override;
};

class SwingTireController : public SwingController {
 public:
  static constexpr float OVER_THE_RIM = 0.2f;  // of the hop in: from then on the dog is inside
  static constexpr int BEFORE_THE_TIRE = 2;    // order within the swing
  MORE_FIELDS(SwingController)

 protected:
  void Rest() override { animationsController->SetAnimation("idle" + std::to_string(Random::Range(1, 3)), 0).SetLoop(); }
  Routine Course(PetBehaviour& pet) override;

 private:
  void DrawInside(PetBehaviour& pet);
};
