#pragma once
// Outline: where a large picture has anything to show, as a few triangles. Whatever lies beside them is clear and needn't be painted. Pictures
// without one are rectangles: they are small, or would need too many corners.

#include <vector>

#include "engine/base/fields.h"
#include "engine/base/math.h"

namespace engine {

struct Outline {
  Vec2 uvMin{0, 0}, uvMax{0, 0};  // of the whole picture, which is found by them on its page
  std::vector<Vec2> corners;      // 0..1 of the picture, from its lower left
  std::vector<int> triangles;     // three corners each
  bool isSolid = false;           // nothing shines through, but for the clear pixel all around
  FIELDS(uvMin, uvMax, corners, triangles, isSolid)
};

}  // namespace engine
