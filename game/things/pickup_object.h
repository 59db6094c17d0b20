#pragma once
// PickupObject: base of everything the player can pick up. Only one thing can be pressed at a time.

#include "game/pets/neighbours.h"

class PickupObject : public PetHandle {
 public:
  static inline Ref<PickupObject> lastPickedObject;
  static inline bool anyObjectIsClicked = false;
  void OnEnded() override;  // a thing that ends while it is held frees the player's hand
  void BecomeLastPicked() override { lastPickedObject = this; }

 protected:
  bool clicked_ = false;  // a press on this very thing is in progress
};
