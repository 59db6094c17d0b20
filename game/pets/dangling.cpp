// Dangling: a pet in the player's hand has weight. It stays behind a hand that moves, and swings out when the hand stops.
//
// "05dangle" tells how a body does that: in the middle it hangs still, at the beginning its feet have stayed behind, at the end they are
// ahead.

#include "game/pets/pet_behaviour.h"

class Dangling : public Component {
 public:
  static constexpr int TRACK = 5;
  static constexpr float FASTEST = 9;  // units a second; a faster hand pulls no harder

  Ref<PetBehaviour> pet;
  FIELDS(pet)

  void OnFrame() override {
    if (!pet || !pet->GetAnimControl()) return;
    const bool isHeld = pet->GetCurrentState() == PetTypes::State::Dragged;
    if (isHeld && !hangs_ && !State().Current(TRACK)) Begin();
    if (!hangs_) return;
    Swing(isHeld, std::min(Time::Delta(), 0.03f));
    if (!isHeld && std::abs(swing_) < 0.02f && std::abs(speed_) < 0.3f) return End();
    if (State().Current(TRACK) != hangs_) hangs_ = nullptr;  // it has got something else to carry
    else hangs_->trackTime = hangs_->end * 0.5f * (1 + swing_);
  }

 private:
  engine::AnimationState& State() { return pet->GetAnimControl()->GetSkeletonAnimation()->State(); }
  void Begin() {
    hangs_ = State().Set(TRACK, "05dangle", false);
    hangs_->speed = 0;
    swing_ = speed_ = 0;
    x_ = pet->Position().x;
  }
  void End() {
    State().Clear(TRACK);
    hangs_ = nullptr;
  }
  // A spring; below 0 the feet are behind. A small pet swings faster, and one that has been let go has its feet on the ground at once.
  void Swing(bool isHeld, float seconds) {
    if (seconds <= 0) return;
    const float x = pet->Position().x, forward = pet->GetRotationEnum() == PetTypes::Rotation::Right ? 1 : -1;
    const float pull = isHeld ? Clamp((x - std::exchange(x_, x)) / seconds / FASTEST, -1.0f, 1.0f) * forward : 0;
    const float stiff = isHeld ? (pet->IsAdult() ? 70 : 120) : 400, damp = isHeld ? (pet->IsAdult() ? 3.5f : 5) : 32;
    speed_ += seconds * (stiff * (-pull - swing_) - damp * speed_);
    swing_ = Clamp(swing_ + seconds * speed_, -1.0f, 1.0f);
  }

  engine::Entry hangs_;
  float swing_ = 0, speed_ = 0, x_ = 0;
};
REGISTER_COMPONENT(Dangling);
