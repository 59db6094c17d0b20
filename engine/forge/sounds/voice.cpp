// The voices of animals. A throat makes a buzz of many overtones at the voice's pitch; the mouth lets some of them
// through better than others, and as it moves from one vowel to the next, we hear "miau" or "wuff". Small animals have
// short throats, which puts all of their vowels higher.

#include <algorithm>
#include <array>
#include <cmath>

#include "layers.h"

namespace forge {
namespace {

constexpr std::size_t kStretch = 64;
constexpr float kHighest = 9000;  // overtones above are left out: soft voices have none

struct Mouth {
  std::array<float, 3> places;  // where it resonates, for a grown human
  float open;                   // how much gets out
};
const std::map<std::string, Mouth>& Vowels() {
  static const std::map<std::string, Mouth> vowels = {
      {"i", {{290, 2250, 3000}, .75f}}, {"e", {{480, 1900, 2550}, .9f}}, {"a", {{780, 1250, 2500}, 1}},   {"o", {{520, 880, 2450}, .9f}},
      {"u", {{320, 800, 2300}, .7f}},   {"m", {{230, 1050, 2200}, .3f}}, {"r", {{420, 1250, 1650}, .7f}}, {"y", {{300, 1750, 2300}, .7f}}};
  return vowels;
}

Mouth MouthAt(const Layer& layer, float part) {
  const auto& says = layer.says;
  if (says.empty()) return Vowels().at("a");
  std::size_t next = 0;
  while (next < says.size() && says[next].first <= part) ++next;
  if (next == 0) return Vowels().at(says.front().second);
  if (next == says.size()) return Vowels().at(says.back().second);
  const float gap = says[next].first - says[next - 1].first, t = (part - says[next - 1].first) / gap;
  const float way = t * t * (3 - 2 * t);  // a mouth starts and stops softly
  const Mouth &from = Vowels().at(says[next - 1].second), &to = Vowels().at(says[next].second);
  Mouth mouth = from;
  for (std::size_t i = 0; i < 3; ++i) mouth.places[i] += (to.places[i] - from.places[i]) * way;
  mouth.open += (to.open - from.open) * way;
  return mouth;
}

// How well the mouth lets a frequency through. Above the three places that vowels move, every throat has more.
float Passes(const Mouth& mouth, float throat, float frequency) {
  float through = mouth.open;
  const auto resonate = [&](float place) {
    const float at = place / throat, width = 80 + 0.09f * at, off = at * at - frequency * frequency;
    through *= at * at / std::sqrt(off * off + 2 * width * width * frequency * frequency);
  };
  for (const float place : mouth.places) resonate(place);
  for (float place = 3500; place / throat < 1.3f * kHighest; place += 1000) resonate(place);
  return through;
}

// The buzz of the throat, overtone by overtone.
class Buzz {
 public:
  explicit Buzz(const Layer& layer) : layer_(layer) {}

  // The loudness of each overtone for the next block.
  void Listen(float pitch, float part) {
    from_ = to_;
    const Mouth mouth = MouthAt(layer_, part);
    const auto count = static_cast<std::size_t>(std::max(1.0f, kHighest / pitch));
    to_.assign(std::max(count, from_.size()), 0);
    for (std::size_t k = 0; k < count; ++k) {
      const float frequency = static_cast<float>(k + 1) * pitch;
      to_[k] = Passes(mouth, layer_.throat, frequency) * std::pow(static_cast<float>(k + 1), -0.8f) * (1 - frequency / (kHighest * 1.1f));
    }
    if (from_.empty()) from_ = to_;
    from_.resize(to_.size());
  }

  float At(float phase, float way) const {
    // sin(k x) from the two before it, which spares a sine for each overtone
    const double twice = 2 * std::cos(static_cast<double>(kTurn * phase));
    double last = 0, now = std::sin(static_cast<double>(kTurn * phase)), sum = 0;
    for (std::size_t k = 0; k < to_.size(); ++k) {
      sum += now * static_cast<double>(from_[k] + (to_[k] - from_[k]) * way);
      const double next = twice * now - last;
      last = now, now = next;
    }
    return static_cast<float>(sum);
  }

 private:
  const Layer& layer_;
  std::vector<float> from_, to_;
};

float Strength(const std::vector<float>& samples) {
  double sum = 0;
  for (const float sample : samples) sum += static_cast<double>(sample) * static_cast<double>(sample);
  return static_cast<float>(std::sqrt(sum / static_cast<double>(samples.size() + 1)));
}

}  // namespace

bool IsVowel(const std::string& word) { return Vowels().contains(word); }

Wave Voice(const Layer& layer, Chance& chance) {
  const std::size_t count = FramesIn(layer.length);
  Wave wave{1, std::vector<float>(count)};
  std::vector<float> breath(count);
  Buzz buzz(layer);
  std::array<Resonance, 3> mouth;
  Pitch line(layer);
  float phase = 0, growlPhase = 0, jitter = 0;
  for (std::size_t i = 0; i < count; ++i) {
    const float part = static_cast<float>(i) / static_cast<float>(count);
    jitter += (0.5f * chance.Next() - jitter) * 0.01f;  // no throat holds a pitch exactly
    const float pitch = line.Next(static_cast<float>(i) / kRate) * (1 + 0.15f * jitter);
    if (i % kStretch == 0) {
      buzz.Listen(pitch, part);
      const Mouth shape = MouthAt(layer, part);
      for (std::size_t f = 0; f < 3; ++f) mouth[f].Set(shape.places[f] / layer.throat, 3);
    }
    phase = std::fmod(phase + pitch / kRate, 1.0f);
    growlPhase = std::fmod(growlPhase + (layer.growlRate > 0 ? layer.growlRate : pitch / 2) / kRate, 1.0f);
    const float rough = 1 - layer.growl * (0.5f + 0.5f * std::cos(kTurn * growlPhase));
    wave.samples[i] = rough * buzz.At(phase, static_cast<float>(i % kStretch) / kStretch);
    // Breath comes in puffs, as the throat opens.
    const float puff = chance.Next() * rough * (0.6f + 0.4f * std::cos(kTurn * phase));
    for (Resonance& f : mouth) breath[i] += f.Next(puff, Resonance::Band);
  }
  const float airy = layer.breath * Strength(wave.samples) / std::max(Strength(breath), 1e-6f);
  for (std::size_t i = 0; i < count; ++i) wave.samples[i] += airy * breath[i];
  return wave;
}

}  // namespace forge
