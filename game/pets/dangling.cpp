// Dangling: a pet in the player's hand has weight. It stays behind a hand that moves, and swings out when the hand stops.
//
// "05dangle" tells how a body does that: in the middle it hangs still, at the beginning its feet have stayed behind, at the end they are
// ahead.
//
// A body that hangs is longer than one that stands, and is drawn higher above the floor. Its middle stays in the hand all the same: the
// whole drawing comes down by as much, as if it were nearer.

#include "game/pets/pet_behaviour.h"

class Dangling : public Component {
 public:
  static constexpr int TRACK = 5;
  static constexpr float FASTEST = 9;      // units a second; a faster hand pulls no harder
  static constexpr float LETS_GO = 0.16f;  // seconds until it is drawn where it stands

  Ref<PetBehaviour> pet;
  FIELDS(pet)

  void OnFrame() override {
    if (!pet || !pet->GetAnimControl()) return;
    const bool isHeld = pet->GetCurrentState() == PetTypes::State::Dragged;
    if (isHeld) Hold();
    else if (held_ > 0) LetGo();
    if (isHeld && !hangs_ && !State().Current(TRACK)) Begin();
    if (!hangs_) return;
    Swing(isHeld, std::min(Time::Delta(), 0.03f));
    if (!isHeld && std::abs(swing_) < 0.02f && std::abs(speed_) < 0.3f) return End();
    if (State().Current(TRACK) != hangs_) hangs_ = nullptr;  // it has got something else to carry
    else hangs_->trackTime = hangs_->end * 0.5f * (1 + swing_);
  }

 private:
  Object& Drawing() { return pet->GetAnimControl()->object(); }
  void Hold() {
    const engine::Skeleton& body = pet->GetAnimControl()->GetSkeletonAnimation()->Pose();
    const Vec2 at = body.BonePosition(body.FindBone("body"));
    if (held_ == 0) takenAt_ = at;
    held_ = LETS_GO;
    away_ = (takenAt_ - at) * Vec2(Drawing().LocalScale());
    Drawing().SetLocalPosition(Vec3(away_, 0));
  }
  void LetGo() {
    held_ = std::max(0.0f, held_ - Time::Delta());
    Drawing().SetLocalPosition(Vec3(away_ * (held_ / LETS_GO), 0));
  }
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
  Vec2 takenAt_{0, 0}, away_{0, 0};  // where the middle of its body was when it was taken; how far the drawing is from its place
  float held_ = 0;                   // above 0 until the drawing is back there
};
REGISTER_COMPONENT(Dangling);
