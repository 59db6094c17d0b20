#pragma once
// Nudgeable: a thing on the floor that takes up an area there and can be pushed out of another's. The floor
// that lets things be dragged implements this on their drag controllers.

#include "game/core/words.h"

class Nudgeable {
 public:
  virtual ~Nudgeable() = default;
  virtual void SetAreaObject(Object& area) = 0;  // the child that carries the area
  virtual bool CanOffset() const = 0;
  virtual bool CanOffsetThrowable() const = 0;
  virtual void SetOffset(Vec3 offset) = 0;  // moves the thing at once; it counts as placed then
};
