/*
 * Declares two effects that tween the scale of their own object, one in a single run of three
 * steps and one that repeats two steps until it is stopped. Each keeps the id of its latest tween,
 * which Active and Cancel use. PulseEffect holds a reference to the loop beside it, and so can end
 * it before its own run.
 */
#pragma once
// Pulses: a button swells and shrinks, once (PulseEffect) or for as long as it likes (LoopingPulseEffect), and rests at its own size. A single
// pulse ends the loop of the same object.

#include "engine/engine.h"

namespace Quillon::Subscription::UI {

class LoopingPulseEffect : public engine::Component {
 public:
  // Both are amounts away from rest: the first is added and the second subtracted, so positive
  // values swell and then shrink.
  engine::Vec3 maxScaleOffset{0.05f, 0.05f, 0}, minScaleOffset{0.05f, 0.05f, 0};
  float scaleUpTimer = 0.3f, scaleDownTimer = 0.2f;
  // A setting here, while PulseEffect reads its resting scale from the object.
  engine::Vec3 initialScale{1, 1, 1};
  FIELDS(maxScaleOffset, minScaleOffset, scaleUpTimer, scaleDownTimer, initialScale)

  void DoLoopingPulseEffect();
  void Stop();
  void Setup(engine::Vec3 maxOffset, engine::Vec3 minOffset, float upTime, float downTime, engine::Vec3 restScale);
  bool Active() const { return engine::Tweens::IsRunning(animationID_); }
  // Sets no scale of its own; Stop eases back to rest, and OnDisabled jumps there.
  void Cancel() { engine::Tweens::Cancel(animationID_); }
  void OnEnabled() override { object().SetLocalScale(initialScale); }
  void OnDisabled() override;

 private:
  void Loop();
  int animationID_ = 0;
};

class PulseEffect : public engine::Component {
 public:
  engine::Vec3 maxScaleOffset{0.05f, 0.05f, 0}, minScaleOffset{0.05f, 0.05f, 0};
  // Seconds for the three steps, 0.3 together as they stand.
  float scaleUpTimer = 0.1f, scaleDownTimer = 0.1f, resetScaleTimer = 0.1f;
  FIELDS(maxScaleOffset, minScaleOffset, scaleUpTimer, scaleDownTimer, resetScaleTimer)

  void DoPulseEffect();
  float ScaleUpTimer() const { return scaleUpTimer; }
  float ScaleDownTimer() const { return scaleDownTimer; }
  float ResetScaleTimer() const { return resetScaleTimer; }
  bool Active() const { return engine::Tweens::IsRunning(animationID_); }
  void OnCreated() override;
  void OnEnabled() override { object().SetLocalScale(initialScale_); }
  void OnFrame() override;
  void OnDisabled() override;

 private:
  void ScaleTo(engine::Vec3 scale, float seconds, std::function<void()> then);
  engine::Vec3 initialScale_{1, 1, 1};
  engine::Ref<LoopingPulseEffect> loopingPulseEffect_;
  int animationID_ = 0;
};

}  // namespace Quillon::Subscription::UI
