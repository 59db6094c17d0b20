/*
 * Puts the graphic in the first colour at once, so that it holds through the delay, then blends it
 * along the curve in unscaled time.
 */
#include "kit/club/ui/effects/fade_rt_effect.h"

namespace Quillon::Subscription::UI {

REGISTER_COMPONENT(FadeRTEffect);

void FadeRTEffect::PerformFade(engine::Color from, engine::Color to, float time, float delay) {
  // A fade still running would go on writing to the same colour.
  Cancel();
  auto* graphic = objectToFade ? objectToFade->Get<engine::Graphic>() : nullptr;
  if (!graphic) return;
  graphic->color = from;
  const auto fade = [this, graphic = engine::Ref(graphic), from, to](float part) {
    if (graphic) graphic->color = engine::Lerp(from, to, fadeCurve.At(part));
  };
  animationID = engine::Tweens::Value(*this, 0, 1, time, fade).SetDelay(delay).SetUnscaled().Id();
}

void FadeRTEffect::Cancel() { engine::Tweens::Cancel(std::exchange(animationID, -1)); }

}  // namespace Quillon::Subscription::UI
