#pragma once
// CameraFollow: the camera's holder rises and sinks with the pet, softly: a leap is seen as a leap, and the view glides after it. Sideways
// it stays where it is.

#include "game/core/words.h"

namespace Jumper {

class CameraFollow : public Component {
 public:
  Ref<Object> followTarget;  // none: it stands still
  float above = 1;           // units from the target to the middle of the view
  float softness = 0.22f;    // seconds after which a third of the way is left
  float reach = 2.6f;        // it is never farther behind than this
  FIELDS(followTarget, above, softness, reach)
  void OnLateFrame() override;
  void JumpToTarget();
};

}  // namespace Jumper
