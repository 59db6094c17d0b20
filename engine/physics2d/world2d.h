#pragma once
// PhysicsWorld2D: all running flat colliders and bodies. Box2D moves the bodies among the solids; rays and triggers
// are answered from the colliders' exact outlines, so they need no body and no awake one.
//
// Box2D reports touches while its world is locked. They are written down and told after the step, when a listener
// can destroy, hide or create whatever it likes.

#include <memory>
#include <vector>

#include "engine/physics2d/physics2d.h"
#include "engine/physics2d/shape2d.h"

namespace engine {

struct ColliderRecord2D {
  Collider2D* collider = nullptr;
  unsigned id = 0;            // in the order in which colliders came: the order of everything reported
  unsigned placeVersion = 0;  // of the object when it was last looked at; 0 = look again
  struct Fields {             // as they were then
    Collider2D::Shape shape{};
    Vec2 center{0, 0}, size{0, 0};
    float radius = 0, bounce = 0, friction = 0;
    bool trigger = false;
    std::uint32_t touches = 0;
    int layer = 0;
    std::vector<Vec2> points;
  } fields;
  PlacedShape2D placed;
  Box2 bounds;
  BodyRecord2D* body = nullptr;  // the nearest one on its object or above
  b2Body* wall = nullptr;        // a solid without a body stands by itself
  b2Fixture* fixture = nullptr;
  PlacedShape2D seen;  // as its body sees it
};

struct Pose2D {
  Vec2 position{0, 0};
  float turn = 0;  // radians, not wrapped
  bool operator==(const Pose2D&) const = default;
};

struct BodyRecord2D {
  Body2D* body = nullptr;
  b2Body* solid = nullptr;
  float mass = 0;
  bool kinematic = false, newParts = true;
  bool moving = false;  // a kinematic body on its way to `target`
  Vec2 target{0, 0};
  Pose2D before, now;     // the last step; drawing shows something between the two
  Vec3 shownAt{0, 0, 0};  // what the object was given, as it reads back
  Quat shownTurn{1, 0, 0, 0};
  unsigned shownVersion = 0;
  bool atRest = false;
};

class PhysicsWorld2D : b2ContactListener, b2ContactFilter {
 public:
  static PhysicsWorld2D& Get();

  void Add(Collider2D& collider);
  void Remove(Collider2D& collider);
  void Add(Body2D& body);
  void Remove(Body2D& body);

  void Sync();  // objects that moved, fields that changed
  void TakeFields(BodyRecord2D& body);
  void BackToStep();  // before a step: bodies stand where the last step left them, not where they were drawn
  void Step(float seconds);
  void ShowBetweenSteps(float part);

  Vec2 gravity{0, -9.81f};
  const std::vector<std::unique_ptr<ColliderRecord2D>>& Colliders() const { return colliders_; }

 private:
  struct Pair {  // a came before b
    ColliderRecord2D *a, *b;
    bool operator==(const Pair&) const = default;
    bool operator<(const Pair& o) const { return a->id != o.a->id ? a->id < o.a->id : b->id < o.b->id; }
  };
  struct News {  // something to tell, once the step is over
    Component::Hook hook;
    Contact2D contact;  // as `own` sees it
  };
  struct Told {  // who knows of a touch shall know of its end
    Ref<Collider2D> a, b;
    bool trigger;
  };
  struct Listener {
    Ref<Component> component;
    bool first;
  };

  b2World& World();
  void EndIfEmpty();
  void Sync(ColliderRecord2D& record);
  void TakeFields(ColliderRecord2D& record);
  void PlaceSolid(ColliderRecord2D& record, BodyRecord2D* body);
  void RemoveSolid(ColliderRecord2D& record);
  BodyRecord2D* BodyAbove(const Object& object) const;
  void TakeMove(BodyRecord2D& record);
  void Follow(BodyRecord2D& record);
  void Show(BodyRecord2D& record, const Pose2D& pose);
  void FindOverlaps();
  void TellNews();
  void Tell(const News& news);
  void Call(const News& news, const Listener& listener);

  bool ShouldCollide(b2Fixture* a, b2Fixture* b) override;
  void BeginContact(b2Contact* contact) override;
  void EndContact(b2Contact* contact) override;
  void PreSolve(b2Contact* contact, const b2Manifold*) override;
  static bool MayMeet(const ColliderRecord2D& a, const ColliderRecord2D& b);
  static bool Carries(const ColliderRecord2D& oneWay, Vec2 towardsOther, Vec2 otherMoves);

  std::unique_ptr<b2World> world_;                            // made anew for every scene: the same start, the same game
  std::vector<std::unique_ptr<ColliderRecord2D>> colliders_;  // as they came
  std::vector<ColliderRecord2D*> byX_;                        // by their left edge, nearly sorted from step to step
  std::vector<std::unique_ptr<BodyRecord2D>> bodies_;
  std::vector<b2Contact*> passing_;  // through one-way colliders, until they are out of them
  std::vector<Pair> inside_, insideNow_;
  std::vector<News> news_, telling_;
  std::vector<Told> told_;
  std::vector<Listener> listeners_;
  unsigned lastId_ = 0;
};

}  // namespace engine
