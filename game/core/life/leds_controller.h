#pragma once
// LedsController: a light that glows or doesn't.
// For things without a skeleton; others light their lamps in their motions.

#include "game/core/words.h"

class LedsController : public Component {
 public:
  bool glowOnStart = true;
  float glowChangeDuration = 0.25f;
  Ref<SpriteRenderer> glowOnSr;
  FIELDS(glowOnStart, glowChangeDuration, glowOnSr)
  void OnFirstRun() override;
  void ChangeGlowState();

 private:
  bool glowOn_ = true;
};
