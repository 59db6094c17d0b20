#pragma once
// Input as if a child had made it, for the test driver. It takes effect in the Input stage of the next frame, in the order
// of the calls; nobody can tell it from the real thing.

#include <string>

#include "engine/base/math.h"

namespace engine {

// A finger (0 is also the mouse) that touches the screen at a place in pixels from the lower left. Called again with
// `down` it moves; the call without `down` lifts it there, or moves the mouse when nothing was pressed.
void InjectPointer(int finger, Vec2 position, bool down);
void InjectKey(int key, bool down, bool withControl = false);  // see Key in engine/input/pointer.h
void InjectText(const std::string& text);                      // typed into the field that has the focus

}  // namespace engine
