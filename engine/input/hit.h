#pragma once
// Hit: what lies under a point of the screen. The topmost interface element wins and covers the world; then come the
// world's shapes.

#include "engine/base/math.h"

namespace engine {

class Camera;
class Object;

struct Hit {
  Object* object = nullptr;  // none: nothing there
  Camera* camera = nullptr;  // that sees it; none for a screen canvas
  Vec3 point{0, 0, 0};       // in the world; of a screen canvas: the place on the screen
};

Hit HitInterface(Vec2 screen);  // engine/ui/interface.cpp
Hit HitWorld(Vec2 screen);

}  // namespace engine
