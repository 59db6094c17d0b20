/*
 * Carries one particle source along with a pet and turns it to the pet's heading, frame by frame.
 */
#include "game/room/care/wet_paws.h"

REGISTER_COMPONENT(WetPaws);

void WetPaws::Follow(PetBehaviour& pet) {
  pet_ = &pet;
  object().SetPosition(pet.Position());
  Get<engine::Particles>()->Play();
}

void WetPaws::OnFrame() {
  auto* prints = Get<engine::Particles>();
  if (!prints->IsPlaying()) return;
  if (!pet_ || pet_->IsState({PetTypes::State::Dragged}) || pet_->Position().y > ON_THE_FLOOR) return prints->Stop();
  const Vec3 way = pet_->Position() - object().Position();
  object().SetPosition(pet_->Position());
  // A pet that stands still keeps its last angle; a step straight along z gives 90 degrees.
  if (way != Vec3(0)) object().SetLocalEuler({0, 0, glm::degrees(std::atan2(way.z, way.x))});
}
