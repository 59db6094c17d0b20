/*
 * Measures, mixes and reshapes whole Waves. MixIn changes the mix it is given, while the others
 * leave their input alone and return something new. ToMono and Loop heed interleaved channels;
 * MixIn and Resampled treat the samples as a single channel.
 */
#include "wave.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace forge {

float Peak(const Wave& wave) {
  float peak = 0;
  for (const float sample : wave.samples) peak = std::max(peak, std::abs(sample));
  return peak;
}

void MixIn(Wave& mix, const Wave& what, float at, float level) {
  const std::size_t start = FramesIn(at);
  if (mix.samples.size() < start + what.samples.size()) mix.samples.resize(start + what.samples.size());
  for (std::size_t i = 0; i < what.samples.size(); ++i) mix.samples[start + i] += what.samples[i] * level;
}

Wave ToMono(const Wave& wave) {
  if (wave.channels == 1) return wave;
  Wave mono;
  for (std::size_t i = 0; i + 1 < wave.samples.size(); i += 2) mono.samples.push_back((wave.samples[i] + wave.samples[i + 1]) / 2);
  return mono;
}

Wave Resampled(const Wave& wave, float speed) {
  Wave out;
  // `speed` must be above 0, or the loop would not end. At 1.5 it reads at 0, 1.5 and 3, where 1.5
  // is halfway between samples 1 and 2.
  for (double at = 0; at + 1 < static_cast<double>(wave.samples.size()); at += speed) {
    const auto i = static_cast<std::size_t>(at);
    const float part = static_cast<float>(at - static_cast<double>(i));
    out.samples.push_back(wave.samples[i] + (wave.samples[i + 1] - wave.samples[i]) * part);
  }
  return out;
}

Wave Loop(const Wave& wave, std::size_t start, std::size_t length) {
  const auto channels = static_cast<std::size_t>(wave.channels);
  const auto first = wave.samples.begin() + static_cast<long>(start * channels);
  Wave loop{wave.channels, {first, first + static_cast<long>(length * channels)}};
  // `start + length` must not exceed the wave's frames, as the subtraction is unsigned. If nothing
  // follows the loop, nothing is blended.
  const std::size_t after = std::min(wave.Frames() - start - length, length);
  for (std::size_t frame = 0; frame < after; ++frame) {
    const float in = std::numbers::pi_v<float> / 2 * static_cast<float>(frame) / static_cast<float>(after);
    for (std::size_t c = 0; c < channels; ++c) {
      float& sample = loop.samples[frame * channels + c];
      const float next = wave.samples[(start + length + frame) * channels + c];
      // At frame 0 only `next` counts, the very sample that followed the loop's last one.
      sample = sample * std::sin(in) + next * std::cos(in);  // which begins without a jerk: that would click
    }
  }
  return loop;
}

}  // namespace forge
