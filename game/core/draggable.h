#pragma once
// What the player can hold. GameManager drops everything that is held before the scene changes or a panel opens; the floor
// that lets things be dragged implements this.

#include "game/core/words.h"

class Draggable {
 public:
  virtual ~Draggable() = default;
  virtual bool IsDragging() const = 0;
  virtual void Place(bool executeOnPointerUpActions) = 0;  // ends the drag where the thing is
  virtual void ResetProperlyPlaced() = 0;
  virtual engine::Vec3 DragPosition() const = 0;
  virtual engine::Component& AsComponent() = 0;
};

struct HeldPets {
  static inline engine::Signal<> onStopDragging;  // every pet in the player's hand is let go
};
