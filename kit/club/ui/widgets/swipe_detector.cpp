/*
 * Compares the finger's place with where it came down, and signals one direction when the distance
 * suffices.
 */
#include "kit/club/ui/widgets/swipe_detector.h"

namespace Quillon::Subscription::UI {

REGISTER_COMPONENT(SwipeDetector);

void SwipeDetector::OnEnabled() {
  const engine::Vec2 screen = engine::Screen::Size();
  // On a 1000 x 2000 screen the defaults give 200 / 4000000 * 2000000 = 100.
  adjustedMinSwipeLength_ = minSwipeLength / (referenceResolution.x * referenceResolution.y) * (screen.x * screen.y);
}

void SwipeDetector::OnPointerDown(engine::PointerEvent& event) {
  swipeOccured_ = false;
  pointerDownPos_ = event.position;
}

void SwipeDetector::Follow(const engine::PointerEvent& event) {
  // Points back to the start, so a finger moving left has a positive x.
  const engine::Vec2 back = pointerDownPos_ - event.position;
  if (swipeOccured_ || glm::length(back) < adjustedMinSwipeLength_) return;
  swipeOccured_ = true;
  if (std::abs(back.x) > std::abs(back.y)) OnSwiped(back.x > 0 ? SwipeDirection::Right : SwipeDirection::Left);
  else OnSwiped(back.y > 0 ? SwipeDirection::Up : SwipeDirection::Down);
}

}  // namespace Quillon::Subscription::UI
