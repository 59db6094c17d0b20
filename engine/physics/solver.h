#pragma once
// BodySolver: what Bullet does for us: bodies fall, roll, bounce and come to rest among the solid colliders.
// It knows records, not components, and calls nobody: what touched stands in Touches() after a step.

#include <memory>
#include <vector>

#include "engine/physics/bullet.h"
#include "engine/physics/physics.h"
#include "engine/physics/shape.h"

namespace engine {

struct ColliderRecord {
  Collider* collider = nullptr;
  unsigned id = 0;            // in the order in which colliders came: the order of everything reported
  unsigned placeVersion = 0;  // of the object when it was last looked at; 0 = look again
  Collider::Shape kind{};     // the fields as they were then
  Vec3 center{0, 0, 0}, size{0, 0, 0};
  float radius = 0;
  bool trigger = false;
  PlacedShape placed;
  Box3 bounds;
  BodyRecord* body = nullptr;                   // the nearest one on its object or above
  std::unique_ptr<btCollisionShape> wallShape;  // a solid without a body stands like a wall
  std::unique_ptr<btCollisionObject> wall;
  PlacedShape standing;  // as the wall was placed last
};

struct BodyRecord {
  struct Part {
    ColliderRecord* collider;
    PlacedShape shape;  // as seen from the body
    std::unique_ptr<btCollisionShape> solid;
  };
  Body* body = nullptr;
  std::vector<Part> parts;
  std::unique_ptr<btCollisionShape> whole;  // of several parts, or of none
  std::unique_ptr<btRigidBody> rigid;
  float mass = 0;
  bool kinematic = false, stale = true;  // stale: parts have changed
  Vec3 velocityBefore{0, 0, 0};          // the last step
  Pose before, now;                      // the last step; drawing shows something between the two
  Pose shown;                            // what the object was given, as it reads back
  unsigned shownVersion = 0;
  bool atRest = false;
};

// Two colliders that touch or overlap; a came before b.
struct Meeting {
  ColliderRecord *a, *b;
  Vec3 point{0, 0, 0}, normal{0, 0, 0};  // normal: towards a
  float speed = 0;
};
inline bool operator<(const Meeting& x, const Meeting& y) { return x.a->id != y.a->id ? x.a->id < y.a->id : x.b->id < y.b->id; }

class BodySolver {
 public:
  BodySolver();
  ~BodySolver();

  void PlaceWall(ColliderRecord& solid);  // again whenever it has moved or changed
  void RemoveWall(ColliderRecord& solid);
  void Add(BodyRecord& body);
  void Remove(BodyRecord& body);
  void Drop(BodyRecord& body, const ColliderRecord& part);  // at once: its shape is about to go
  void TakeFields(BodyRecord& body);                        // the component's settings, and the parts if they are stale
  void Place(BodyRecord& body, const Pose& pose);
  Pose PoseOf(const BodyRecord& body) const;
  void Wake(const Box3& near);              // bodies whose surroundings have changed
  void LetGo(const ColliderRecord& solid);  // forgets its contacts: whom it may touch has changed
  void Step(float seconds);
  const std::vector<Meeting>& Touches() const { return touches_; }
  void Reset();  // when nothing is left: the next scene starts from the same state

  Vec3 gravity{0, -9.81f, 0};

 private:
  struct Bullet;
  void Shape(BodyRecord& body);
  void SetWeight(BodyRecord& body);
  void GatherTouches();
  std::unique_ptr<Bullet> bullet_;
  std::vector<BodyRecord*> bodies_;
  std::vector<Meeting> touches_;
};

}  // namespace engine
