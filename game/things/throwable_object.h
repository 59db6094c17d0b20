#pragma once
// ThrowableObject: stands beside the ObjectDragController of a thing with a body. Let go in a swing, the thing flies on; tapped, it hops.
// It stays inside a box, and settles where it has come to rest. From then on nothing pushes it about, until it is thrown again.

#include "game/core/words.h"

class ObjectDragController;

class ThrowableObject : public Component {
 public:
  static constexpr float STILL_TIME = 0.1f;        // seconds without any movement; at the top of a hop a thing stands still, too
  static constexpr float LONGEST_WAY = 8;          // seconds: then it lies where it is, even if it rocks between two things for ever
  static constexpr float FLICK_OUT_OF_HAND = 200;  // so fast a swing takes the thing out of the hand by itself

  float xClampMin = -31.5f, xClampMax = 56, yClampMin = -0.2f, yClampMax = 9, zClampMin = 0.5f, zClampMax = 8;
  // A swing is the way of the finger in pixels a frame, on a screen 900 pixels high that shows 60 frames a second.
  float yForceMultiplier = 0.5f;  // how much of its way up or down lifts the thing
  float minDirForce = 6;          // a slower one doesn't throw
  float throwForce = 16, bumpForce = 250;
  Vec2 directionClamp{-40, 40};
  Ref<ObjectDragController> pickupObject;
  FIELDS(xClampMin, xClampMax, yClampMin, yClampMax, zClampMin, zClampMax, yForceMultiplier, minDirForce, throwForce, bumpForce,
         directionClamp, NEEDED(pickupObject))

  void OnPhysicsStep() override { forceHasActed_ = true; }
  void OnFrame() override;

  void Release(bool wasTap);  // the finger has let go of it
  void Throw(Vec2 swing, bool wasTap);
  bool NotMoving() const;
  bool CanBeOffset() const { return canBeOffset_; }
  void PreparePlacementParamsForKick();  // before a force moves it
  void StopMovement();
  bool IsNotAvailable() const;  // it is held or on the shelf
  bool IsClicked() const;

  float curKickDelay = 0;  // seconds until it may be kicked again

 private:
  engine::Body* Body() const { return Get<engine::Body>(); }
  void StayInside();
  void LeaveFastHand();
  Vec2 Swing() const;
  void Fly(Vec3 force);

  bool canBeOffset_ = true, isPlaced_ = false;
  bool forceHasActed_ = true;  // before, a thrown thing still stands where it was
  float stillFor_ = 0, movingFor_ = 0;
};
