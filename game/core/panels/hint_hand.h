#pragma once
// HintHand: a pointing hand that blinks in and out while it is activated. One that leads away from what the player may be busy with has
// patience, and names what comes first: one hand at a time.

#include <vector>

#include "game/core/words.h"

class HintHand : public Component {
 public:
  float appearedTime = 2, disappearedTime = 2, appearSpeed = 0.3f;  // seconds shown, hidden, of one fade
  bool startFromAppeared = false;
  float patience = 0;              // seconds it is wanted before it shows
  std::vector<Ref<Object>> first;  // while one of these shows, there is something to do here
  FIELDS(appearedTime, disappearedTime, appearSpeed, startFromAppeared, patience, first)
  void OnFirstRun() override;
  void OnFrame() override;
  void Activate() { activated_ = true; }
  void Deactivate() { activated_ = false; }

 private:
  bool IsAnotherFirst() const;
  void Fade(float to);
  Ref<engine::Graphic> graphic_;
  bool activated_ = false, visible_ = false;
  float currentWaitTime_ = 0, timeSinceStateChanged_ = 0, wantedFor_ = 0;
};
