#pragma once
// What happens when the dog touches something of the road. Obstacles, platforms and the ground's holes are told apart by tags; the dog
// and all its colliders are tagged "Dog".

#include "engine/physics2d/physics2d.h"
#include "game/core/mono_singleton.h"

namespace MiniGames::Runner {

bool IsDog(const engine::Collider2D& other);

// On the dog: a hit costs a heart, and for a moment nothing more can happen to it.
class CollisionsHandler : public MonoSingleton<CollisionsHandler> {
 public:
  static constexpr float HARMLESS_AFTER_HIT = 3;
  FIELDS()
  bool playerIsInvincible = false;

  void OnTriggerEnter2D(engine::Collider2D& other) override;
  void OnPhysicsStep() override;
  void RemoveLife();
  void DisableObstacles(float duration);

 private:
  float harmlessLeft_ = 0;  // counted while the round runs
};

// Something to ride on: its front is an obstacle, its top is solid. Who ran into the front passes through the rest.
class Platform : public Component {
 public:
  Ref<engine::Collider2D> col;
  FIELDS(col)
  void OnTriggerEnter2D(engine::Collider2D& other) override;
};

// Answers the dog's touch with a motion: a lantern swings, a ring grows wide.
class TouchMotion : public Component {
 public:
  Ref<engine::WorldSkeleton> skeleton;
  std::string touched, idle = "idle";
  FIELDS(skeleton, touched, idle)
  void OnTriggerEnter2D(engine::Collider2D& other) override;
};

}  // namespace MiniGames::Runner
