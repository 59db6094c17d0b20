#pragma once
// BarRoom: how much of the screen the club's bar takes, along the right edge or, on an upright screen, along the lower one. The bar says it;
// the pages leave so much free.

#include "engine/engine.h"

namespace Quillon::Subscription {

class BarRoom {
 public:
  static float Size() { return size_; }
  static void SetSize(float newSize) {
    if (std::exchange(size_, newSize) != newSize) OnSizeChange(newSize);
  }
  static inline engine::Signal<float> OnSizeChange;

 private:
  static inline float size_ = 165;  // until the bar has been seen
};

}  // namespace Quillon::Subscription
