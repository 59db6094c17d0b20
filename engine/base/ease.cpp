/*
 * Computes eased values for a passed part of the time, and the values of keyed curves. Eased
 * answers both ends and the four single curves itself; the rest it splits by enum position into a
 * family and one of three directions, all built from In. Because of that arithmetic, Ease and
 * Family must list the families in the same order, with three entries of Ease to each.
 */
#include "engine/base/ease.h"

#include <cmath>
#include <numbers>

namespace engine {
namespace {

constexpr float kPi = std::numbers::pi_v<float>;

float Power(float t, int n) {
  float result = t;
  while (--n > 0) result *= t;
  return result;
}
float Back(float t, float overshoot) { return t * t * ((overshoot + 1) * t - overshoot); }
float Bounce(float t) {  // lands at 1, as "out" does
  constexpr float n = 7.5625f, d = 2.75f;
  // The first arc reaches 1 at t = 1 / d, as n is d squared; the later arcs dip to 0.75, 0.9375
  // and 0.984375 between landings.
  if (t < 1 / d) return n * t * t;
  if (t < 2 / d) return t -= 1.5f / d, n * t * t + 0.75f;
  if (t < 2.5f / d) return t -= 2.25f / d, n * t * t + 0.9375f;
  return t -= 2.625f / d, n * t * t + 0.984375f;
}
float Elastic(float t) { return -std::exp2(10 * (t - 1)) * std::sin((t - 1.075f) * 2 * kPi / 0.3f); }
float Spring(float t) { return (std::sin(t * kPi * (0.2f + 2.5f * t * t * t)) * std::pow(1 - t, 2.2f) + t) * (1 + 1.2f * (1 - t)); }

// Each family as its "in" half, from 0 to 1; the other two come from it by mirroring.
enum Family { kQuad, kCubic, kQuart, kQuint, kSine, kExpo, kCirc, kBounce, kBack, kElastic };
float In(Family family, float t, bool isHalf) {
  switch (family) {
    case kQuad: return Power(t, 2);
    case kCubic: return Power(t, 3);
    case kQuart: return Power(t, 4);
    case kQuint: return Power(t, 5);
    case kSine: return 1 - std::cos(t * kPi / 2);
    case kExpo: return std::exp2(10 * (t - 1));
    case kCirc: return 1 - std::sqrt(1 - t * t);
    case kBounce: return 1 - Bounce(1 - t);
    case kBack: return Back(t, isHalf ? 1.70158f * 1.525f : 1.70158f);
    case kElastic: return Elastic(t);
  }
  return t;
}

}  // namespace

float Eased(Ease ease, float part) {
  const bool returns = ease == Ease::Shake || ease == Ease::Punch;
  // Written as a negation so that NaN ends here too.
  if (!(part > 0)) return 0;  // both ends are exact, whatever the formula rounds to
  if (part >= 1) return returns ? 0 : 1;
  switch (ease) {
    case Ease::Linear: return part;
    case Ease::Spring: return Spring(part);
    case Ease::Shake: return std::sin(part * 2 * kPi);
    case Ease::Punch: return std::sin(part * 5 * kPi) * (1 - part) * (1 - part);
    default: break;
  }
  // InOutCubic stands 5 places after InQuad: 5 / 3 = 1 is kCubic, and 5 % 3 = 2 is the in-out
  // direction.
  const int index = static_cast<int>(ease) - static_cast<int>(Ease::InQuad);
  const auto family = static_cast<Family>(index / 3);
  switch (index % 3) {
    case 0: return In(family, part, false);
    case 1: return 1 - In(family, 1 - part, false);
    // Each half is the "in" curve at double speed and half height: InOutQuad at 0.75 gives 1 - 0.5
    // * 0.5 / 2 = 0.875.
    default: return part < 0.5f ? In(family, part * 2, true) / 2 : 1 - In(family, 2 - part * 2, true) / 2;
  }
}

float Curve::At(float time) const {
  if (keys.empty()) return 0;
  if (!(time > keys.front().time)) return keys.front().value;
  if (time >= keys.back().time) return keys.back().value;
  // Keys must be in ascending time. The last key is later than `time` here, so the search ends. Of
  // several keys at one time the last becomes `a`, which keeps `length` above 0.
  std::size_t i = 1;
  while (keys[i].time <= time) ++i;
  const CurveKey &a = keys[i - 1], &b = keys[i];
  const float length = b.time - a.time, t = (time - a.time) / length, t2 = t * t, t3 = t2 * t;
  // An infinite tangent holds the earlier value until the next key; in the formula below it would
  // give infinity or NaN.
  if (std::isinf(a.out) || std::isinf(b.in)) return a.value;  // a step
  return (2 * t3 - 3 * t2 + 1) * a.value + (t3 - 2 * t2 + t) * length * a.out + (3 * t2 - 2 * t3) * b.value + (t3 - t2) * length * b.in;
}

}  // namespace engine
