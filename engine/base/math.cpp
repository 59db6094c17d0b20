/*
 * Rounding, angles and colours. Angles are in degrees outside and in radians within; FromEuler and
 * ToEuler have to agree on the order of the turns, so change them together.
 */
#include "engine/base/math.h"

#include <cstdlib>
#include <cstring>

namespace engine {

// A tie goes to the even neighbour: with no places 2.5 gives 2 and 3.5 gives 4. Values already
// round, or too large to scale, come back untouched.
double RoundHalfEven(double value, int places) {
  const double scale = std::pow(10.0, places);
  const double scaled = value * scale, below = std::floor(scaled), rest = scaled - below;
  if (!std::isfinite(scaled) || rest == 0) return value;
  const bool up = rest > 0.5 || (rest == 0.5 && std::fmod(below, 2.0) != 0);
  return (up ? below + 1 : below) / scale;
}

float Wrap360(float degrees) {
  float turned = std::fmod(degrees, 360.0f);
  // fmod keeps the sign: -450 leaves -90, which becomes 270.
  if (turned < 0) turned += 360.0f;
  return turned >= 360.0f ? 0.0f : turned + 0.0f;  // a tiny negative angle rounds up to the full turn; no "-0"
}

Quat FromEuler(Vec3 degrees) {
  const Vec3 half = degrees * (kDegrees / 2);
  const Quat x(std::cos(half.x), std::sin(half.x), 0, 0);
  const Quat y(std::cos(half.y), 0, std::sin(half.y), 0);
  const Quat z(std::cos(half.z), 0, 0, std::sin(half.z));
  // Applied from right to left: z first, then x, then y.
  return y * x * z;
}

Vec3 ToEuler(const Quat& rotation) {
  const Vec3 right = rotation * Vec3(1, 0, 0), up = rotation * Vec3(0, 1, 0), ahead = rotation * Vec3(0, 0, 1);
  // Rounding can push the component slightly past 1, where asin would give NaN.
  const float x = std::asin(Clamp(-ahead.y, -1.0f, 1.0f));
  float y = std::atan2(ahead.x, ahead.z), z = std::atan2(right.y, up.y);
  if (std::abs(ahead.y) > 0.99999f) {  // looking straight up or down: y and z turn about the same axis
    y = std::atan2(-right.z, right.x);
    z = 0;
  }
  return {Wrap360(x / kDegrees), Wrap360(y / kDegrees), Wrap360(z / kDegrees)};
}

Color Color::FromHex(const char* hex) {
  if (*hex == '#') ++hex;
  const std::size_t length = std::strlen(hex);
  char* end = nullptr;
  unsigned long value = std::strtoul(hex, &end, 16);
  // Both lengths are counted without the '#'; a character that is no hex digit stops strtoul
  // before the end.
  if ((length != 6 && length != 8) || *end) return {};
  // Six digits get full alpha: ffcb45 becomes ffcb45ff, so red is 255 / 255 = 1.
  if (length == 6) value = value << 8 | 0xff;
  const auto part = [value](int shift) { return static_cast<float>(value >> shift & 0xff) / 255.0f; };
  return {part(24), part(16), part(8), part(0)};
}

}  // namespace engine
