#pragma once
// PhysicsWorld: all running colliders and bodies. Rays and triggers are answered from the colliders' exact
// shapes; the bodies' movement is the solver's.
//
// What happens in a step is written down first and told afterwards, when the world may be changed: a listener
// can destroy, hide or create whatever it likes.

#include <memory>
#include <vector>

#include "engine/physics/solver.h"

namespace engine {

class PhysicsWorld {
 public:
  static PhysicsWorld& Get();

  void Add(Collider& collider);
  void Remove(Collider& collider);
  void Add(Body& body);
  void Remove(Body& body);

  void Sync();        // objects that moved, fields that changed
  void BackToStep();  // before a step: bodies stand where the last step left them, not where they were drawn
  void Step(float seconds);
  void ShowBetweenSteps(float part);

  BodySolver solver;
  const std::vector<std::unique_ptr<ColliderRecord>>& Colliders() const { return colliders_; }

 private:
  struct News {  // something to tell, once the step is over
    Component::Hook hook;
    Ref<Collider> a, b;
    Vec3 point, normal;
    float speed;
  };
  void Sync(ColliderRecord& record);
  void JoinBody(ColliderRecord& record, BodyRecord* body);
  BodyRecord* BodyAbove(const Object& object) const;
  void TakeMove(BodyRecord& record);
  void Show(BodyRecord& record, const Pose& pose);
  void FindOverlaps();
  void WriteNews(const std::vector<Meeting>& before, const std::vector<Meeting>& now, bool triggers);
  void TellNews();
  void Tell(const News& news, bool toFirst);

  std::vector<std::unique_ptr<ColliderRecord>> colliders_;  // as they came
  std::vector<ColliderRecord*> byX_;                        // by their left edge, nearly sorted from step to step
  std::vector<std::unique_ptr<BodyRecord>> bodies_;
  std::vector<Meeting> touching_, inside_, insideNow_;
  std::vector<News> news_;
  std::vector<Ref<Component>> listeners_;
  unsigned lastId_ = 0;
};

}  // namespace engine
