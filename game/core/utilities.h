#pragma once
// Small functions that many parts of the game use. None of them keeps state.

#include <string>

#include "game/core/words.h"

struct CustomDate {  // 0 = unset
  int year = 0, month = 0, day = 0;
  FIELDS(year, month, day)
};

struct ExtensionMethods {
  // Not clamped.
  static float Remap(float value, float from1, float to1, float from2, float to2) {
    return (value - from1) / (to1 - from1) * (to2 - from2) + from2;
  }
  static Vec3 Abs(Vec3 v) { return glm::abs(v); }
  static std::string ToUpperFirst(const std::string& text) { return engine::ToUpperFirst(text); }
  static std::string ToLowerFirst(std::string text) {
    if (!text.empty() && text[0] >= 'A' && text[0] <= 'Z') text[0] = static_cast<char>(text[0] + 32);
    return text;
  }
};

namespace MathUtils {
struct Math {
  // A hop: x and y go straight and stop at the end, z rises by `height` half-way.
  static Vec3 ParabolaZ(Vec3 start, Vec3 end, float height, float t) {
    Vec3 point = Lerp(start, end, Clamp01(t));
    point.z += 4 * height * t - 4 * height * t * t;
    return point;
  }
  static Vec3 InvertX(Vec3 v) { return {-v.x, v.y, v.z}; }
  // Where `value` lies along the line from a to b: 0 at a, 1 at b, not clamped.
  static float InverseLerpVector(Vec3 a, Vec3 b, Vec3 value) { return glm::dot(value - a, b - a) / glm::dot(b - a, b - a); }
};
}  // namespace MathUtils

// How much of an interface rectangle the player sees.
struct RendererExtensions {
  static int CountCornersVisibleFrom(const engine::Rectangle& rectangle, const Camera& camera) {
    const Vec2 screen = engine::Screen::Size();
    int count = 0;
    for (Vec3 corner : rectangle.WorldCorners()) {
      const Vec3 at = camera.WorldToScreen(corner);
      count += at.x >= 0 && at.y >= 0 && at.x <= screen.x && at.y <= screen.y;
    }
    return count;
  }
  static bool IsFullyVisibleFrom(const engine::Rectangle& r, const Camera& camera) { return CountCornersVisibleFrom(r, camera) == 4; }
  static bool IsVisibleFrom(const engine::Rectangle& r, const Camera& camera) { return CountCornersVisibleFrom(r, camera) > 0; }
};
