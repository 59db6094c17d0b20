#pragma once
// Layers: the sounds that we make ourselves. Each comes out with a peak of 1; recipes mix them.

#include "recipe.h"
#include "wave.h"

namespace forge {

Wave Tone(const Layer& layer, Chance& chance);    // held: sine, soft, round, hollow, reed
Wave Struck(const Layer& layer, Chance& chance);  // hit once: wood, glass, bell, coin, skin, plastic
Wave Noise(const Layer& layer, Chance& chance);
Wave Voice(const Layer& layer, Chance& chance);   // voice.cpp

bool IsVowel(const std::string& word);

// The loudness curve (as the ear hears it), trembling, and soft ends that never click.
void Shape(Wave& wave, const Layer& layer);
// `below` and `above`: what is higher, or lower, goes.
void Filter(Wave& wave, const Layer& layer);
void SetPeak(Wave& wave, float peak);

// The layer's pitch while it sounds, with its wobble, and smoothed: throats and strings do not jump.
class Pitch {
 public:
  explicit Pitch(const Layer& layer) : layer_(layer), now_(layer.pitch.At(0)), follow_(1 / (0.035f * layer.length * kRate + 1)) {}
  float Next(float seconds);

 private:
  const Layer& layer_;
  float now_, follow_;
};

// A filter whose place may move while it works; passes what is low, high or around its place.
class Resonance {
 public:
  enum Kind { Low, High, Band };
  void Set(float frequency, float sharpness);
  float Next(float in, Kind kind);

 private:
  float g_ = 0, k_ = 1, a_ = 1, low_ = 0, band_ = 0;
};

}  // namespace forge
