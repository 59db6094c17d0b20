#pragma once
// Somebody who plays Runner: sees what comes next on the road and knows when to press. Or dreams.

#include "engine/play/driver.h"
#include "game/minigames/runner/movement_controller.h"

class RunnerPlayer {
 public:
  enum class Button { None, Jump, Duck };
  struct Sight {
    float front = 0, middle = 0;
    bool isHigh = false, carries = false;
  };

  static MiniGames::Runner::MovementController& Dog() { return *MiniGames::Runner::MovementController::instance; }

  // The next thing that wants a button.
  static Object* Next(Sight& sight) {
    Object* next = nullptr;
    float nearest = Dog().object().Position().x;
    const float from = nearest;
    for (const char* row : {"Road", "Things"})
      for (const auto& one : engine::Scenes::Active().Find(row)->Children()) {
        const Object* front = one->Find("Front");
        const bool carries = front && front->Tag() == "Platform";
        if (!carries && one->Tag() != "GroundObstacles" && one->Tag() != "Obstacles") continue;
        const Box2 bounds = (carries ? *front : *one).GetInChildren<engine::Collider2D>(true)->Bounds();
        if (bounds.max.x + 0.35f < from || (next && bounds.min.x > nearest)) continue;
        nearest = bounds.min.x;
        next = one.get();
        sight = {bounds.min.x, bounds.Center().x, bounds.min.y > 1, carries};
      }
    return next;
  }

  // Called every frame. A jump is highest above the middle of an obstacle, or where the dog wants to land.
  Button Wants() {
    Sight sight;
    Object* next = Next(sight);
    if (!next || done_.get() == next) return Button::None;
    const float way = (sight.carries ? sight.front : sight.middle) - Dog().object().Position().x;
    if (way > Dog().GetCurrentSpeed() * (sight.isHigh ? 0.75f : 0.61f) + 0.05f) return Button::None;
    done_ = next;
    return sight.isHigh ? Button::Duck : Button::Jump;
  }
  void Overlook(Object& thing) { done_ = thing; }

 private:
  Ref<Object> done_;
};
