#pragma once
// Vectors, colours and the small numeric rules that the whole house shares.
// World space: x right, y up, z into the room (left-handed); 100 art pixels are 1 unit.

#include <algorithm>
#include <cmath>
#include <glm/glm.hpp>
#include <glm/gtc/quaternion.hpp>
#include <limits>

namespace engine {

using Vec2 = glm::vec2;
using Vec3 = glm::vec3;
using Vec4 = glm::vec4;
using Quat = glm::quat;
using Mat4 = glm::mat4;

inline constexpr float kInfinity = std::numeric_limits<float>::infinity();
inline constexpr float kDegrees = 3.14159265358979f / 180.0f;  // degrees times this are radians
inline constexpr float kPixelsPerUnit = 100.0f;

// Bounds may come in either order: authored data often has them reversed.
template <class T>
constexpr T Clamp(T value, T a, T b) {
  const T low = b < a ? b : a, high = b < a ? a : b;
  return value < low ? low : (high < value ? high : value);
}
inline float Clamp01(float value) { return Clamp(value, 0.0f, 1.0f); }
template <class T>
T Lerp(const T& from, const T& to, float part) {
  return from + (to - from) * part;
}
inline float MoveTowards(float from, float to, float step) { return std::abs(to - from) <= step ? to : from + (to > from ? step : -step); }
// 0 counts as positive.
inline float Sign(float value) { return value >= 0 ? 1.0f : -1.0f; }
// Halves go to the even neighbour, whatever the rounding mode of the machine.
double RoundHalfEven(double value, int places = 0);
// An angle in degrees, brought into 0..360.
float Wrap360(float degrees);

// Euler angles in degrees; turns about z first, then x, then y. Reads back in 0..360.
Quat FromEuler(Vec3 degrees);
Vec3 ToEuler(const Quat& rotation);

struct Color {
  float r = 1, g = 1, b = 1, a = 1;
  bool operator==(const Color&) const = default;
  Color WithAlpha(float alpha) const { return {r, g, b, alpha}; }
  static Color FromHex(const char* hex);  // "#rrggbb" or "#rrggbbaa"
};
inline Color operator*(Color x, Color y) { return {x.r * y.r, x.g * y.g, x.b * y.b, x.a * y.a}; }
inline Color Lerp(Color from, Color to, float part) {
  return {Lerp(from.r, to.r, part), Lerp(from.g, to.g, part), Lerp(from.b, to.b, part), Lerp(from.a, to.a, part)};
}

// A rectangle by its corners.
struct Box2 {
  Vec2 min{0, 0}, max{0, 0};
  Vec2 Size() const { return max - min; }
  Vec2 Center() const { return (min + max) * 0.5f; }
  bool Contains(Vec2 p) const { return p.x >= min.x && p.x <= max.x && p.y >= min.y && p.y <= max.y; }
  bool Overlaps(const Box2& o) const { return min.x <= o.max.x && o.min.x <= max.x && min.y <= o.max.y && o.min.y <= max.y; }
};
struct Box3 {
  Vec3 min{kInfinity, kInfinity, kInfinity}, max{-kInfinity, -kInfinity, -kInfinity};
  void Add(Vec3 p) { min = glm::min(min, p), max = glm::max(max, p); }
  bool IsEmpty() const { return min.x > max.x; }
  Vec3 Size() const { return max - min; }
  Vec3 Center() const { return (min + max) * 0.5f; }
};

struct Ray {
  Vec3 from{0, 0, 0}, direction{0, 0, 1};
};

}  // namespace engine
