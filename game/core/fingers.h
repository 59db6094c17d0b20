#pragma once
// What one finger does, whatever the others do meanwhile: children rest a thumb on the glass.

#include "game/core/words.h"

struct Fingers {
  // Whether it still touches the screen; `id` as in PointerEvent.
  static bool IsDown(int id) {
    for (const engine::Touch& touch : engine::Pointer::Touches())
      if (touch.id == std::max(id, 0) && !touch.ended) return true;
    return false;
  }
  static Vec2 Position(int id) { return engine::Pointer::Event(id).position; }
};
