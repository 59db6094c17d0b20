// What takes things off the road by itself.

#include "engine/physics2d/physics2d.h"
#include "game/core/words.h"

// Ends whatever of its tags runs into it: behind the dog, say, what nobody sees any more.
class TaggedObjectsDestroyer : public Component {
 public:
  std::vector<std::string> tags;
  FIELDS(tags)
  bool ShouldDestroy(const engine::Collider2D& other) const { return std::ranges::find(tags, other.Tag()) != tags.end(); }
  void OnTriggerEnter2D(engine::Collider2D& other) override {
    if (ShouldDestroy(other)) other.object().Destroy();
  }
};
REGISTER_COMPONENT(TaggedObjectsDestroyer);

namespace MiniGames::Runner {

// An obstacle that is gone a moment after a vehicle has run into it.
class DestroyAfterCollision : public Component {
 public:
  Ref<engine::Collider2D> obstacleCollider;
  std::vector<Ref<engine::Collider2D>> vehicles;
  float timeToDestroy = 2;  // seconds
  FIELDS(NEEDED(obstacleCollider), vehicles, timeToDestroy)
  void OnPhysicsStep() override;

 private:
  bool touched_ = false;
};
REGISTER_COMPONENT(DestroyAfterCollision);

void DestroyAfterCollision::OnPhysicsStep() {
  touched_ = touched_ || std::ranges::any_of(vehicles, [this](const auto& one) {
               return one && one->IsRunning() && engine::Physics2D::Overlap(*obstacleCollider, *one);
             });
  if (touched_ && (timeToDestroy -= Time::kPhysicsStep) < 0) object().Destroy();
}

}  // namespace MiniGames::Runner
