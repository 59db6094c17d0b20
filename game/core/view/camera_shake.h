#pragma once
// CameraShake: a short tremble of what the camera hangs on. It waits while the game's time stands still.

#include "game/core/mono_singleton.h"

class CameraShake : public MonoSingleton<CameraShake> {
 public:
  float intensity = 0.01f;  // the longest step of a frame
  float magnitude = 0.08f;  // the farthest from rest, each way
  float duration = 0.5f;
  FIELDS(intensity, magnitude, duration)
  void OnDisabled() override;
  void Shake() { Shake(duration, magnitude); }
  void Shake(float seconds, float farthest) { StartRoutine(Tremble(seconds, farthest)); }

 private:
  Routine Tremble(float seconds, float farthest);
  void MoveTo(Vec2 local) { object().SetLocalPosition({local.x, local.y, 0}); }
  int shaking_ = 0;  // shakes may overlap; all of them tremble around the same place
  Vec2 rest_{0, 0};
};
