/*
 * Sends a thing flying by the swing of the finger and settles it when it rests. Throw chooses
 * between a hop, a flight and no force at all; Fly frees the body and pushes it. OnFrame then
 * times stillness and flight, and at the end makes the body kinematic and has the thing placed.
 */
#include "game/things/throwable_object.h"

#include "game/things/object_drag_controller.h"

REGISTER_COMPONENT(ThrowableObject);

bool ThrowableObject::IsClicked() const { return pickupObject && pickupObject->IsHeld(); }
bool ThrowableObject::IsNotAvailable() const { return IsClicked() || (pickupObject && pickupObject->IsInShelf()); }
bool ThrowableObject::NotMoving() const { return !Body() || glm::length(Body()->Velocity()) < 0.001f; }

void ThrowableObject::OnFrame() {
  StayInside();
  curKickDelay -= Time::Delta();
  if (IsClicked()) return LeaveFastHand();
  if (isPlaced_ || !forceHasActed_) return;
  stillFor_ = NotMoving() ? stillFor_ + Time::Delta() : 0;
  movingFor_ += Time::Delta();
  if (stillFor_ <= STILL_TIME && movingFor_ < LONGEST_WAY) return;
  isPlaced_ = canBeOffset_ = true;
  if (Body()) Body()->SetKinematic(true);
  if (pickupObject) pickupObject->PlaceObject();
}

void ThrowableObject::StayInside() {
  const Vec3 at = object().Position();
  const Vec3 inside = glm::clamp(at, Vec3(xClampMin, yClampMin, zClampMin), Vec3(xClampMax, yClampMax, zClampMax));
  if (inside != at) object().SetPosition(inside);
}

// --- the finger's swing -------------------------------------------------------------------------

void ThrowableObject::LeaveFastHand() {
  canBeOffset_ = isPlaced_ = false;
  const Vec2 swing = Swing();
  // The mean of both directions counts: a swing of (300, 120) gives 210 and leaves the hand.
  if (!pickupObject->IsDragging() || (std::abs(swing.x) + std::abs(swing.y)) / 2 <= FLICK_OUT_OF_HAND) return;
  pickupObject->Place(false);
  Throw(swing, false);
}

// For example, 1800 pixels a second on a screen 450 high are 30 a frame, scaled to 60.
Vec2 ThrowableObject::Swing() const { return pickupObject->FingerSpeed() / 60.0f * (900 / engine::Screen::Size().y); }

void ThrowableObject::Release(bool wasTap) {
  if (IsRunning()) Throw(Swing(), wasTap);
}

// Across the screen is across the room, up the screen is to its back. Either way it leaves the floor.
void ThrowableObject::Throw(Vec2 swing, bool wasTap) {
  // With the default values a swing of (50, -10) becomes (40, -10) and the force (640, 80, -160).
  // A swing too slow to throw adds no force, but isPlaced_ is false, so OnFrame still settles the
  // thing.
  const Vec2 d = glm::clamp(swing, Vec2(directionClamp.x), Vec2(directionClamp.y));
  stillFor_ = movingFor_ = 0;
  isPlaced_ = false;
  if (wasTap) Fly({0, bumpForce, 0});
  else if (std::max(std::abs(d.x), std::abs(d.y)) > minDirForce) Fly(Vec3(d.x, std::abs(d.y * yForceMultiplier), d.y) * throwForce);
}

// --- flying -------------------------------------------------------------------------------------

void ThrowableObject::Fly(Vec3 force) {
  if (pickupObject) pickupObject->FlyFromHand();
  // This must come before the force, because a kinematic body doesn't react to one.
  PreparePlacementParamsForKick();
  if (Body()) Body()->AddForce(force);
}

void ThrowableObject::PreparePlacementParamsForKick() {
  isPlaced_ = canBeOffset_ = forceHasActed_ = false;
  stillFor_ = movingFor_ = 0;
  if (Body()) Body()->SetKinematic(false);
  StopMovement();
  if (pickupObject) pickupObject->SetInMotion();
}

void ThrowableObject::StopMovement() {
  if (!Body()) return;
  Body()->SetVelocity({0, 0, 0});
  Body()->SetSpin({0, 0, 0});
}
