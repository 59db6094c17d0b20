#pragma once
// The room's bed: one activity with several places. A pet that is tired walks to the nearest free place, jumps in and sleeps until
// somebody wakes it; one that is dropped on the bed lies down at once; one that slept when the game was saved lies there again.
//
// The bed serves several pets at a time, so it has no assigned pet: each pet remembers its place by number. Asking for the start
// position takes a place, so it is asked once for each way to the bed.

#include "game/core/mono_singleton.h"
#include "game/pets/room_pet_behaviour.h"
#include "game/things/activity.h"

struct BedSlot {
  Ref<Object> slot;  // bears the name of the bone it follows; its parent carries the bed's skeleton
  int sortOrder = 0;
  FIELDS(NEEDED(slot), sortOrder)
  bool occupied = false;
};

class BedController : public Activity, public SleepPlaces {
 public:
  std::vector<BedSlot> bedSlots;
  std::vector<PetTypes::Rotation> bedRotations;
  MORE_FIELDS(Activity, NEEDED(bedSlots), bedRotations)
  static inline Ref<BedController> instance;  // the one created last

  BedController() { needsMouth = true; }
  void OnCreated() override;
  void OnEnded() override;

  void AssignPetToAction(PetBehaviour& pet) override;
  bool CanPetBeAssigned() override { return true; }
  bool CanPetBeSnappedOn() override { return true; }
  void OnSnapPetToAction(PetBehaviour&) override {}
  void ResetActionController(PetBehaviour& pet) override;
  Vec3 GetActionStartPosition(PetBehaviour& pet) override;
  void ResetObjectMidAction(PetBehaviour& pet) override;
  void ResetObject() override;

  bool HasBed(int index) const override {
    return index >= 0 && index < static_cast<int>(bedSlots.size()) && bedSlots[static_cast<std::size_t>(index)].slot;
  }
  void OccupyBed(int index) override;
  void FreeBed(int index) override;
  Vec3 GetBedPosition(int index) const override { return GetBedTransform(index)->Position(); }
  Object* GetBedTransform(int index) const;  // a wrong number gives the first place
  int GetSortOrder(int index) const;
  PetTypes::Rotation GetBedRotation(int index) const override;
  Object* GetNearestBedPositionTransform(Pet::RoomPetBehaviour& pet);

  void EnableBedBoneFollower(Pet::RoomPetBehaviour& pet) override;
  void SetSleepSortingOrder(Pet::RoomPetBehaviour& pet);
  void JumpOutOfBedAndFinishSleeping(Pet::RoomPetBehaviour& pet) override { GoOnWith(pet, JumpOut(pet)); }
  void ExecuteMidSnapAction(Pet::RoomPetBehaviour& pet) override;

 protected:
  Routine Course(PetBehaviour& pet) override;

 private:
  Routine JumpIntoBedAfterWalking(Pet::RoomPetBehaviour& pet);
  Routine ExecuteSleepSequence(Pet::RoomPetBehaviour& pet);
  Routine JumpOut(Pet::RoomPetBehaviour& pet);
  const BedSlot& SlotAt(int index) const;
  void FollowSlotBone(Pet::RoomPetBehaviour& pet);
};

// The bed's own movement: it bounces when a pet jumps in and wiggles when it is tapped.
class BedAnimController : public MonoSingleton<BedAnimController> {
 public:
  Ref<AnimationsController> animControl;
  FIELDS(animControl)
  void OnPointerClick(PointerEvent&) override { OnClick(); }
  void PlayJumpAnimation();
  void ResetJumpAnimation();
  void OnClick();
};
