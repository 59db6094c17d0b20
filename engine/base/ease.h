#pragma once
// Easing curves. All are callable on their own: Eased(Ease::OutQuad, 0.5f).

#include <vector>

#include "engine/base/enum.h"
#include "engine/base/json.h"

namespace engine {

NAMED_ENUM(Ease, Linear, InQuad, OutQuad, InOutQuad, InCubic, OutCubic, InOutCubic, InQuart, OutQuart, InOutQuart, InQuint, OutQuint,
           InOutQuint, InSine, OutSine, InOutSine, InExpo, OutExpo, InOutExpo, InCirc, OutCirc, InOutCirc, InBounce, OutBounce, InOutBounce,
           InBack, OutBack, InOutBack, InElastic, OutElastic, InOutElastic, Spring, Shake, Punch)

// The eased part for a passed part of the time (0..1). Overshoots where the curve does; Shake and Punch end at 0.
float Eased(Ease ease, float part);

// An authored curve: Hermite keys with tangents; before the first and after the last key their values hold.
struct CurveKey {
  float time = 0, value = 0, in = 0, out = 0;
  FIELDS(time, value, in, out)
};
struct Curve {
  std::vector<CurveKey> keys;
  FIELDS(keys)
  float At(float time) const;
};

}  // namespace engine
