/*
 * Each shake is a routine that sends the object to random points around its resting place and then
 * walks it back. Overlapping shakes share rest_ and the count shaking_.
 */
#include "game/core/view/camera_shake.h"

REGISTER_COMPONENT(CameraShake).Operation("Shake", [](CameraShake& shake, const engine::Argument&) { shake.Shake(); });

namespace {

bool Same(Vec2 a, Vec2 b) { return glm::distance(a, b) < 1e-5f; }
Vec2 Towards(Vec2 from, Vec2 to, float step) {
  const float distance = glm::distance(from, to);
  return distance <= step ? to : from + (to - from) * (step / distance);
}

}  // namespace

Routine CameraShake::Tremble(float seconds, float farthest) {
  // Only the first shake may note the place; a later one would take a trembling position for rest.
  if (shaking_++ == 0) rest_ = Vec2(object().LocalPosition());
  const Vec2 rest = rest_;
  Vec2 current = rest, target = rest;
  for (float passed = 0; passed < seconds; co_await NextFrame()) {
    // `continue` still waits for the next frame, in the loop's header.
    if (Time::Scale() == 0) continue;
    if (Same(current, target)) target = rest + Vec2(Random::Range(-1.0f, 1.0f), Random::Range(-1.0f, 1.0f)) * farthest;
    // It starts with jolts and ends in a tremble.
    current = passed < seconds / 6 ? target : Towards(current, target, intensity);
    MoveTo(current);
    passed += Time::Delta();
  }
  for (; !Same(current, rest); co_await NextFrame()) {
    if (Time::Scale() == 0) continue;
    // Needs an intensity above 0 to arrive.
    current = Towards(current, rest, intensity);
    MoveTo(current);
  }
  --shaking_;
}

// The routines end with the object's being shown, wherever they are.
void CameraShake::OnDisabled() {
  if (std::exchange(shaking_, 0) > 0) MoveTo(rest_);
}
