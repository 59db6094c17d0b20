#include "game/pets/pet_need.h"

#include "game/core/view/camera_movement_controller.h"
#include "game/pets/room_pet_behaviour.h"

namespace Pet {

void PetNeed::SetDecreaseRate(float passedTime, bool initial, bool tutorialFinished) {
  float duration = tutorialFinished ? Random::Range(60.0f, 75.0f) : NEED_DECREASE_TIME_DURING_TUTORIAL;
  // Eggs ask for nothing: those that wait from the first day on would make the first pet's life slow.
  const auto& pets = RoomPetBehaviour::petsInRoom;
  const auto hatched = std::count_if(pets.begin(), pets.end(), [](auto& pet) { return pet && pet->stage != PetTypes::Stage::Baby; });
  duration *= 1 + 0.4f * static_cast<float>(std::max<std::ptrdiff_t>(1, hatched) - 1);
  if (initial && tutorialFinished) duration = std::max(0.0f, duration - std::max(0.0f, passedTime));
  decreaseRate = 1 / duration;
}

void PetNeed::Decrease() {
  // An infinite rate takes the value to 0 at once, also in a frame without length.
  if (!locked) value = decreaseRate < kInfinity ? std::max(0.0f, value - Time::Delta() * decreaseRate) : 0;
}

bool PetNeed::CanPerform() {
  UnboxGift();
  if (locked) return false;
  return value <= NEED_ACTIVATION_THRESHOLD || RoomPetBehaviour::tutorialProgress < RoomPetBehaviour::MAX_TUTORIAL_STEP;
}

void PetNeed::UnboxGift() {
  if (!correspondingGiftBox || correspondingGiftBox->IsUnboxed()) return;
  correspondingGiftBox->Unbox(true);
  if (CameraMovementController::instance)
    CameraMovementController::instance->UpdateHorizontalPosition(correspondingGiftBox->object().Position().x, 0.4f);
}

}  // namespace Pet
