/*
 * Turns calls on a Body into calls on its Bullet rigid body. Changes go through Ready, which first
 * takes over the fields and returns null without a record, so they have no effect on Bullet then.
 */
#include "engine/physics/world.h"
#include "engine/scene/registry.h"

namespace engine {

REGISTER_COMPONENT(Body).Operation("SetKinematic", &Body::SetKinematic);

void Body::OnEnabled() { PhysicsWorld::Get().Add(*this); }
void Body::OnDisabled() { PhysicsWorld::Get().Remove(*this); }

// Whoever sets fields and pushes at once expects the push to find the new weight.
btRigidBody* Body::Ready() {
  if (!record_) return nullptr;
  PhysicsWorld::Get().solver.TakeFields(*record_);
  return record_->rigid.get();
}

Vec3 Body::Velocity() const { return record_ ? FromBullet(record_->rigid->getLinearVelocity()) : Vec3(0, 0, 0); }

void Body::SetVelocity(Vec3 velocity) {
  btRigidBody* rigid = Ready();
  // Tested after Ready, so a changed kinematic flag reaches the solver even when the call itself
  // is dropped.
  if (!rigid || kinematic) return;
  // Setting zero doesn't wake a sleeping body, which stands still anyway.
  if (velocity != Vec3(0, 0, 0)) rigid->activate(true);
  rigid->setLinearVelocity(ToBullet(velocity));
}

void Body::SetSpin(Vec3 spin) {
  btRigidBody* rigid = Ready();
  if (!rigid || kinematic) return;
  if (spin != Vec3(0, 0, 0)) rigid->activate(true);
  rigid->setAngularVelocity(ToBullet(spin));
}

void Body::Push(Vec3 impulse) {
  btRigidBody* rigid = Ready();
  if (!rigid || kinematic) return;
  rigid->activate(true);
  rigid->applyCentralImpulse(ToBullet(impulse));
}

void Body::AddForce(Vec3 force) {
  btRigidBody* rigid = Ready();
  if (!rigid || kinematic) return;
  rigid->activate(true);
  rigid->applyCentralForce(ToBullet(force));
}

void Body::SetKinematic(bool on) {
  kinematic = on;
  // Called only for its effect of taking over the flag at once.
  Ready();
}

bool Body::IsSleeping() const { return !record_ || !record_->rigid->isActive(); }

void Body::Sleep() {
  btRigidBody* rigid = Ready();
  if (!rigid) return;
  rigid->setLinearVelocity({0, 0, 0}), rigid->setAngularVelocity({0, 0, 0});
  // The plain setActivationState is ignored for bodies whose deactivation is disabled; this one
  // isn't.
  rigid->forceActivationState(ISLAND_SLEEPING);
}

void Body::Wake() {
  if (btRigidBody* rigid = Ready()) rigid->activate(true);
}

}  // namespace engine
