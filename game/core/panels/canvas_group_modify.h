#pragma once
// CanvasGroupModify: changes an interface group for events that content binds, and restores it when hidden.

#include "game/core/words.h"

class TweenAnimator;

class CanvasGroupModify : public Component {
 public:
  bool resetValuesOnDisable = false;
  FIELDS(resetValuesOnDisable)
  void OnCreated() override { Initialize(); }
  void OnDisabled() override;
  void Initialize();
  void ChangeInteractible(bool value);
  void ChangeAlpha(float value);

 private:
  Ref<Group> canvas_;
  Ref<TweenAnimator> tweenAnimator_;
  float initialAlpha_ = 1;
  bool initialInteractible_ = true, initialized_ = false;
};
