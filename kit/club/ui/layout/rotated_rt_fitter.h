#pragma once
// RotatedRTFitter: for a panel that lies on its side: it is as wide as the screen is high, and as high as the screen is wide.

#include "engine/engine.h"

namespace Quillon::Subscription::UI {

class RotatedRTFitter : public engine::Component {
 public:
  engine::Ref<engine::Object> localRT, rootCanvasRT;  // found by themselves when they aren't given
  FIELDS(localRT, rootCanvasRT)
  void UpdateLayout();
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  engine::Subscription changed_ = 0;
};

}  // namespace Quillon::Subscription::UI
