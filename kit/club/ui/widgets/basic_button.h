#pragma once
// BasicButton: the club's button. It gives way under the finger, clicks, and tells which one was pressed.

#include "kit/club/ui/effects/click_scale_animation.h"

namespace Quillon::Subscription::UI {

class BasicButton : public engine::Selectable {
 public:
  engine::Ref<ClickScaleAnimation> clickScaleAnimation;
  engine::Signal<BasicButton&> OnClick;
  MORE_FIELDS(engine::Selectable, clickScaleAnimation, OnClick)
  void OnPointerDown(engine::PointerEvent&) override;
  void OnPointerUp(engine::PointerEvent&) override;
  void OnPointerClick(engine::PointerEvent&) override;
  void Click();  // as if it had been tapped
};

}  // namespace Quillon::Subscription::UI
