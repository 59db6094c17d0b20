#pragma once
// CircularLoadingAnimation: dots fly out into a circle, which turns and closes again, until it is hidden.

#include "engine/engine.h"

namespace Quillon::Subscription::UI {

class CircularLoadingAnimation : public engine::Component {
 public:
  engine::Ref<engine::Object> holder;  // its children are the dots
  float radius = 50, initialAngleOffset = 0, moveInOutTime = 0.15f, rotateByDegrees = 180, rotateTime = 0.15f, delay = 0;
  FIELDS(holder, radius, initialAngleOffset, moveInOutTime, rotateByDegrees, rotateTime, delay)
  void StartAnimation();
  void OnDisabled() override;

 private:
  void MoveOut();
  void Rotate();
  void MoveIn();
  void CancelAll();
  std::vector<engine::Ref<engine::Object>> children_;
};

}  // namespace Quillon::Subscription::UI
