#pragma once
// ActionOutlines: who animates the outlines of things a held pet can use. The floor of the activities
// answers; without an answer nothing is outlined. An outline sprite is hidden by switching its object off.

#include "game/core/words.h"

struct ActionHighlight {
  Ref<SpriteRenderer> spriteRenderer;
  FIELDS(spriteRenderer)
};

struct ActionOutlines {
  static inline std::function<void(const ActionHighlight&, bool canPerform)> enable;
  static inline std::function<void(const ActionHighlight&)> disable;
  static inline std::function<void(engine::WorldSkeleton&, bool canPerform)> animateSkeleton;
  static inline std::function<void(engine::WorldSkeleton&)> stopSkeleton;
};
