#pragma once
// Takes the keyboard's part of what the devices did; see Keys in pointer.h and Typing in typing.h.

#include "engine/input/devices.h"

namespace engine {

void BeginKeys();  // a new frame: nothing went down yet
void TakeKeyEvent(const DeviceEvent& event);
void ReleaseKeys();

}  // namespace engine
