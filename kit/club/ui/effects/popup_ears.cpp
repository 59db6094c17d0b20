/*
 * Flattens the object to no height when it is enabled, then tweens it up with an overshoot.
 */
#include "kit/club/ui/effects/popup_ears.h"

namespace Quillon::Subscription::UI {

REGISTER_COMPONENT(PopupEars);

void PopupEars::OnEnabled() {
  object().SetLocalScale({1, 0, 1});
  engine::Tweens::Scale(object(), {1, 1, 1}, time).SetDelay(delay).SetEase(engine::Ease::OutBack).SetUnscaled().For(*this);
}

}  // namespace Quillon::Subscription::UI
