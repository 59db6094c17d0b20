#pragma once
// TweenValueSetter: sets a fixed place, size or colour at once. Content binds its operations to the events of
// tween steps.
// Between two steps of a TweenAnimator, which moves, scales and colours by itself.

#include "game/core/words.h"

class TweenValueSetter : public Component {
 public:
  Vec3 position{0, 0, 0}, scale{1, 1, 1};
  Color color;
  FIELDS(position, scale, color)
  void SetPosition() { object().SetPosition(position); }
  void SetScale() { object().SetLocalScale(scale); }
  void SetColor();
  void SetAll();
};
