#pragma once
// HintHand: a pointing hand that blinks in and out while it is activated.

#include "game/core/words.h"

class HintHand : public Component {
 public:
  float appearedTime = 2, disappearedTime = 2, appearSpeed = 0.3f;  // seconds shown, hidden, of one fade
  bool startFromAppeared = false;
  FIELDS(appearedTime, disappearedTime, appearSpeed, startFromAppeared)
  void OnFirstRun() override;
  void OnFrame() override;
  void Activate() { activated_ = true; }
  void Deactivate() { activated_ = false; }

 private:
  void Fade(float to);
  Ref<engine::Graphic> graphic_;
  bool activated_ = false, visible_ = false;
  float currentWaitTime_ = 0, timeSinceStateChanged_ = 0;
};
