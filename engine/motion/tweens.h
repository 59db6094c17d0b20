#pragma once
// TweenCore: what the frame loop asks of the tweens.

namespace engine {

struct TweenCore {
  static void Advance();
};

}  // namespace engine
