/*
 * Brings one cat at a time to a drawn entrance and runs the machine, its hum and the cat's clip
 * side by side. The entrance drawn on the way decides direction and clips in Course. The machine's
 * clip ends the hum through Rest, the cat's clip ends the visit.
 */
#include "game/room/toys/massager_controller.h"

#include "game/core/sound/sounds_controller.h"

REGISTER_COMPONENT(MassagerController);

// Asked more than once on the way: only a new guest draws lots.
Vec3 MassagerController::GetActionStartPosition(PetBehaviour& pet) {
  if (guest_ != &pet) entry_ = static_cast<std::size_t>(Random::Range(0, static_cast<int>(enterPositions.size())));
  guest_ = &pet;
  const Vec3 entry = enterPositions.at(entry_)->Position();
  const bool isSmall = pet.stage == PetTypes::Stage::Child;
  // A child coming in at entry 1 stands 0.3 further left: an entry at x 2 gives 1.7.
  return {entry.x - (isSmall && entry_ == 1 ? 0.3f : 0), 0, entry.z};
}

Routine MassagerController::Course(PetBehaviour& pet) {
  const auto& cat = pet.animNames.toys.cats.massager;
  const bool fromLeft = entry_ == 0;
  Begin(pet);
  pet.SetParent(parent.get());
  pet.SetRotation(fromLeft ? PetTypes::Rotation::Right : PetTypes::Rotation::Left);
  Sound("VQ-massager-on-off");
  Hum(true);
  animationsController->SetAnimation(fromLeft ? "massager1" : "massager2", 0).SetOnComplete(*this, [this](auto&) {
    Sound("VQ-massager-on-off");
    Rest();
  });
  co_await Played(*pet.GetAnimControl(), fromLeft ? cat.massager1 : cat.massager2);
  // Forgotten, so that even the same cat draws anew next time.
  guest_ = nullptr;
  Finish(pet);
}

void MassagerController::Rest() {
  guest_ = nullptr;
  Hum(false);
  animationsController->SetAnimation("idle", 0).SetLoop();
}

void MassagerController::Hum(bool hums) {
  auto* sounds = Sounds::SoundsController::instance.get();
  AudioSource* source = animationsController->Get<AudioSource>();
  // Without an AudioSource it stays silent; starting and stopping must name the same one.
  if (!sounds || !source) return;
  if (hums) sounds->PlayOnce("VQ-massager-hum", true, source);
  else sounds->StopPlaying("VQ-massager-hum", source);
}
