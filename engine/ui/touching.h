#pragma once
// Where a finger is on an element.

#include "engine/base/math.h"

namespace engine {

class Object;

// The point of the element's plane under a point of the screen, in the element's units around its pivot; false when the
// plane is seen from the side.
bool PlaceOn(const Object& element, Vec2 screen, Vec2& place);

}  // namespace engine
