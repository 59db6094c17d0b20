#pragma once
// GreyWhileLocked: a button's picture is grey as long as the button can't be pressed, so that nobody taps in vain.

#include "game/core/words.h"

class GreyWhileLocked : public Component {
 public:
  Color grey{0.72f, 0.7f, 0.8f, 1};
  FIELDS(grey)
  void OnFrame() override;

 private:
  bool locked_ = false;
};
