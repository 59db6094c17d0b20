/*
 * Collects the pets that lie in beds, sums per bed the shifts of the configured pairs whose two
 * beds are both taken, and sends each pet's interface to its lowered place plus that sum.
 */
#include "game/pets/pet_sleep_ui_pos_controller.h"

#include "game/pets/room_pet_behaviour.h"

namespace Pet {

REGISTER_COMPONENT(PetSleepUIPosController);

namespace {
constexpr Vec2 kLying{0, -1.15f};  // what floats above a pet comes down to it
}

// A bed that is only reserved doesn't count: GetBedPositionIndex gives -1 until the pet is in it.
std::vector<TakenBed> PetSleepUIPosController::GetTakenBeds(const std::vector<RoomPetBehaviour*>& activePets) {
  std::vector<TakenBed> taken;
  for (RoomPetBehaviour* pet : activePets)
    if (pet->GetBedPositionIndex() != -1) taken.push_back({pet->GetBedPositionIndex(), pet});
  return taken;
}
bool PetSleepUIPosController::DoesBedsContainIndex(int index, const std::vector<TakenBed>& takenBeds) {
  return std::any_of(takenBeds.begin(), takenBeds.end(), [&](const TakenBed& bed) { return bed.bedIndex == index; });
}

void PetSleepUIPosController::AdjustSleepingUIPositions(const std::vector<RoomPetBehaviour*>& activePets) {
  const std::vector<TakenBed> taken = GetTakenBeds(activePets);
  std::map<int, Vec2> offsets;
  for (const PosAdjustmentCorrelation& pair : posAdjustments) {
    if (!DoesBedsContainIndex(pair.bedIndex1, taken) || !DoesBedsContainIndex(pair.bedIndex2, taken)) continue;
    // A bed in several pairs adds up their shifts: with pairs 0-1 and 1-2 all taken, bed 1 gets
    // posAdjustment2 of the first and posAdjustment1 of the second.
    offsets.try_emplace(pair.bedIndex1, 0, 0).first->second += pair.posAdjustment1;
    offsets.try_emplace(pair.bedIndex2, 0, 0).first->second += pair.posAdjustment2;
  }
  for (const TakenBed& bed : taken) {
    PetUiModule* interface = bed.petBehaviour->GetUiModule();
    if (!interface) continue;
    const auto offset = offsets.find(bed.bedIndex);
    interface->AdjustPosition(offset == offsets.end() ? kLying : kLying + offset->second);
  }
}

}  // namespace Pet
