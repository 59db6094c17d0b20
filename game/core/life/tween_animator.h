#pragma once
// TweenAnimator: numbered steps that content gives an object: move, turn, scale, recolour, fade, each with
// its time and curve, and events when a step begins and ends. Code starts a step by its number.

#include <vector>

#include "game/core/words.h"

struct TweenData {
  bool performBeginEvent = false, performCompleteEvent = false;
  bool move = false, rotate = false, changeScale = false, changeColor = false, changeAlpha = false;
  bool performOnEnable = false;
  bool doNotWaitForComplete = false;  // may interrupt a running step
  Vec3 position{0, 0, 0}, rotation{0, 0, 0}, scale{1, 1, 1};
  Color color;
  float alpha = 0, duration = 1, delay = 0;
  int loopCount = 1;
  Ease easeType = Ease::OutQuart;
  FIELDS(performBeginEvent, performCompleteEvent, move, rotate, changeScale, changeColor, changeAlpha, performOnEnable,
         doNotWaitForComplete, position, rotation, scale, color, alpha, duration, delay, loopCount, easeType)
};

class TweenAnimator : public Component {
 public:
  static constexpr float TOLERANCE = 0.001f;
  bool pauseOnDisable = false;  // instead of cancelling and resetting
  std::vector<TweenData> data;
  std::vector<Signal<>> customBeginEvents, customCompleteEvents;  // one per step
  FIELDS(pauseOnDisable, data, customBeginEvents, customCompleteEvents)

  void OnEnabled() override;
  void OnDisabled() override;
  void PerformTween(int index);
  void CancelTween();
  bool IsObjectTweening() const;
  void ResetToInitialValues();
  TweenData CollectCurrentData(int index);
  void ApplyCurrentData(int index);

 private:
  struct Values {
    Vec3 position{0, 0, 0}, rotation{0, 0, 0}, scale{1, 1, 1};
    Color color;
    float alpha = 1;
  };
  void StartColor(const TweenData& step, const std::function<void(Tween)>& start);
  void StartAlpha(const TweenData& step, const std::function<void(Tween)>& start);

  int currentTweenIndex_ = -1;
  std::optional<Values> initial_;  // before the first step ever
  std::vector<int> tweenIds_;
};
