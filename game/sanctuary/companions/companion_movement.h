#pragma once
// How a friend gets to the point that it follows: one walks on the floor, the other flies.

#include "game/core/words.h"

namespace Companion {

NAMED_ENUM(CompanionMovementType, Walking = 0, Flying = 1)

class ICompanionMovement {
 public:
  virtual ~ICompanionMovement() = default;
  virtual void EnableMovement() = 0;
  virtual void Teleport(Object* target) = 0;  // none: beside the follow point, whatever the floor says
  virtual void CancelMoving() = 0;            // stays where it is
};

}  // namespace Companion
