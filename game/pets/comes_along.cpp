// ComesAlong: rooms are long, the player looks about, and pets are where the player is. Who asks for something follows the view. When
// nobody has been in the picture for a while, the nearest of those who have nothing to do comes; one that sleeps out of sight, all alone,
// gets up for that.
//
// Nobody sees how a pet gets to the picture's edge, or to a thing outside, so that takes no time.
//
// Whoever comes is greeted, be it from the village, a little game, the start screen or the wardrobe: when the curtain opens, the nearest pet
// that is awake stands there already and is glad.

#include "game/core/branches.h"
#include "game/core/panels/turns.h"
#include "game/core/session/game_manager.h"
#include "game/pets/room_pet_behaviour.h"

class ComesAlong : public Component {
 public:
  static constexpr float LONGEST_MISSED = 2.5f, LONGEST_ASLEEP = 15;  // seconds
  static constexpr float OUTSIDE = 0.12f;                             // where nothing of a pet is seen, as a part of the picture's width
  static constexpr float WORTH_SKIPPING = 1;
  static constexpr float HELLO = 2.5f;  // seconds in which nothing else wants to be looked at

  Ref<Pet::RoomPetBehaviour> pet;
  FIELDS(pet)

  void OnLateFrame() override {  // when the view has its place
    if (!pet || !Camera::Main()) return;
    if (std::exchange(wasPlayerAway_, IsPlayerAway()) && !wasPlayerAway_ && IsNearest()) StartRoutine(Greet());
    SkipUnseenWay();
    missed_ = IsMissed() ? missed_ + Time::Delta() : 0;
    if (missed_ < (IsAsleep(*pet) ? LONGEST_ASLEEP : LONGEST_MISSED)) return;
    missed_ = 0;
    if (IsAsleep(*pet)) pet->WakeUp();
    else pet->RandomizeWalkTarget({EdgeOfPicture(0.15f), EdgeOfPicture(0.85f)});
  }

 private:
  static bool IsPlayerAway() {
    if (ActiveBranch::IsBirthdaySequenceActive()) return false;  // the player is the party's guest
    return GameManager::instance->IsGamePaused() || ActiveBranch::IsAnyBranchActive();
  }
  static bool IsInView(const Pet::RoomPetBehaviour& one) {
    const float x = Camera::Main()->WorldToViewport(one.Position()).x;
    return x >= 0 && x <= 1;
  }
  static bool IsAtLeisure(const Pet::RoomPetBehaviour& one) {
    return one.IsState({PetTypes::State::Idling, PetTypes::State::Walking}) && one.stage != PetTypes::Stage::Baby;
  }
  static bool IsAsleep(const Pet::RoomPetBehaviour& one) {
    return one.GetCurrentState() == PetTypes::State::Sleeping && one.GetUiModule() && one.GetUiModule()->WakeUpButtonEnabled();
  }
  float EdgeOfPicture(float part) const {  // where the pet is
    const Vec3 seen = Camera::Main()->WorldToViewport(pet->Position());
    return Camera::Main()->ViewportToWorld({part, seen.y}, seen.z).x;
  }
  static float Way(const Pet::RoomPetBehaviour& one) { return std::abs(one.Position().x - Camera::Main()->object().Position().x); }
  bool IsMissed() const {
    if (!(IsAtLeisure(*pet) || IsAsleep(*pet)) || IsInView(*pet)) return false;
    if (pet->GetCurrentNeed()) return true;
    for (const auto& one : Pet::RoomPetBehaviour::petsInRoom)
      if (one && one != pet && (IsInView(*one) || (IsAtLeisure(*one) && (IsAsleep(*pet) || Way(*one) < Way(*pet))))) return false;
    return true;
  }
  bool IsNearest() const {
    const auto greets = [](const auto& one) { return one->GetCurrentState() == PetTypes::State::AnimatingMovement; };
    for (const auto& one : Pet::RoomPetBehaviour::petsInRoom)
      if (one && one != pet && (greets(one) || (IsAtLeisure(*one) && Way(*one) < Way(*pet)))) return false;
    return IsAtLeisure(*pet);
  }

  Routine Greet() {
    Turns::LetPass(HELLO);
    pet->SetToIdle(true);
    pet->StandInPicture();
    pet->SetState(PetTypes::State::AnimatingMovement);
    auto& idles = pet->animNames.idle;
    const std::string idle = idles.GetByIndex(Random::Range(1, std::min(5, idles.GetListCount())));
    co_await Played(*pet->GetAnimControl(), idle);
    if (pet->GetCurrentState() == PetTypes::State::AnimatingMovement) pet->SetState(PetTypes::State::Idling);
  }

  void SkipUnseenWay() {
    if (!pet->IsPetWalkingOrFlying() || !pet->IsState({PetTypes::State::Walking, PetTypes::State::WalkingToAction})) return;
    const float left = EdgeOfPicture(-OUTSIDE), right = EdgeOfPicture(1 + OUTSIDE);
    const Vec3 at = pet->Position(), aim = pet->agent->Destination();
    if (at.x > left && at.x < right) return;
    const float x = at.x <= left ? std::min(left, aim.x) : std::max(right, aim.x);
    Vec3 there;
    if (engine::Walking::Nearest({x, at.y, at.z}, 2, there) && IsShorterFrom(there, aim)) pet->SetPosition(there);
  }
  // What is nearer as the crow flies may be on the wrong side of a thing. Who is shut in between things gets out.
  bool IsShorterFrom(Vec3 there, Vec3 aim) const {
    engine::WalkAgent& agent = *pet->agent;
    const Vec3 at = pet->Position();
    Vec3 end = aim;
    if (std::abs(there.x - at.x) <= WORTH_SKIPPING || !engine::Walking::Nearest(aim, 8, end)) return false;
    const float left = agent.CanReach(end) ? agent.RemainingDistance() : kInfinity;
    pet->object().SetPosition(there);
    agent.SetDestination(aim);
    const bool isShorter = agent.RemainingDistance() + WORTH_SKIPPING < left && agent.CanReach(end);
    pet->object().SetPosition(at);
    agent.SetDestination(aim);
    return isShorter;
  }
  float missed_ = 0;
  bool wasPlayerAway_ = true;  // before the room was entered
};
REGISTER_COMPONENT(ComesAlong);
