#pragma once
// Popup: an element that springs in from nothing after a delay and can shrink away again. It runs while the game is paused.

#include "game/core/words.h"

class Popup : public Component {
 public:
  float scaleDuration = 0.65f, delay = 0;
  bool autoStart = true, setZeroScaleOnce = false;
  Signal<> onFinishScale;
  FIELDS(scaleDuration, delay, autoStart, setZeroScaleOnce, onFinishScale)

  void OnCreated() override;
  void OnFirstRun() override;
  void OnEnabled() override;
  void OnDisabled() override;

  void ScaleUp();
  void ScaleDown();
  void AnimateScale(Vec3 target);
  Vec3 RestScale() const { return initialScale_; }
  void CancelScale() { Tweens::Cancel(tweenId_); }
  float GetDelay() const { return delay; }
  void SetDelay(float seconds) { delay = seconds; }
  void SetScaleDuration(float seconds) { scaleDuration = seconds; }
  void AddOnCompleteListener(Tracked& owner, std::function<void()> action) { onFinishScale.Add(owner, std::move(action)); }
  void RemoveListeners() { onFinishScale.Clear(); }

 private:
  Vec3 initialScale_{1, 1, 1};
  int tweenId_ = 0;  // the running tween or delayed call
};
