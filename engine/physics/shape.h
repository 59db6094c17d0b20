#pragma once
// PlacedShape: a collider's box or ball as it stands in the world. Rays and overlaps are answered exactly
// from these few numbers, so a tap never misses by the margins that a solver needs.

#include "engine/base/math.h"

namespace engine {

class Collider;

struct PlacedShape {
  bool round = false;
  Vec3 center{0, 0, 0};
  Vec3 half{0, 0, 0};  // along the axes; for a ball its radius, three times
  Vec3 axes[3]{{1, 0, 0}, {0, 1, 0}, {0, 0, 1}};

  Box3 Bounds() const;
  Quat Rotation() const;
  // Where the ray enters. A ray that starts inside doesn't hit: who stands in a thing doesn't see it.
  bool Meets(const Ray& ray, float maxDistance, float& distance, Vec3& normal) const;
};

PlacedShape PlaceShape(const Collider& collider);
inline bool Overlap(const Box3& a, const Box3& b) {
  return glm::all(glm::lessThanEqual(a.min, b.max)) && glm::all(glm::lessThanEqual(b.min, a.max));
}
// Touching is not overlapping: things pushed exactly side by side are apart.
bool Overlap(const PlacedShape& a, const PlacedShape& b);

}  // namespace engine
