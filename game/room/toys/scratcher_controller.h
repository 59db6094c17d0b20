#pragma once
// The cats' scratching tree. A cat pulls the toy on the rope, scratches the post, or jumps up: onto the lower nest to rest, or on to the
// upper one to sleep. Which of them it draws on its way here, among those on its side of the tree. A tap wakes whoever is up there.

#include "game/room/toys/toy.h"

class ScratcherController : public Toy {
 public:
  NAMED_ENUM_IN_CLASS(Action, None = 0, Toy, Scratch, Jump1, Jump2)
  struct ActionPosition {
    Action action = Action::None;
    Ref<Object> bonePosition;  // where it begins
    FIELDS(action, NEEDED(bonePosition))
  };
  struct SeparatedPosition {  // one side of the tree
    Ref<Object> distanceMeasurePoint;
    std::vector<ActionPosition> actionPositions;
    FIELDS(NEEDED(distanceMeasurePoint), NEEDED(actionPositions))
  };
  static constexpr float BEHIND_THE_TREE = 0.55f;  // of the jump down from the lower nest
  static constexpr int BEFORE_THE_TREE = 2;        // order within the tree

  std::vector<SeparatedPosition> separatedPositions;
  Ref<Collider> wakeCollider;  // on while a cat rests or sleeps up there
  MORE_FIELDS(Toy, NEEDED(separatedPositions), NEEDED(wakeCollider))

  ScratcherController() { nearEnough = 5, glides = true; }
  Vec3 GetActionStartPosition(PetBehaviour& pet) override;
  void CancelScratcherSequenceOnClick();

 protected:
  void Rest() override;
  Routine Course(PetBehaviour& pet) override;

 private:
  const SeparatedPosition& FindNearestSide(const PetBehaviour& pet) const;
  Routine JumpUp(PetBehaviour& pet);
  Routine JumpDown(PetBehaviour& pet);
  void Play(const char* animation) { animationsController->SetAnimation(animation, 0, true); }
  void LetWake(bool on);

  Ref<PetBehaviour> guest_;  // comes or is here
  ActionPosition chosen_;
};
