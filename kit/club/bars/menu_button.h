#pragma once
// SubscriptionMenuButton: the button of the game's own screens that opens the club. It makes room while the club is open.

#include "engine/engine.h"
#include "kit/club/ui/effects/click_scale_animation.h"

namespace Quillon::Subscription::UI {

class SubscriptionMenuButton : public engine::Component {
 public:
  engine::Ref<engine::Rectangle> root;
  engine::Ref<ClickScaleAnimation> clickScaleAnimation;
  bool animate = true;
  float animationTime = 0.4f;
  engine::Vec2 appearedAnchoredPos{0, 0}, disappearedAnchoredPos{0, 0};
  FIELDS(root, clickScaleAnimation, animate, animationTime, appearedAnchoredPos, disappearedAnchoredPos)

  engine::Signal<SubscriptionMenuButton&> OnClick;
  engine::Rectangle* RectTransform() const { return root.get(); }

  void OnFrame() override;
  void OnPointerDown(engine::PointerEvent&) override;
  void OnPointerUp(engine::PointerEvent&) override;
  void OnPointerClick(engine::PointerEvent&) override;

 private:
  float openCloseTimer_ = 0;
};

}  // namespace Quillon::Subscription::UI
