#pragma once
// The flat world of the action games: things that leap, roll and bounce in the picture's plane. Made like the
// rooms' physics beside it: components placed by content, and what met during a step is told after it, when
// listeners may change whatever they like. Places are x and y; z stays as it is, and turns are about z.
//
// Physics steps are Time::kPhysicsStep long. Between two of them bodies are shown on their way, so that they
// move smoothly at any rate of pictures: OnPhysicsStep and the contact hooks see where the step left them,
// OnFrame what is drawn.

#include <string>
#include <vector>

#include "engine/base/math.h"
#include "engine/scene/component.h"
#include "engine/scene/layers.h"

class b2Body;

namespace engine {

struct ColliderRecord2D;
struct BodyRecord2D;
class Body2D;

// A box, a circle or a polygon. Without a Body2D on its object or above it stands like a wall, and may be moved.
class Collider2D : public Component {
 public:
  NAMED_ENUM_IN_CLASS(Shape, Box, Circle, Polygon)
  Shape shape = Shape::Box;
  Vec2 center{0, 0}, size{1, 1};
  float radius = 0.5f;
  std::vector<Vec2> points;           // of a polygon: 3 to 8 corners; their convex hull counts
  float bounce = 0, friction = 0.4f;  // the livelier of two bounces counts, and the frictions' geometric mean
  bool trigger = false;               // reports enter and leave; stops nobody
  bool oneWay = false;                // solid only for who comes down on its upper side; tells of every touch
  LayerMask touches;                  // the layers it meets at all; both must agree
  FIELDS(shape, center, size, radius, points, bounce, friction, trigger, oneWay, touches)
  Box2 Bounds() const;
  const std::string& Tag() const;
  Body2D* GetBody() const;  // the nearest one on its object or above
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  friend struct Physics2D;
  friend class PhysicsWorld2D;
  ColliderRecord2D* record_ = nullptr;  // while it runs
};

// Moves its object by gravity and pushes. The solid colliders on its object and below are its shape; its
// object's place is the centre of its weight. Whoever moves the object moves the body, and only in the
// directions that were changed. Fields may change at any time.
class Body2D : public Component {
 public:
  float mass = 1, gravityScale = 1, drag = 0, spinDrag = 0.05f;
  bool kinematic = false;  // nothing pushes it: it moves by its own velocity, by MoveTo and with its object
  bool lockX = false, lockY = false, lockRotation = false;
  FIELDS(mass, gravityScale, drag, spinDrag, kinematic, lockX, lockY, lockRotation)
  Vec2 Velocity() const;
  void SetVelocity(Vec2 velocity);
  float Spin() const;  // degrees a second
  void SetSpin(float spin);
  void Push(Vec2 impulse);     // at once
  void AddForce(Vec2 force);   // for the next step
  void MoveTo(Vec2 position);  // a kinematic body: there by the end of the next step, and seen on its way
  void SetKinematic(bool on);  // either way it stands still at first
  bool IsSleeping() const;
  void Sleep();  // stands still, in mid-air too, until something touches or pushes it
  void Wake();
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  friend class PhysicsWorld2D;
  b2Body* Ready() const;
  BodyRecord2D* record_ = nullptr;  // while it runs; hidden bodies take no pushes
};

// Hooks: OnContactBegin2D, OnContactEnd2D, OnTriggerEnter2D, OnTriggerExit2D, on the collider's object and on its
// body's object. An end is told also when one of the two was hidden or switched off, but not when it was destroyed.
// Of the listeners of one meeting those with a lower priority (see REGISTER_COMPONENT) hear first.
struct Contact2D {
  Ref<Collider2D> own, other;
  Vec2 points[2]{};  // where they touched; a corner or a circle touches at one point
  int count = 0;
  Vec2 normal{0, 1};  // away from the other
  float speed = 0;    // how fast they moved against each other when they met
};

struct RayHit2D {
  Ref<Collider2D> collider;
  Vec2 point{0, 0}, normal{0, 0};
  float distance = 0;
};

struct Physics2D {
  // Nearest first. A ray that starts inside a collider hits it there, at distance 0. Moved objects count where they are.
  static bool Cast(Vec2 from, Vec2 direction, RayHit2D& hit, float maxDistance = 1000, LayerMask layers = {}, bool triggers = true);
  static std::vector<RayHit2D> CastAll(Vec2 from, Vec2 direction, float maxDistance = 1000, LayerMask layers = {}, bool triggers = true);
  // The same for a circle on its way.
  static std::vector<RayHit2D> CastCircle(Vec2 from, float radius, Vec2 direction, float maxDistance = 1000, LayerMask layers = {},
                                          bool triggers = true);
  // At once, without waiting for a step. What only touches doesn't overlap.
  static bool Overlap(const Collider2D& a, const Collider2D& b);
  // 9.81 downwards, in every new scene.
  static Vec2 Gravity();
};

}  // namespace engine
