#pragma once
// Moves the interfaces of pets in neighbouring beds apart, so that they don't overlap.

#include "game/core/mono_singleton.h"

namespace Pet {

class RoomPetBehaviour;

struct TakenBed {
  int bedIndex;
  RoomPetBehaviour* petBehaviour;
};
struct PosAdjustmentCorrelation {  // when both beds are taken, their pets' interfaces move by these
  int bedIndex1 = 0, bedIndex2 = 1;
  Vec2 posAdjustment1{0, 0}, posAdjustment2{0, 0};
  FIELDS(bedIndex1, bedIndex2, posAdjustment1, posAdjustment2)
};

class PetSleepUIPosController : public MonoSingleton<PetSleepUIPosController> {
 public:
  std::vector<PosAdjustmentCorrelation> posAdjustments;
  FIELDS(posAdjustments)
  void AdjustSleepingUIPositions(const std::vector<RoomPetBehaviour*>& activePets);
  static std::vector<TakenBed> GetTakenBeds(const std::vector<RoomPetBehaviour*>& activePets);
  static bool DoesBedsContainIndex(int index, const std::vector<TakenBed>& takenBeds);
};

}  // namespace Pet
