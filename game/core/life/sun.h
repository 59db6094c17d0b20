#pragma once
// Sun: a sprite that breathes: it grows and shrinks by random amounts, brighter the larger it is.

#include "game/core/words.h"

class Sun : public Component {
 public:
  float alphaIntensity = 1, alphaFrequency = 1;
  Vec2 alphaMinIntesityRange{0.5f, 0.7f}, alphaMaxIntesityRange{0.8f, 1}, alphaFrequencyRange{1, 2};
  float alphaIntensityByScale = 1, scaleIntensity = 0.5f, scaleFrequency = 1;
  Vec2 scaleFrequencyRange{1, 2};
  FIELDS(alphaIntensity, alphaFrequency, alphaMinIntesityRange, alphaMaxIntesityRange, alphaFrequencyRange, alphaIntensityByScale,
         scaleIntensity, scaleFrequency, scaleFrequencyRange)
  void OnFirstRun() override;
  void AnimateAlpha();  // breathes in brightness alone, for content that wants it

 private:
  void Breathe(bool in);
  void Glow(bool up);
  float initialScale_ = 1, initialAlpha_ = 1;
};
