#pragma once
// PopupEars: the ears of a card pop up once it has arrived, a bit too far.

#include "engine/engine.h"

namespace Quillon::Subscription::UI {

class PopupEars : public engine::Component {
 public:
  float delay = 0.3f, time = 0.35f;
  FIELDS(delay, time)
  void OnEnabled() override;
};

}  // namespace Quillon::Subscription::UI
