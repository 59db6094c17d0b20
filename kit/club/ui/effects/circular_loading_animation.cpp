/*
 * Lets dots fly out, turn and close in an endless round, where MoveOut, Rotate and MoveIn each
 * start the next on completion. StartAnimation begins it, and OnDisabled cancels the tweens and
 * gathers the dots in the middle. Nothing here starts it again after that, so StartAnimation must
 * be called anew.
 */
#include "kit/club/ui/effects/circular_loading_animation.h"

#include <numbers>

namespace Quillon::Subscription::UI {

REGISTER_COMPONENT(CircularLoadingAnimation).Operation("StartAnimation", &CircularLoadingAnimation::StartAnimation);

void CircularLoadingAnimation::StartAnimation() {
  if (!holder) return;
  if (children_.empty()) children_ = holder->Children();
  // A second start would otherwise run two rounds at once on the same dots.
  CancelAll();
  MoveOut();
}

void CircularLoadingAnimation::CancelAll() {
  if (holder) engine::Tweens::Cancel(*holder);
  for (const auto& dot : children_)
    if (dot) engine::Tweens::Cancel(*dot);
}

void CircularLoadingAnimation::MoveOut() {
  float angle = initialAngleOffset * std::numbers::pi_v<float> / 180;
  // The angle moves on even for a missing dot, which leaves a gap and the others in place. Four
  // dots stand 90 degrees apart, at (50, 0), (0, 50) and so on.
  for (std::size_t i = 0; i < children_.size(); ++i, angle += 2 * std::numbers::pi_v<float> / static_cast<float>(children_.size())) {
    if (!children_[i]) continue;
    children_[i]->SetLocalPosition({0, 0, 0});
    auto tween = engine::Tweens::MoveLocal(*children_[i], {radius * std::cos(angle), radius * std::sin(angle), 0}, moveInOutTime);
    tween.SetEase(engine::Ease::InOutSine).SetDelay(delay).SetUnscaled().For(*this);
    // All dots take equally long, so the last one's tween can speak for them all.
    if (i + 1 == children_.size()) tween.OnComplete([this] { Rotate(); });
  }
}

void CircularLoadingAnimation::Rotate() {
  if (!holder) return;
  // The turn adds to the present angle, so each round goes on from where the last one ended.
  engine::Tweens::RotateEuler(*holder, holder->LocalEuler() + engine::Vec3(0, 0, rotateByDegrees), rotateTime)
      .SetEase(engine::Ease::InOutSine)
      .SetUnscaled()
      .For(*this)
      .OnComplete([this] { MoveIn(); });
}

void CircularLoadingAnimation::MoveIn() {
  for (std::size_t i = 0; i < children_.size(); ++i) {
    if (!children_[i]) continue;
    auto tween = engine::Tweens::MoveLocal(*children_[i], {0, 0, 0}, moveInOutTime);
    tween.SetEase(engine::Ease::InOutSine).SetUnscaled().For(*this);
    if (i + 1 == children_.size()) tween.OnComplete([this] { MoveOut(); });
  }
}

void CircularLoadingAnimation::OnDisabled() {
  CancelAll();
  for (const auto& dot : children_)
    if (dot) dot->SetLocalPosition({0, 0, 0});
}

}  // namespace Quillon::Subscription::UI
