// ComesAlong: rooms are long, and the player looks about. When no pet has been in the picture for a while, the nearest of those who have
// nothing to do comes. Nobody sees how it gets to the picture's edge, so that takes no time.
//
// Who comes back to the game is greeted: when the curtain opens, the nearest pet that is awake stands there already and is glad.

#include "game/core/panels/turns.h"
#include "game/core/room_contract.h"
#include "game/pets/room_pet_behaviour.h"

class ComesAlong : public Component {
 public:
  static constexpr float LONGEST_MISSED = 2.5f;  // seconds
  static constexpr float OUTSIDE = 0.1f;         // where it begins to walk, as a part of the picture's width
  static constexpr float HELLO = 2.5f;           // seconds in which nothing else wants to be looked at

  Ref<Pet::RoomPetBehaviour> pet;
  FIELDS(pet)

  void OnFirstRun() override {
    RoomContract::onResumed.Add(*this, [this] {
      if (pet && Camera::Main() && IsNearest()) StartRoutine(Greet());
    });
  }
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
      if (one && one != pet && IsInView(*one)) return false;
    return IsNearest();
  }
  bool IsNearest() const {
    for (const auto& one : Pet::RoomPetBehaviour::petsInRoom)
      if (one && one != pet && IsAtLeisure(*one) && Way(*one) < Way(*pet)) return false;
    return IsAtLeisure(*pet);
  }
  void Come() {
    missed_ = 0;
    ComeNearer(pet->Position().x < Camera::Main()->object().Position().x ? -OUTSIDE : 1 + OUTSIDE);
    pet->RandomizeWalkTarget();
  }
  // To a place across the picture, unless it is nearer to the middle already.
  void ComeNearer(float across) {
    const Camera& camera = *Camera::Main();
    const Vec3 eye = camera.object().Position(), at = pet->Position();
    const Vec3 place = camera.ViewportToWorld({across, 0.5f}, at.z - eye.z);
    Vec3 free;
    if (std::abs(at.x - eye.x) <= std::abs(place.x - eye.x) || !engine::Walking::Nearest({place.x, at.y, at.z}, 2, free)) return;
    pet->SetToIdle(true);
    pet->SetPosition({free.x, at.y, free.z});
  }
  Routine Greet() {
    Turns::LetPass(HELLO);
    ComeNearer(pet->Position().x < Camera::Main()->object().Position().x ? 0.3f : 0.7f);
    pet->SetToIdle(true);
    pet->SetState(PetTypes::State::AnimatingMovement);
    auto& idles = pet->animNames.idle;
    const std::string idle = idles.GetByIndex(Random::Range(1, std::min(5, idles.GetListCount())));
    co_await Played(*pet->GetAnimControl(), idle);
    if (pet->GetCurrentState() == PetTypes::State::AnimatingMovement) pet->SetState(PetTypes::State::Idling);
  }
  float missed_ = 0;
};
REGISTER_COMPONENT(ComesAlong);
