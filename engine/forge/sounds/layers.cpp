/*
 * Computes single layers sample by sample, in one channel. Tone, Struck and Noise start from a
 * silent wave of the layer's length and fill it; Filter and Shape then change it in place. Pitch
 * and Resonance carry state from sample to sample, so a tone, a partial or a filter run needs its
 * own and must go through the wave in order. Raw sums may exceed 1, and MakeLayer sets the peak
 * afterwards.
 */
#include "layers.h"

#include <algorithm>
#include <cmath>

namespace forge {
namespace {

constexpr std::size_t kBlock = 32;  // filters and loudness are looked up this seldom

// What struck things are made of: partials beside the lowest, each with its loudness and how soon it is over.
struct Partial {
  float ratio, level, lasts;
};
const std::vector<Partial>& Material(const Layer& layer) {
  // Wood's second partial sounds at 2.57 times the pitch, with 0.35 of the loudness, and dies in
  // half the time.
  static const std::map<std::string, std::vector<Partial>> materials = {
      {"wood", {{1, 1, 1}, {2.57f, .35f, .5f}, {4.9f, .12f, .25f}}},
      {"plastic", {{1, 1, 1}, {1.83f, .5f, .6f}, {3.4f, .15f, .4f}}},
      {"skin", {{1, 1, 1}, {1.59f, .4f, .6f}, {2.14f, .25f, .45f}, {2.65f, .1f, .3f}}},
      {"glass", {{1, 1, 1}, {2.32f, .4f, .6f}, {4.25f, .15f, .35f}, {6.6f, .05f, .2f}}},
      {"bell", {{1, 1, 1}, {2, .5f, .8f}, {2.76f, .25f, .6f}, {5.4f, .1f, .35f}}},
      {"coin", {{1, 1, 1}, {1.49f, .7f, .9f}, {2.71f, .3f, .5f}, {4.1f, .12f, .3f}}},
      {"drop", {{1, 1, 1}, {2.01f, .12f, .6f}}}};
  const auto found = materials.find(layer.flavour);
  if (found == materials.end()) throw RecipeError(layer.place + ": nothing is made of \"" + layer.flavour + "\"");
  return found->second;
}

const std::vector<float>& Overtones(const Layer& layer) {
  // Place k holds the loudness of k + 1 times the pitch; "hollow" has zeros at the even multiples.
  static const std::map<std::string, std::vector<float>> tones = {{"sine", {1}},
                                                                  {"soft", {1, .22f, .07f, .02f}},
                                                                  {"round", {1, 0, .11f, 0, .04f}},
                                                                  {"hollow", {1, 0, .33f, 0, .18f, 0, .1f, 0, .05f}},
                                                                  {"reed", {1, .6f, .42f, .3f, .2f, .14f, .1f, .06f, .04f}}};
  const auto found = tones.find(layer.flavour);
  if (found == tones.end()) throw RecipeError(layer.place + ": there is no tone \"" + layer.flavour + "\"");
  return found->second;
}

}  // namespace

float Pitch::Next(float seconds) {
  const float wobble = std::exp2(layer_.wobble / 12 * std::sin(kTurn * layer_.wobbleRate * seconds));
  // Goes a small share of the way to the wished pitch, lagging by about 3.5% of the layer's
  // length. The share is meant for one call per sample.
  now_ += (layer_.pitch.At(seconds / layer_.length) * wobble - now_) * follow_;
  return now_;
}

void Resonance::Set(float frequency, float sharpness) {
  // The tangent runs off to infinity at half the sample rate, so the frequency is held below that.
  // low_ and band_ are left alone, so the filter can move while it sounds.
  g_ = std::tan(kTurn / 2 * std::clamp(frequency, 10.0f, 0.45f * kRate) / kRate);
  k_ = 1 / sharpness;
  a_ = 1 / (1 + g_ * (g_ + k_));
}

float Resonance::Next(float in, Kind kind) {
  const float high = (in - (g_ + k_) * band_ - low_) * a_;
  const float band = g_ * high + band_, low = g_ * band + low_;
  band_ = g_ * high + band;
  low_ = g_ * band + low;
  // Scaling the band by k_ makes its gain 1 at the centre, however sharp it is.
  return kind == Low ? low : kind == High ? high : band * k_;
}

void SetPeak(Wave& wave, float peak) {
  const float now = Peak(wave);
  // A silent wave stays as it is instead of being divided by 0.
  if (now > 0)
    for (float& sample : wave.samples) sample *= peak / now;
}

void Shape(Wave& wave, const Layer& layer) {
  const auto count = static_cast<float>(wave.samples.size());
  for (std::size_t i = 0; i < wave.samples.size(); ++i) {
    const float at = static_cast<float>(i), heard = layer.loud.At(at / count);
    const float tremble = 1 - layer.tremble * (0.5f + 0.5f * std::sin(kTurn * layer.trembleRate * at / kRate));
    const float ends = std::min({1.0f, at / (0.002f * kRate), (count - at) / (0.004f * kRate)});
    // The curve is squared: at 0.5 it leaves a quarter of the amplitude, 12 dB less.
    wave.samples[i] *= heard * heard * tremble * ends;
  }
}

void Filter(Wave& wave, const Layer& layer) {
  const auto run = [&](const Curve& place, Resonance::Kind kind) {
    if (!place) return;
    Resonance first, second;  // twice, for a steep slope
    for (std::size_t i = 0; i < wave.samples.size(); ++i) {
      if (i % kBlock == 0) {
        const float frequency = place.At(static_cast<float>(i) / static_cast<float>(wave.samples.size()));
        // These two sharpnesses together make a fourth-order Butterworth filter, flat up to its
        // edge and then falling by 24 dB an octave.
        first.Set(frequency, 0.54f), second.Set(frequency, 1.31f);
      }
      wave.samples[i] = second.Next(first.Next(wave.samples[i], kind), kind);
    }
  };
  run(layer.below, Resonance::Low);
  run(layer.above, Resonance::High);
}

Wave Tone(const Layer& layer, Chance&) {
  const auto& overtones = Overtones(layer);
  Wave wave{1, std::vector<float>(FramesIn(layer.length))};
  Pitch pitch(layer);
  float phase = 0;
  for (std::size_t i = 0; i < wave.samples.size(); ++i) {
    // Kept within one turn, as a float grows coarse when it counts up. Whole multiples of the
    // phase do not jump at the wrap.
    phase = std::fmod(phase + pitch.Next(static_cast<float>(i) / kRate) / kRate, 1.0f);
    for (std::size_t k = 0; k < overtones.size(); ++k)
      wave.samples[i] += overtones[k] * std::sin(kTurn * static_cast<float>(k + 1) * phase);
  }
  return wave;
}

Wave Struck(const Layer& layer, Chance& chance) {
  Wave wave{1, std::vector<float>(FramesIn(layer.length))};
  for (const Partial& partial : Material(layer)) {
    // Each partial has a Pitch and a phase of its own: most ratios are not whole, so a shared
    // phase would jump at the wrap.
    Pitch pitch(layer);
    const float level = partial.level * chance.Between(0.8f, 1.2f);
    float phase = 0;
    for (std::size_t i = 0; i < wave.samples.size(); ++i) {
      const float at = static_cast<float>(i) / kRate;
      phase = std::fmod(phase + partial.ratio * pitch.Next(at) / kRate, 1.0f);
      // exp(-6) is about 0.0025, so a partial whose `lasts` is 0.5 is down by 52 dB halfway
      // through.
      wave.samples[i] += level * std::sin(kTurn * phase) * std::exp(-6 * at / (layer.length * partial.lasts));
    }
  }
  return wave;
}

Wave Noise(const Layer& layer, Chance& chance) {
  Wave wave{1, std::vector<float>(FramesIn(layer.length))};
  for (float& sample : wave.samples) sample = chance.Next();
  return wave;
}

}  // namespace forge
