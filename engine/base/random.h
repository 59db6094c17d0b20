#pragma once
// The one source of random numbers. Seed it and a run repeats exactly.

#include <cstdint>
#include <vector>

#include "engine/base/math.h"

namespace engine {

struct Random {
  static void Seed(std::uint64_t seed);
  static std::uint64_t Next();
  // Floats include both ends; whole numbers exclude the upper one. Equal bounds give that bound, reversed
  // ones are taken in order.
  static float Range(float from, float to);
  static int Range(int from, int to);
  static float Value() { return Range(0.0f, 1.0f); }
  static Vec2 InsideUnitCircle();
  template <class T>
  static const T& Pick(const std::vector<T>& list) {
    return list.at(static_cast<std::size_t>(Range(0, static_cast<int>(list.size()))));
  }
};

// For keys, salts and ids that must not be guessed.
std::vector<std::uint8_t> StrongRandom(std::size_t bytes);

}  // namespace engine
