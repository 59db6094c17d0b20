#pragma once
// SwipeDetector: tells once a press that a finger has swiped, and where the content should go: a finger that moves left wants to see what is
// on the right. How far it has to move grows with the screen's area.

#include "engine/engine.h"

namespace Quillon::Subscription::UI {

NAMED_ENUM(SwipeDirection, None = 0, Up = 1, Down = 2, Left = 3, Right = 4)

class SwipeDetector : public engine::Component {
 public:
  float minSwipeLength = 200;
  engine::Vec2 referenceResolution{2000, 2000};
  engine::Signal<SwipeDirection> OnSwiped;
  FIELDS(minSwipeLength, referenceResolution, OnSwiped)
  void OnEnabled() override;
  void OnPointerDown(engine::PointerEvent&) override;
  void OnPointerUp(engine::PointerEvent& event) override { Follow(event); }
  void OnDrag(engine::PointerEvent& event) override { Follow(event); }
  void OnBeginDrag(engine::PointerEvent& event) override { Follow(event); }

 private:
  void Follow(const engine::PointerEvent& event);
  engine::Vec2 pointerDownPos_{0, 0};
  float adjustedMinSwipeLength_ = 0;
  bool swipeOccured_ = true;  // until a finger comes down
};

}  // namespace Quillon::Subscription::UI
