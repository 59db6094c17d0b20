/*
 * Runs a ride with two seats, each of which holds its pet and two flags: waiting beside the seat,
 * or sitting in it. A pet gets its seat when it is assigned or dropped on the ride; Course then
 * marks it as waiting and starts Play unless that already runs. Play is one loop for both seats:
 * it lets waiting pets jump on, rocks, and sends everyone off once endTime_ has passed. It sets
 * jumps_ before a jump and goes on when the jump routine or ResetObjectMidAction clears it.
 */
#include "game/world/rides/seesaw_controller.h"

REGISTER_COMPONENT(SeesawController);

using Rotation = PetTypes::Rotation;

// --- seats --------------------------------------------------------------------------------------

SeesawController::SeesawDuck* SeesawController::DuckOf(const PetBehaviour& pet) {
  return duckL.pet == &pet ? &duckL : duckR.pet == &pet ? &duckR : nullptr;
}

namespace {
bool IsLeftCloser(const PetBehaviour& pet, const SeesawController& seesaw) {
  const auto distance = [&](const SeesawController::SeesawDuck& duck) {
    return glm::distance(pet.Position(), duck.enterTransform->Position());
  };
  // At equal distances the right seat wins, since the comparison is strict.
  return distance(seesaw.duckL) < distance(seesaw.duckR);
}
}  // namespace

SeesawController::SeesawDuck& SeesawController::GetCloserSeesawDuckOnAssign(const PetBehaviour& pet) {
  // Left if it is closer and free, or if the right one is reserved. With both reserved this would
  // still name the left, so one seat has to be free, as CanPetBeAssigned checks.
  return (IsLeftCloser(pet, *this) && !duckL.pet) || duckR.pet ? duckL : duckR;
}
// Who only walks here gives way to a pet that the player brings.
SeesawController::SeesawDuck& SeesawController::GetCloserSeesawDuckOnSnap(const PetBehaviour& pet) {
  // A pet that has a seat keeps it. Otherwise only a waiting or sitting pet blocks a seat, so one
  // still walking to the left seat loses it to a pet dropped nearer to that side.
  if (duckL.pet == &pet || (duckR.pet != &pet && IsLeftCloser(pet, *this) && !IsTaken(duckL))) return duckL;
  return duckR.pet != &pet && IsTaken(duckR) ? duckL : duckR;
}
Vec3 SeesawController::GetActionStartPosition(PetBehaviour& pet) { return GetCloserSeesawDuckOnSnap(pet).enterTransform->Position(); }

// --- pets come ----------------------------------------------------------------------------------

void SeesawController::AssignPetToAction(PetBehaviour& pet) {
  SeesawDuck& duck = GetCloserSeesawDuckOnAssign(pet);
  duck.pet = &pet;
  pet.WalkToTarget(duck.enterTransform->Position());
  TryAssigningCompanion(pet);
}
void SeesawController::OnSnapPetToAction(PetBehaviour& pet) {
  SeesawDuck& duck = GetCloserSeesawDuckOnSnap(pet);
  // The walking pet is cancelled while the seat still names it; after the next line DuckOf could
  // no longer find its seat.
  if (duck.pet && duck.pet != &pet) CancelPetGoingToAction(duck.pet.get());
  duck.pet = &pet;
  SetOpen(false);
  TryAssigningCompanion(pet);
  lastTimeWasPetDraggedOn_ = Time::Now();
}
void SeesawController::TryAssigningCompanion(PetBehaviour& pet) {
  // This ends the inviting: the pet that fills the second seat asks nobody else.
  if (duckL.pet && duckR.pet) return;
  if (PetBehaviour* partner = pet.FindPetToInteractWith()) partner->SetWalkToAction(this);
}

Routine SeesawController::Course(PetBehaviour& pet) {
  SeesawDuck* duck = DuckOf(pet);
  if (!duck) {
    Leave(pet);
    co_return;
  }
  duck->atEnterPosition = true;
  pet.SetRotation(IsLeft(*duck) ? Rotation::Right : Rotation::Left);
  pet.SetToIdle(false);
  // A second pet starts no loop of its own; the running one notices its atEnterPosition.
  if (!play_) play_ = StartRoutine(Play());
}

// --- the ride -----------------------------------------------------------------------------------

SeesawController::SeesawDuck* SeesawController::NextToJumpOn() {
  return duckL.atEnterPosition ? &duckL : duckR.atEnterPosition ? &duckR : nullptr;
}

// One jumps at a time. Pets may be taken away whenever the player likes; this looks each time who is still there.
Routine SeesawController::Play() {
  const auto nobodyJumps = [this] { return !jumps_; };
  SetOpen(false);
  while (true) {
    if (SeesawDuck* duck = NextToJumpOn()) {
      // Set before the jump starts, because nobodyJumps is true while this is empty and the wait
      // would end at once.
      jumps_ = duck->pet;
      GoOnWith(*duck->pet, JumpOn(*duck->pet, *duck));
      co_await Until(nobodyJumps);
      // Each jump restarts the countdown: with 10 seconds, one pet seated at 0 and the other at 6,
      // both stay until 16.
      endTime_ = Time::Now() + seesawActionTimer;
      continue;
    }
    if (!duckL.inDuck && !duckR.inDuck) break;
    Rock();
    // Left and right are copies from before the wait, so a pet taken off its seat also wakes the
    // loop and Rock chooses anew.
    const auto somethingHappens = [this, left = duckL.inDuck, right = duckR.inDuck] {
      return NextToJumpOn() || duckL.inDuck != left || duckR.inDuck != right || Time::Now() >= endTime_;
    };
    co_await Until(somethingHappens);
    // A hop still waiting for its delay would otherwise play over whatever comes next.
    Tweens::Cancel(soloAnimationTweenId_);
    // Both seats are read afresh each round, since a pet may vanish during the wait. Each round
    // must leave its seat without a pet, or the same seat is picked again.
    while (Time::Now() >= endTime_ && (duckL.pet || duckR.pet)) {
      SeesawDuck& duck = duckL.pet ? duckL : duckR;
      PetBehaviour& pet = *duck.pet;
      if (duck.inDuck) {
        jumps_ = &pet;
        GoOnWith(pet, JumpOff(pet, duck));
        co_await Until(nobodyJumps);
      } else {  // too late
        CancelPetGoingToAction(&pet);
      }
    }
  }
  play_ = {};
  SetOpen(true);
  Rest();
}

void SeesawController::Rock() {
  if (duckL.inDuck && duckR.inDuck) {
    animationsController->SetAnimation("seesaw1", 0).SetLoop();
    return;
  }
  // Play calls this only while somebody sits, so if it isn't the left one, it is the right one.
  SeesawDuck& alone = duckL.inDuck ? duckL : duckR;
  soloAnimationTweenId_ = Tweens::Call(Use(*alone.pet), soloAnimationDelay, [this, &alone] {
                            AnimationsController& body = *alone.pet->GetAnimControl();
                            animationsController->SetAnimation("seesawSolo" + SideOf(alone), 0);
                            body.SetAnimation("adult00mapSeesawSolo", 0).SetOnComplete(Use(*alone.pet), [&body](auto&) {
                              body.SetAnimation("adult00mapSeesaw", 0).SetLoop();
                            });
                          }).Id();
}

Routine SeesawController::JumpOn(PetBehaviour& pet, SeesawDuck& duck) {
  AnimationsController& body = *pet.GetAnimControl();
  pet.SetRotation(IsLeft(duck) ? Rotation::Right : Rotation::Left);
  co_await Played(body, "adult00mapSeesawJumpStart");
  // The climb lasts as long as the jump clip, so both end together.
  ClimbOnto(pet, *duck.placeHolder, body.GetAnimationDuration("adult00mapSeesawJump"));
  co_await Played(body, "adult00mapSeesawJump");
  animationsController->SetAnimation("jumpIn" + SideOf(duck) + (Other(duck).inDuck ? "Top" : "Bottom"), 0);
  co_await Played(body, "adult00mapSeesawJumpEnd");
  body.SetAnimation("adult00mapSeesaw", 0).SetLoop();
  // The flags change before jumps_ is cleared, because Play then reads them; a pet still marked as
  // waiting would jump on again.
  duck.atEnterPosition = false;
  duck.inDuck = true;
  jumps_ = nullptr;
}

// While the other one sits below, this one leaves from above.
Routine SeesawController::JumpOff(PetBehaviour& pet, SeesawDuck& duck) {
  AnimationsController& body = *pet.GetAnimControl();
  const Vec3 landing = FindLanding(*duck.enterTransform);
  pet.SetRotation(IsLeft(duck) ? Rotation::Left : Rotation::Right);
  animationsController->SetAnimation("jumpOut" + SideOf(duck) + (Other(duck).inDuck ? "Top" : "Bottom"), 0);
  co_await Played(body, "adult00mapSeesawJumpStart");
  const float duration = body.GetAnimationDuration("adult00mapSeesawJump");
  ClimbDown(pet, duration);
  pet.SimulateMovementInFixedDuration(duration, landing, true, Vec3(0));
  co_await Played(body, "adult00mapSeesawJump");
  co_await Played(body, "adult00mapSeesawJumpEnd");
  PutDown(pet, landing);
  // Freed before jumps_ is cleared, else Play would find the pet still seated and send it off
  // twice.
  Free(duck);
  jumps_ = nullptr;
  Leave(pet);
}

// --- taken away ---------------------------------------------------------------------------------

void SeesawController::ResetObjectMidAction(PetBehaviour& pet) {
  SeesawDuck* duck = DuckOf(pet);
  if (!duck) return;
  PutDown(pet, FindLanding(*duck->enterTransform));
  // Read before Free clears it; only a pet that really sat makes the seesaw tip for the one left
  // behind.
  const bool sat = duck->inDuck;
  Free(*duck);
  // Without this Play would wait forever for a jump that was broken off.
  if (jumps_ == &pet) jumps_ = nullptr;
  if (!play_) SetOpen(true);  // it was taken again before it had landed
  if (sat && Other(*duck).inDuck) animationsController->SetAnimation("jumpOut" + SideOf(*duck) + "Top", 0);
}
void SeesawController::OnDisabled() {
  Ride::OnDisabled();
  play_ = {};  // ended with it
  SetOpen(true);
  Rest();
}
