#pragma once
// Devices: what mouse, fingers and keyboard did since the last frame, in order, whether it comes from the window or from
// the test driver.

#include <string>
#include <vector>

#include "engine/base/math.h"

namespace engine {

struct DeviceEvent {
  enum Kind {
    Move,
    Down,
    Up,          // of a finger; finger 0 is also the mouse
    ReleaseAll,  // the window lost the focus: nothing counts as held any more
    KeyDown,
    KeyUp,
    Text
  } kind = Move;
  int finger = 0;
  Vec2 position{0, 0};  // pixels from the lower left
  bool hovers = false;  // Up: the pointer stays on the screen, as a mouse does
  int key = 0;
  bool control = false;
  std::string text;
};

struct Devices {
  static void Add(DeviceEvent event);
  // Everything since the last call; the list stays valid until the next one.
  static const std::vector<DeviceEvent>& Take();
};

}  // namespace engine
