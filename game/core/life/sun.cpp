/*
 * Lets the sun swell and shrink without end through tweens that each start their successor.
 * Breathe begins on the first run and drives scale and alpha together; Glow, begun by
 * AnimateAlpha, swings the alpha alone between a low and a high range.
 */
#include "game/core/life/sun.h"

REGISTER_COMPONENT(Sun).Operation("AnimateAlpha", &Sun::AnimateAlpha);

namespace {
float InRange(Vec2 range) { return Random::Range(range.x, range.y); }
}  // namespace

void Sun::OnFirstRun() {
  initialScale_ = object().LocalScale().x;
  if (const auto* sprite = Get<SpriteRenderer>()) initialAlpha_ = sprite->color.a;
  Breathe(true);
}

void Sun::Breathe(bool in) {
  // A scaleIntensity of 0.2 makes smallest 0.8: in aims at 1 to 1.25 times the initial size, out
  // at 0.8 to 1. The floor of 0.01 keeps the division from zero.
  const float smallest = std::max(1 - scaleIntensity, 0.01f), part = in ? Random::Range(1.0f, 1 / smallest) : Random::Range(smallest, 1.0f);
  const float seconds = InRange(scaleFrequencyRange) / scaleFrequency, size = initialScale_ * part;
  const float alpha = initialAlpha_ * part * (in ? alphaIntensityByScale : 1 / alphaIntensityByScale);
  Tweens::Alpha(object(), alpha, seconds);
  // Only the scale's end starts the next breath; the alpha tween beside it takes equally long.
  Tweens::Scale(object(), {size, size, 1}, seconds).OnComplete([this, in] { Breathe(!in); });
}

void Sun::AnimateAlpha() { Glow(false); }

void Sun::Glow(bool up) {
  const float alpha = up ? InRange(alphaMaxIntesityRange) * alphaIntensity : InRange(alphaMinIntesityRange) / alphaIntensity;
  Tweens::Alpha(object(), alpha, InRange(alphaFrequencyRange) / alphaFrequency).OnComplete([this, up] { Glow(!up); });
}
