#pragma once
// The little friends' names: seven families of three tiers. The tier stands at the end of the name: Frog3 is the most wonderful frog.

#include "game/pets/companion_breed.h"

namespace Companion {

inline std::string FamilyOf(CompanionBreed breed) {
  std::string family = EnumName(breed);
  family.pop_back();
  return family;
}
inline bool IsTierThree(CompanionBreed breed) { return breed != CompanionBreed::None && static_cast<int>(breed) % 3 == 0; }
// Of the friend, and of the egg that it hatches from: frog3.
inline std::string SkinOf(CompanionBreed breed) {
  std::string skin = EnumName(breed);
  skin.front() = static_cast<char>(std::tolower(static_cast<unsigned char>(skin.front())));
  return skin;
}

}  // namespace Companion
