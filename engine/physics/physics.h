#pragma once
// Shapes of rooms and the map: boxes and spheres that pointers and rays hit, triggers, and bodies that fall
// and roll. Contacts and triggers are gathered during a step and delivered after it; pairs with something
// gone are dropped.

#include <memory>
#include <string>
#include <vector>

#include "engine/base/math.h"
#include "engine/scene/component.h"
#include "engine/scene/layers.h"

class btRigidBody;

namespace engine {

struct ColliderRecord;
struct BodyRecord;

// A box or a ball. Hidden or switched off, it is gone at once and nobody is told that anything left it.
class Collider : public Component {
 public:
  NAMED_ENUM_IN_CLASS(Shape, Box, Sphere)
  Shape shape = Shape::Box;
  Vec3 center{0, 0, 0}, size{1, 1, 1};
  float radius = 0.5f;
  bool trigger = false;  // reports enter, stay (every physics step) and leave; stops nobody
  FIELDS(shape, center, size, radius, trigger)
  Box3 Bounds() const;
  const std::string& Tag() const;
  bool Ignores(const Collider& other) const;  // see Physics::Ignore
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  friend struct Physics;
  friend class PhysicsWorld;
  ColliderRecord* record_ = nullptr;  // while it runs
  std::vector<Ref<Collider>> ignored_;
};

// Moves its object by gravity and pushes. The solid colliders on its object and below are its shape; its
// object's place is the centre of its weight. Whoever moves the object moves the body. Fields may change at
// any time.
class Body : public Component {
 public:
  float mass = 1, bounce = 0.5f, friction = 0.5f, drag = 0, spinDrag = 0.05f;
  bool gravity = true, kinematic = false;
  bool lockX = false, lockY = false, lockZ = false, lockRotation = false;
  FIELDS(mass, bounce, friction, drag, spinDrag, gravity, kinematic, lockX, lockY, lockZ, lockRotation)
  Vec3 Velocity() const;
  void SetVelocity(Vec3 velocity);
  void SetSpin(Vec3 spin);    // radians a second about each axis
  void Push(Vec3 impulse);    // at once
  void AddForce(Vec3 force);  // for the next step
  void SetKinematic(bool on);
  bool IsSleeping() const;
  void Sleep();  // stands still until something touches or pushes it
  void Wake();
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  friend class PhysicsWorld;
  btRigidBody* Ready();
  BodyRecord* record_ = nullptr;  // while it runs; hidden bodies take no pushes
};

struct Contact {
  Ref<Collider> own, other;
  Vec3 point{0, 0, 0}, normal{0, 1, 0};  // normal: away from the other
  float speed = 0;                       // how fast they moved against each other when they met
};

struct RayHit {
  Ref<Collider> collider;
  Vec3 point{0, 0, 0}, normal{0, 0, 0};
  float distance = 0;
};

struct Physics {
  // Nearest first. A ray that starts inside a collider doesn't see it. Moved objects count where they are.
  static bool Cast(const Ray& ray, RayHit& hit, float maxDistance = 1000, LayerMask layers = {}, bool triggers = true);
  static std::vector<RayHit> CastAll(const Ray& ray, float maxDistance = 1000, LayerMask layers = {}, bool triggers = true);
  // They neither touch nor trigger each other.
  static void Ignore(Collider& a, Collider& b, bool ignore = true);
  static void Sync();  // takes over moved objects now; every ray and overlap test does it by itself
};

}  // namespace engine
