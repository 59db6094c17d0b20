#pragma once
// ActionOutlines: who animates the outlines of things a held pet can use. The floor of the activities
// answers; without an answer nothing is outlined. An outline sprite is hidden by switching its object off.

#include "game/core/words.h"

struct ActionHighlight {
  Ref<SpriteRenderer> spriteRenderer;
  FIELDS(NEEDED(spriteRenderer))
};

struct ActionOutlines {
  static inline Question<void(const ActionHighlight&, bool canPerform)> enable;
  static inline Question<void(const ActionHighlight&)> disable;
  static inline Question<void(engine::WorldSkeleton&, bool canPerform)> animateSkeleton;
  static inline Question<void(engine::WorldSkeleton&)> stopSkeleton;
};
