#pragma once
// SceneDragInfoSO: how far things can be dragged in a scene. One table per scene serves all its drag
// controllers.

#include "game/core/words.h"

struct SceneDragInfoSO {
  Vec2 yRemap{0, 0.5f};  // the finger's heights on the screen, as parts of its WIDTH, that mean minZ and maxZ
  float minZ = 0, maxZ = 10;
  float minX = -10, maxX = 10;           // at depth 0
  float maxXModByZ = 0, minXModByZ = 0;  // both bounds widen by so much for each unit of depth
  float tutorialMaxX = 10;
  float camAdjustmentSpeed = 1;  // of the camera, while something is held near the screen's edge
  FIELDS(yRemap, minZ, maxZ, minX, maxX, maxXModByZ, minXModByZ, tutorialMaxX, camAdjustmentSpeed)
};
