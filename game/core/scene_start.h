#pragma once
// What a room needs before any of its pets and activities is created: floors above empty their registries here.
// Raised by PlayerController when it is created in a scene.

#include "engine/base/signal.h"

struct SceneStart {
  static inline engine::Signal<> onPrepareRegistries;
};
