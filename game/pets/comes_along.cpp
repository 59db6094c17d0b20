// ComesAlong: rooms are long, and the player looks about. When no pet has been in the picture for a while, the nearest of those who have
// nothing to do comes. Nobody sees how it gets to the picture's edge, so that takes no time.

#include "game/pets/room_pet_behaviour.h"

class ComesAlong : public Component {
 public:
  static constexpr float LONGEST_MISSED = 2.5f;  // seconds
  static constexpr float OUTSIDE = 0.1f;         // where it begins to walk, as a part of the picture's width

  Ref<Pet::RoomPetBehaviour> pet;
  FIELDS(pet)

  void OnFrame() override {
    missed_ = pet && Camera::Main() && IsMissed() ? missed_ + Time::Delta() : 0;
    if (missed_ >= LONGEST_MISSED) Come();
  }

 private:
  static bool IsInView(const Pet::RoomPetBehaviour& one) {
    const float x = Camera::Main()->WorldToViewport(one.Position()).x;
    return x >= 0 && x <= 1;
  }
  static bool IsAtLeisure(const Pet::RoomPetBehaviour& one) {
    return one.IsState({PetTypes::State::Idling, PetTypes::State::Walking}) && one.stage != PetTypes::Stage::Baby;
  }
  static float Way(const Pet::RoomPetBehaviour& one) { return std::abs(one.Position().x - Camera::Main()->object().Position().x); }
  bool IsMissed() const {
    if (!IsAtLeisure(*pet) || IsInView(*pet)) return false;
    for (const auto& one : Pet::RoomPetBehaviour::petsInRoom)
      if (one && one != pet && (IsInView(*one) || (IsAtLeisure(*one) && Way(*one) < Way(*pet)))) return false;
    return true;
  }
  void Come() {
    missed_ = 0;
    const Camera& camera = *Camera::Main();
    const Vec3 eye = camera.object().Position(), at = pet->Position();
    const Vec3 edge = camera.ViewportToWorld({at.x < eye.x ? -OUTSIDE : 1 + OUTSIDE, 0.5f}, at.z - eye.z);
    Vec3 free;
    if (std::abs(at.x - eye.x) > std::abs(edge.x - eye.x) && engine::Walking::Nearest({edge.x, at.y, at.z}, 2, free)) {
      pet->SetToIdle(true);
      pet->SetPosition({free.x, at.y, free.z});
    }
    pet->RandomizeWalkTarget();
  }
  float missed_ = 0;
};
REGISTER_COMPONENT(ComesAlong);
