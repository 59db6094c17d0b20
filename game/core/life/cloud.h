#pragma once
// Cloud: drifts to the right across the whole room and begins again at the left, always out of sight.

#include "game/core/words.h"

class Cloud : public Component {
 public:
  float speed = 1;               // world units a second
  float placementOffset = 2.3f;  // so far beyond what the camera can ever show
  FIELDS(speed, placementOffset)
  void OnFirstRun() override;
  void OnFrame() override;

 private:
  float RangePoint(float viewportX) const;
  float startX_ = 0, endX_ = 0;
};
