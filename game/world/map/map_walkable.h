#pragma once
// IMapWalkable: whoever walks about on the map, the pets and the raccoon. They fade, so that nobody stands in the way of a flight into a
// house.

#include "game/core/words.h"

class IMapWalkable {
 public:
  virtual ~IMapWalkable() = default;
  virtual void SetPetAlpha(float alpha) = 0;
  virtual float GetPetAlpha() = 0;
  virtual Object& GetTransform() = 0;
};
