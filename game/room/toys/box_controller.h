#pragma once
// The cats' cardboard box. A cat jumps in from either side, plays inside and jumps out again; then the box closes by itself. The cat's
// own motions say when it leaves the floor ("jump"), and when nobody sees it turn round ("flip").

#include "game/room/toys/toy.h"

class BoxController : public Toy {
 public:
  static constexpr float OVER_THE_RIM = 0.165f, OUT_OF_THE_BOX = 0.22f;  // of the jumps
  Ref<Object> placeholder;                                               // follows the box's bone, and carries the cat
  Ref<Object> exitPosition;                                              // where it lands
  MORE_FIELDS(Toy, NEEDED(placeholder), NEEDED(exitPosition))
  void ResetObjectMidAction(PetBehaviour&) override;

 protected:
  void Rest() override { animationsController->SetAnimation("closed", 0).SetLoop(); }
  Routine Course(PetBehaviour& pet) override;

 private:
  void JumpAtEvent(PetBehaviour& pet, const std::string& boxAnimation, Vec3 from, Vec3 to);
  void TurnLeftAtEvent(PetBehaviour& pet);
  void OpenAndClose();
};
