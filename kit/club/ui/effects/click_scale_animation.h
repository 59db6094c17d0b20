#pragma once
// ClickScaleAnimation: a button gives way under the finger, and comes back when it lets go.

#include "engine/engine.h"

namespace Quillon::Subscription::UI {

class ClickScaleAnimation : public engine::Component {
 public:
  engine::Ref<engine::Object> target;  // none: its own object
  engine::Vec3 clickedScale{0.9f, 0.9f, 1};
  float clickTime = 0.25f;
  FIELDS(target, clickedScale, clickTime)
  void OnEnabled() override;
  void OnFrame() override;
  void SetClicked(bool clicked) { isClicked_ = clicked; }

 private:
  bool isClicked_ = false;
  float clickTimer_ = 0;
};

}  // namespace Quillon::Subscription::UI
