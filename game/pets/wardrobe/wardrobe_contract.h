#pragma once
// WardrobeContract: what pets ask of the wardrobe, which needs pets itself.

#include <functional>

class DressupCharacter;

struct WardrobeContract {
  static inline std::function<void(DressupCharacter&)> loadOriginAttachments;  // puts a pet's own clothes on
  static inline std::function<void(DressupCharacter&)> removeFromAvailablePets;
};
