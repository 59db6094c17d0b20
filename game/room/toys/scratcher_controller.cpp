/*
 * Draws one action on the side of the tree nearest to the cat and carries it through to the floor.
 * The choice is made on the way and kept in chosen_, which all later routines read. Pulling and
 * scratching end within Course; the jumps pass from Course to JumpUp and then to JumpDown. Both
 * ways end with the cat put down, the tree at rest and the visit finished.
 */
#include "game/room/toys/scratcher_controller.h"

REGISTER_COMPONENT(ScratcherController).Operation("CancelScratcherSequenceOnClick", &ScratcherController::CancelScratcherSequenceOnClick);

using Rotation = PetTypes::Rotation;

// --- the way here -------------------------------------------------------------------------------

const ScratcherController::SeparatedPosition& ScratcherController::FindNearestSide(const PetBehaviour& pet) const {
  const auto distance = [&](const SeparatedPosition& side) { return glm::distance(side.distanceMeasurePoint->Position(), pet.Position()); };
  // Needs at least one side in the list; of two equally near the first wins.
  return *std::min_element(separatedPositions.begin(), separatedPositions.end(),
                           [&](const auto& a, const auto& b) { return distance(a) < distance(b); });
}

// Asked more than once on the way: only a new guest chooses.
Vec3 ScratcherController::GetActionStartPosition(PetBehaviour& pet) {
  if (guest_ != &pet) chosen_ = Random::Pick(FindNearestSide(pet).actionPositions);
  guest_ = &pet;
  return chosen_.bonePosition->Position();
}

// --- down here ----------------------------------------------------------------------------------

Routine ScratcherController::Course(PetBehaviour& pet) {
  const auto& cat = pet.animNames.toys.cats.scratcher;
  // Called only for the choice it makes, for a cat that got here without being asked about on the
  // way.
  if (guest_ != &pet) GetActionStartPosition(pet);
  const bool jumps = chosen_.action == Action::Jump1 || chosen_.action == Action::Jump2;
  Begin(pet);
  pet.SetRotation(jumps ? Rotation::Left : Rotation::Right);
  if (jumps) {
    GoOnWith(pet, JumpUp(pet));
    co_return;
  }
  const bool pulls = chosen_.action == Action::Toy;
  Play(pulls ? "toyScratcherRope" : "toyScratcherScratch");
  GetOn(pet);
  pet.SetSortingGroupSortingOrder(BEFORE_THE_TREE);
  co_await Played(*pet.GetAnimControl(), pulls ? cat.rope : cat.scratch);
  PutOnTheFloor(pet);
  Rest();
  Finish(pet);
}

// --- up there -----------------------------------------------------------------------------------

Routine ScratcherController::JumpUp(PetBehaviour& pet) {
  AnimationsController& body = *pet.GetAnimControl();
  const auto& cat = pet.animNames.toys.cats.scratcher;
  Play("toyScratcherJump1");
  GetOn(pet);
  co_await Played(body, cat.jump1);
  if (chosen_.action == Action::Jump2) {
    Play("toyScratcherJump2");
    co_await Played(body, cat.jump2);
    Play("toyScratcherJump2idle");
    body.SetAnimation(pet.animNames.sleep.GetRandom({0, 3}), 0).SetLoop();
  } else {
    Play("toyScratcherJump1idle");
    // One idle clip, then idle2 over and over until the jump down.
    body.SetAnimation(pet.animNames.idle.GetRandom(), 0).SetOnComplete(Use(pet), [&](auto&) {
      body.SetAnimation(pet.animNames.idle.idle2, 0).SetLoop();
    });
  }
  animationsController->SetLoop();
  // Only now can a tap call the cat down; during the jump up it has no effect.
  LetWake(true);
  // The cat comes down by itself after this wait, if no tap was quicker.
  co_await Seconds(static_cast<float>(Random::Range(5, 20)));
  GoOnWith(pet, JumpDown(pet));
}

Routine ScratcherController::JumpDown(PetBehaviour& pet) {
  AnimationsController& body = *pet.GetAnimControl();
  const auto& cat = pet.animNames.toys.cats.scratcher;
  // First of all, so that a second tap cannot start the jump down again.
  LetWake(false);
  if (chosen_.action == Action::Jump2) {
    pet.SetRotation(Rotation::Right);
    Play("toyScratcherJump2down");
    co_await Played(body, cat.jump2Down);
  } else {
    // The cat is drawn in front of the tree only once it is 0.55 seconds into the jump.
    Tweens::Call(Use(pet), BEHIND_THE_TREE, [&pet] { pet.SetSortingGroupSortingOrder(BEFORE_THE_TREE); });
    Play("toyScratcherJump1down");
    co_await Played(body, cat.jump1Down);
  }
  PutOnTheFloor(pet);
  Rest();
  Finish(pet);
}

void ScratcherController::CancelScratcherSequenceOnClick() {
  // The enabled collider is the sign that the cat is settled up there.
  if (wakeCollider->IsEnabled() && assignedPet) GoOnWith(*assignedPet, JumpDown(*assignedPet));
}
void ScratcherController::LetWake(bool on) { wakeCollider->SetEnabled(on); }

void ScratcherController::Rest() {
  // Lets the same cat draw a new action on its next visit.
  guest_ = nullptr;
  LetWake(false);
  animationsController->SetAnimation("idle", 0).SetLoop();
}
