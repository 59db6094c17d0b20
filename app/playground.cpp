// The playground (scene "Playground"): the engine in a nutshell, for trying things out and for tests that touch everything at once.

#include "engine/engine.h"

using namespace engine;

// The ground: whoever lives here walks to where it is tapped.
class WalksWhereTapped : public Component {
 public:
  Ref<WalkAgent> walker;
  Ref<Object> visual;  // turns to the left and to the right
  Ref<WorldSkeleton> skeleton;
  std::string walking, standing;  // animations
  FIELDS(walker, NEEDED(visual), skeleton, walking, standing)

  void OnFirstRun() override { Play(standing); }
  void OnPointerClick(PointerEvent& event) override {
    if (!walker || !walker->SetDestination(event.worldPosition)) return;
    Play(walking);
    isWalking_ = true;
  }
  void OnFrame() override {
    if (!isWalking_ || !walker) return;
    const Vec3 velocity = walker->Velocity();
    if (std::abs(velocity.x) > 0.1f) visual->SetLocalEuler(velocity.x > 0 ? Vec3(-25, 180, 0) : Vec3(25, 0, 0));
    if (walker->RemainingDistance() > 0.02f) return;
    isWalking_ = false;
    Play(standing);
  }

 private:
  void Play(const std::string& animation) {
    if (skeleton) skeleton->State().Set(0, animation, true);
  }
  bool isWalking_ = false;
};
REGISTER_COMPONENT(WalksWhereTapped);

// Follows the finger and flies on as fast as the finger was.
class Thrown : public Component {
 public:
  Ref<Body> body;
  FIELDS(body)

  void OnPointerDown(PointerEvent&) override {
    speed_ = Vec3(0);
    body->SetKinematic(true);
  }
  void OnDrag(PointerEvent& event) override {
    if (!event.camera) return;
    const Vec3 before = object().Position(), eye = event.camera->object().Position();
    const float depth = glm::dot(before - eye, event.camera->object().Rotation() * Vec3(0, 0, 1));
    Vec3 to = event.camera->ScreenToWorld(event.position, depth);
    to.y = std::max(to.y, 0.4f);
    speed_ = Lerp(speed_, (to - before) / std::max(Time::Delta(), 0.001f), 0.5f);
    object().SetPosition(to);
  }
  void OnPointerUp(PointerEvent&) override {
    body->SetKinematic(false);
    body->SetVelocity(speed_);
  }

 private:
  Vec3 speed_{0, 0, 0};
};
REGISTER_COMPONENT(Thrown);
