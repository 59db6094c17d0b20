/*
 * Hands a component's calls on to its Box2D body, which it has only while enabled. Whatever
 * changes the body goes through Ready, so that fields set just before are taken over first; the
 * getters read the body directly and give zero without one.
 */
#include "engine/physics2d/world2d.h"
#include "engine/scene/registry.h"

namespace engine {

REGISTER_COMPONENT(Body2D).Operation("SetKinematic", &Body2D::SetKinematic);

void Body2D::OnEnabled() { PhysicsWorld2D::Get().Add(*this); }
void Body2D::OnDisabled() { PhysicsWorld2D::Get().Remove(*this); }

// Whoever sets fields and pushes at once expects the push to find the new weight.
b2Body* Body2D::Ready() const {
  if (!record_) return nullptr;
  PhysicsWorld2D::Get().TakeFields(*record_);
  return record_->solid;
}

Vec2 Body2D::Velocity() const { return record_ ? FromBox2d(record_->solid->GetLinearVelocity()) : Vec2(0, 0); }
// Box2D counts in radians: 180 degrees a second is about 3.14 there.
float Body2D::Spin() const { return record_ ? record_->solid->GetAngularVelocity() / kDegrees : 0; }

void Body2D::SetVelocity(Vec2 velocity) {
  if (b2Body* solid = Ready()) solid->SetLinearVelocity(ToBox2d(velocity));
}
void Body2D::SetSpin(float spin) {
  if (b2Body* solid = Ready()) solid->SetAngularVelocity(spin * kDegrees);
}
void Body2D::Push(Vec2 impulse) {
  if (b2Body* solid = Ready()) solid->ApplyLinearImpulseToCenter(ToBox2d(impulse), true);
}
void Body2D::AddForce(Vec2 force) {
  if (b2Body* solid = Ready()) solid->ApplyForceToCenter(ToBox2d(force), true);
}

void Body2D::MoveTo(Vec2 position) {
  // Ready comes first so that a change of the kinematic field is applied even when the move is
  // refused. The target is only noted here.
  if (!Ready() || !kinematic) return;
  record_->moving = true;
  record_->target = position;
}

void Body2D::SetKinematic(bool on) {
  kinematic = on;
  // Applies the change at once; a body that isn't running just keeps the field.
  Ready();
}

// A body that isn't running counts as asleep.
bool Body2D::IsSleeping() const { return !record_ || !record_->solid->IsAwake(); }
void Body2D::Sleep() {
  if (b2Body* solid = Ready()) solid->SetAwake(false);
}
void Body2D::Wake() {
  if (b2Body* solid = Ready()) solid->SetAwake(true);
}

}  // namespace engine
