/*
 * Jumps to a new random offset at each interval, within a reach that a tween carries from amount.x
 * to amount.y after each enabling.
 */
#include "game/core/life/object_shake.h"

REGISTER_COMPONENT(ObjectShake);

void ObjectShake::OnEnabled() {
  currentAmount_ = 0;
  Tweens::Value(*this, amount.x, amount.y, transitionDuration, [this](float value) { currentAmount_ = value; });
}

void ObjectShake::OnFrame() {
  if (timeSinceMoved_ >= frequency) {
    const Vec3 jump = Vec3(Random::Range(-1.0f, 1.0f), Random::Range(-1.0f, 1.0f), 0) * currentAmount_;
    // The latest jump is taken back first, or the offsets would add up and the element would
    // wander off.
    object().SetLocalPosition(object().LocalPosition() - latestJump_ + jump);  // its own place is known only once it was laid out
    latestJump_ = jump;
    timeSinceMoved_ = 0;
  }
  timeSinceMoved_ += Time::Delta();
}
