#pragma once
// WardrobeContract: what pets ask of the wardrobe, which needs pets itself.

#include "game/core/words.h"

class DressupCharacter;

struct WardrobeContract {
  static inline Question<void(DressupCharacter&)> loadOriginAttachments;  // puts a pet's own clothes on
  static inline Question<void(DressupCharacter&)> removeFromAvailablePets;
};
