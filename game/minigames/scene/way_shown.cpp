/*
 * Moves the head along a straight line each time the screen is enabled.
 */
#include "game/minigames/scene/way_shown.h"

REGISTER_COMPONENT(WayShown);

void WayShown::OnEnabled() {
  head->Rectangle()->SetPosition(from);
  // The answer is asked for once, here, and clamped: with 0.4 the head stops after 40% of the
  // line.
  Tweens::Value(*this, 0.0f, Clamp01(part()), seconds, [this](float now) { head->Rectangle()->SetPosition(Lerp(from, to, now)); })
      .SetDelay(delay)
      .SetEase(Ease::InOutQuad);
}
