#pragma once
// The Ferris wheel. It turns without end, a quarter at a time. Between two quarters it stands for somebody: whose rounds are over jumps
// out of the cabin at the step, and who waits there climbs into it.

#include "game/core/places.h"
#include "game/world/rides/ride.h"

class FerrisWheelController : public Ride {
 public:
  static constexpr const char* SPIN_LOOP_SOUND_DEFAULT = "VQ-map-ferris-wheel-active";
  static constexpr const char* SPIN_LOOP_SOUND_SPECIAL = "VQ-map-ferris-wheel-Special1-active";

  struct Cabin {
    Ref<Object> placeHolder;  // the seat
    Ref<PetBehaviour> pet;
    int roundsSpun = 0;
    FIELDS(placeHolder)
  };
  std::vector<Cabin> cabins;  // four: number 1 to 4 in the names of the wheel's animations
  Ref<Object> jumpOutBoneFollower, exitPos;
  int spinWheelRoundsAmount = 1;
  std::vector<std::string> happyAnimations;
  std::string decorItem;  // its id: the look chooses the music
  MORE_FIELDS(Ride, NEEDED(cabins), NEEDED(jumpOutBoneFollower), NEEDED(exitPos), spinWheelRoundsAmount, NEEDED(happyAnimations), decorItem)

  void OnFirstRun() override;
  void OnEnabled() override;
  bool CanPetBeAssigned() override { return GetOccupiedCabinAmount() < cabins.size() && Ride::CanPetBeAssigned(); }
  bool CanPetBeSnappedOn() override { return GetOccupiedCabinAmount() < cabins.size() && Ride::CanPetBeSnappedOn(); }
  void ResetObjectMidAction(PetBehaviour& pet) override;
  std::size_t GetOccupiedCabinAmount() const;

 protected:
  void Rest() override {}  // it never does
  Routine Course(PetBehaviour& pet) override;

 private:
  Routine Turn();
  Routine ClimbIn(PetBehaviour& pet, Cabin& cabin);
  Routine JumpOut(PetBehaviour& pet, Cabin& cabin);
  void StandFor(PetBehaviour& pet, const std::string& wheelAnimation);
  void PlayLightsAnimation();
  void PlayRotationSound(Decor::Theme theme);

  int spinIndex_ = 1;
  Ref<PetBehaviour> standsFor_;  // who climbs in or out now
  bool hasBegun_ = false;
};
