#include "game/core/life/object_shake.h"

REGISTER_COMPONENT(ObjectShake);

void ObjectShake::OnEnabled() {
  startingPos_ = object().LocalPosition();
  currentAmount_ = 0;
  Tweens::Value(*this, amount.x, amount.y, transitionDuration, [this](float value) { currentAmount_ = value; });
}

void ObjectShake::OnFrame() {
  if (timeSinceMoved_ >= frequency) {
    const Vec3 jump(Random::Range(-1.0f, 1.0f), Random::Range(-1.0f, 1.0f), 0);
    object().SetLocalPosition(startingPos_ + jump * currentAmount_);
    timeSinceMoved_ = 0;
  }
  timeSinceMoved_ += Time::Delta();
}
