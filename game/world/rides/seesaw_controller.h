#pragma once
// The seesaw. The first pet that comes invites a second one. They jump on one after the other, rock for as long as the ride lasts after the
// last one sat down, and jump off again, the left one first. One that stays alone hops once and looks at the empty seat.

#include "game/world/rides/ride.h"

class SeesawController : public Ride {
 public:
  struct SeesawDuck {
    Ref<Object> enterTransform, placeHolder;  // beside the seat, on it
    Ref<PetBehaviour> pet;                    // comes, waits or sits
    bool atEnterPosition = false, inDuck = false;
    FIELDS(NEEDED(enterTransform), NEEDED(placeHolder))
  };
  SeesawDuck duckL, duckR;
  float seesawActionTimer = 10, soloAnimationDelay = 1.5f;
  MORE_FIELDS(Ride, duckL, duckR, seesawActionTimer, soloAnimationDelay)

  void AssignPetToAction(PetBehaviour& pet) override;
  void OnSnapPetToAction(PetBehaviour& pet) override;
  Vec3 GetActionStartPosition(PetBehaviour& pet) override;
  bool CanPetBeAssigned() override { return (!duckL.pet || !duckR.pet) && !IsAssignBlockedByPlayer(); }
  bool CanPetBeSnappedOn() override { return !IsTaken(duckL) || !IsTaken(duckR); }
  void ResetObjectMidAction(PetBehaviour& pet) override;
  void OnDisabled() override;

 protected:
  void Rest() override { animationsController->SetAnimation("idle", 0).SetLoop(); }
  Routine Course(PetBehaviour& pet) override;

 private:
  static bool IsTaken(const SeesawDuck& duck) { return duck.atEnterPosition || duck.inDuck; }
  static void Free(SeesawDuck& duck) { duck.pet = nullptr, duck.atEnterPosition = duck.inDuck = false; }
  bool IsLeft(const SeesawDuck& duck) const { return &duck == &duckL; }
  const std::string& SideOf(const SeesawDuck& duck) const {
    return EnumName(IsLeft(duck) ? PetTypes::Rotation::Left : PetTypes::Rotation::Right);
  }
  SeesawDuck& Other(const SeesawDuck& duck) { return IsLeft(duck) ? duckR : duckL; }
  SeesawDuck* DuckOf(const PetBehaviour& pet);
  SeesawDuck& GetCloserSeesawDuckOnAssign(const PetBehaviour& pet);
  SeesawDuck& GetCloserSeesawDuckOnSnap(const PetBehaviour& pet);
  void TryAssigningCompanion(PetBehaviour& pet);

  Routine Play();
  SeesawDuck* NextToJumpOn();
  void Rock();
  Routine JumpOn(PetBehaviour& pet, SeesawDuck& duck);
  Routine JumpOff(PetBehaviour& pet, SeesawDuck& duck);

  Ref<PetBehaviour> jumps_;  // on or off
  double endTime_ = 0;
  int soloAnimationTweenId_ = 0;
  RoutineHandle play_;
};
