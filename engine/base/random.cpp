/*
 * Two separate sources: a repeatable generator with one global 64-bit state, and StrongRandom,
 * which asks the kernel and ignores the seed. The ranges and the circle all draw through Next, so
 * each extra or missing draw shifts every later result of a seeded run.
 */
#include "engine/base/random.h"

#include <sys/random.h>

#include <algorithm>
#include <cmath>
#include <stdexcept>

namespace engine {

static std::uint64_t randomState = 0x9E3779B97F4A7C15;

void Random::Seed(std::uint64_t seed) { randomState = seed; }

// SplitMix64: one number of state, so a seed is the whole story of a run.
std::uint64_t Random::Next() {
  std::uint64_t z = randomState += 0x9E3779B97F4A7C15;
  z = (z ^ z >> 30) * 0xBF58476D1CE4E5B9;
  z = (z ^ z >> 27) * 0x94D049BB133111EB;
  return z ^ z >> 31;
}

float Random::Range(float from, float to) {
  const auto [low, high] = std::minmax(from, to);
  // The top 24 bits divided by 2^24 - 1 reach both 0 and 1, which is how both ends are included.
  const double part = static_cast<double>(Next() >> 40) / ((1 << 24) - 1);
  return std::min(high, static_cast<float>(low + (static_cast<double>(high) - low) * part));
}

int Random::Range(int from, int to) {
  const auto [low, high] = std::minmax(from, to);
  const auto width = static_cast<std::uint64_t>(static_cast<long long>(high) - low);
  // Drawn even when the width is 0, so equal bounds use up one number like any other call.
  const std::uint64_t number = Next();
  // Scales the upper 32 bits to the width: for Range(0, 6) an upper half of 2^31 gives 2^31 * 6 /
  // 2^32 = 3. The result stays below the width, so the upper bound is never returned.
  return width == 0 ? low : static_cast<int>(low + static_cast<long long>((number >> 32) * width >> 32));
}

Vec2 Random::InsideUnitCircle() {
  // The square root spreads points evenly over the area: a quarter of them fall within distance
  // 0.5, which holds a quarter of the circle.
  const float angle = Range(0.0f, 360.0f) * kDegrees, distance = std::sqrt(Value());
  return Vec2(std::cos(angle), std::sin(angle)) * distance;
}

std::vector<std::uint8_t> StrongRandom(std::size_t bytes) {
  std::vector<std::uint8_t> out(bytes);
  // getrandom may deliver fewer bytes than asked or be interrupted by a signal, so it goes on
  // until the buffer is full.
  for (std::size_t done = 0; done < bytes;) {
    const ssize_t got = getrandom(out.data() + done, bytes - done, 0);
    if (got > 0) done += static_cast<std::size_t>(got);
    else if (errno != EINTR) throw std::runtime_error("the system gives no random numbers");
  }
  return out;
}

}  // namespace engine
