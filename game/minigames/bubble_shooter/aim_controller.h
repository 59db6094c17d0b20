#pragma once
// AimController: a drag to the side turns the cat's throwing arm, wherever on the screen it happens. A tap that trembles is no drag. Who
// taps on a fruit wants that one: the arm turns to it by itself and throws.

#include <map>

#include "game/core/skeleton/animations_controller.h"
#include "game/core/words.h"

namespace MiniGames::BubbleShooter {
class Target;
struct Flight;
}  // namespace MiniGames::BubbleShooter

class AimController : public Component {
 public:
  static constexpr float MOVEMENT_BEGIN_THRESHOLD = 0.015f;
  static constexpr float TURN_SPEED = 16;  // units of aimBone a second, when the arm turns by itself
  static constexpr int TURN_TRACK = 1;
  static constexpr float LATE_TURN = 0.07f;  // so far past the middle, as a part of aimRange, the cat turns round

  Ref<Object> aimBone;          // moves along its x; the arm shows where it is
  Vec2 aimRange{-4, 4};         // of that x
  Ref<Object> hand;             // the arm, turned about its shoulder
  Vec2 rotationRange{80, -80};  // degrees, for both ends of aimRange
  Ref<Object> hintHandBrush;
  float sensitivityAndroid = 10.8f;                        // units of aimBone for a drag as long as the view is high
  float currentBeginThreshold = MOVEMENT_BEGIN_THRESHOLD;  // what counts as a drag, as a part of the view's height
  Ref<AnimationsController> cat;
  std::string turnAnimation;  // its time is the aim
  FIELDS(NEEDED(aimBone), aimRange, NEEDED(hand), rotationRange, hintHandBrush, sensitivityAndroid, currentBeginThreshold, cat,
         turnAnimation)

  void OnFirstRun() override;
  void OnFrame() override;
  void OnAim();
  void AimAt(const MiniGames::BubbleShooter::Target& fruit);  // and throw
  bool IsTurning() const { return wantedAim_.has_value(); }  // to a fruit, which it is going to throw at
  bool IsLearnt() const { return aimLearnt_ || hintHandBrushShown_; }
  void SetEulerAngles();
  void ClampAimBonePos();
  bool StopEulerChangeY() const;  // straight up, a drag up or down says nothing
  float GetBiggestDelta() const { return latestDelta_.x; }

 private:
  bool IsAiming(const engine::Touch& touch);
  void TurnToFruit();
  void TurnCat(float part);
  void ShowAim(float part);
  float PartOf(float aim) const;  // of aimRange
  MiniGames::BubbleShooter::Flight FlightAt(float aim) const;
  float FindAim(const MiniGames::BubbleShooter::Target& fruit) const;

  struct Finger {
    Vec2 way{0, 0};
    bool aims = false;
  };
  std::map<int, Finger> fingers_;
  bool hintHandBrushShown_ = false, aimLearnt_ = false;
  std::optional<float> wantedAim_;  // for the fruit that was tapped
  Vec2 latestDelta_{0, 0};
  engine::Entry turn_;
  bool looksRight_ = false, isDrawnRight_ = false;  // a turn takes a moment
};
