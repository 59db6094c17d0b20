#pragma once
// A view that one has pushed glides on and slows down, equally far at any frame rate.

#include <cmath>

// The way of the next `seconds`. `brake` divides the speed sixty times a second.
inline float GlideOn(float& speed, float brake, float seconds) {
  const float left = std::pow(brake, -60 * seconds), way = speed * (1 - left) / (60 * (brake - 1));
  speed *= left;
  return way;
}
