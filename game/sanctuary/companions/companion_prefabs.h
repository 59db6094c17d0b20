#pragma once
// CompanionPrefabs: which template makes which little friend. There is a table for friends with their pets and one for the games.

#include "game/sanctuary/companions/companion_breeds.h"

namespace Companion {

struct CompanionPrefabs {
  struct CompanionPrefabRef {
    std::vector<CompanionBreed> breed;
    TemplateName prefab;
    FIELDS(breed, prefab)
  };
  std::vector<CompanionPrefabRef> companions;
  FIELDS(companions)

  std::string Of(CompanionBreed wanted) const {  // "" when there is none
    for (const CompanionPrefabRef& one : companions)
      if (std::find(one.breed.begin(), one.breed.end(), wanted) != one.breed.end()) return one.prefab;
    return "";
  }
};

}  // namespace Companion
