/*
 * Places colliders in the world and tests them against rays and each other. PlaceShape turns a
 * collider and its object's matrix into a centre, three unit axes and half sizes, and the tests
 * work on these alone. Balls use only half.x as their radius.
 */
#include "engine/physics/shape.h"

#include "engine/physics/physics.h"
#include "engine/scene/object.h"

namespace engine {
namespace {

// Shapes must reach into each other by more than this to overlap, so faces that merely touch don't
// count.
constexpr float kTouch = 1e-4f;

// The unit axes of a matrix that may be mirrored, skewed or flat. A box looks the same from both ends, so
// signs don't matter.
void TakeAxes(const Mat4& world, Vec3 (&axes)[3]) {
  const Vec3 x(world[0]), y(world[1]), z(world[2]);
  if (glm::length(x) < 1e-6f || glm::length(glm::cross(x, y)) < 1e-9f) {
    axes[0] = {1, 0, 0}, axes[1] = {0, 1, 0}, axes[2] = {0, 0, 1};
    return;
  }
  // The third axis comes from the cross product and the second is rebuilt from the other two,
  // which makes them perpendicular even under skew and right-handed even under mirroring.
  axes[0] = glm::normalize(x);
  axes[2] = glm::normalize(glm::cross(x, y));
  axes[1] = glm::cross(axes[2], axes[0]);
}

// Cuts the ray with the three pairs of faces and keeps the latest entry and the earliest exit.
// With a centre 5 ahead and a half size of 1, the middle is 5 and the reach 1, so it enters at 4
// and leaves at 6.
bool BoxMeets(const PlacedShape& box, const Ray& ray, Vec3 direction, float maxDistance, float& distance, Vec3& normal) {
  float enter = -kInfinity, leave = kInfinity;
  const Vec3 to = box.center - ray.from;
  for (int i = 0; i < 3; ++i) {
    const float along = glm::dot(box.axes[i], direction), offset = glm::dot(box.axes[i], to);
    // Parallel to these faces, the ray either stays between them or misses; dividing would blow
    // up.
    if (std::abs(along) < 1e-9f) {
      if (std::abs(offset) > box.half[i]) return false;
      continue;
    }
    const float middle = offset / along, reach = box.half[i] / std::abs(along);
    if (middle - reach > enter) {
      enter = middle - reach;
      normal = box.axes[i] * (along > 0 ? -1.0f : 1.0f);
    }
    leave = std::min(leave, middle + reach);
    if (enter > leave) return false;
  }
  distance = enter;
  // A negative entry means that the ray starts inside or that the box lies behind it.
  return enter >= 0 && enter <= maxDistance;
}

bool BallMeets(const PlacedShape& ball, const Ray& ray, Vec3 direction, float maxDistance, float& distance, Vec3& normal) {
  const Vec3 to = ball.center - ray.from;
  const float along = glm::dot(to, direction), aside = glm::length(to - direction * along), radius = ball.half.x;
  if (aside > radius) return false;
  // With the centre 5 along and 3 aside and a radius of 5, half the chord is sqrt(25 - 9) = 4, so
  // the ray enters at 1.
  distance = along - std::sqrt(radius * radius - aside * aside);
  if (distance < 0 || distance > maxDistance) return false;
  normal = glm::normalize(ray.from + direction * distance - ball.center);
  return true;
}

bool BoxOverlapsBall(const PlacedShape& box, const PlacedShape& ball) {
  const Vec3 to = ball.center - box.center;
  Vec3 apart = to;
  // Takes away the box's point nearest to the ball, leaving the way from there to the ball's
  // centre. A centre inside the box leaves zero.
  for (int i = 0; i < 3; ++i) apart -= box.axes[i] * Clamp(glm::dot(to, box.axes[i]), -box.half[i], box.half[i]);
  return glm::length(apart) < ball.half.x - kTouch;
}

// Two boxes are apart exactly when one of 15 directions shows a gap between them: their faces' and the crossings of their
// edges'. If they share an edge's direction, as most do, their faces' are enough.
bool BoxesOverlap(const PlacedShape& a, const PlacedShape& b) {
  const Vec3 to = b.center - a.center;
  const auto gap = [&](Vec3 direction) {
    const float length = glm::length(direction);
    float reach = 0;
    for (int i = 0; i < 3; ++i)
      reach += a.half[i] * std::abs(glm::dot(a.axes[i], direction)) + b.half[i] * std::abs(glm::dot(b.axes[i], direction));
    // Crossings of edges aren't unit vectors, and both sides grow with their length, so the
    // tolerance has to as well.
    return std::abs(glm::dot(to, direction)) >= reach - kTouch * length;
  };
  for (int i = 0; i < 3; ++i)
    if (gap(a.axes[i]) || gap(b.axes[i])) return false;
  // Must come before the crossings: parallel edges give a zero direction, for which gap() compares
  // 0 with 0 and would report a gap.
  for (const Vec3& x : a.axes)
    for (const Vec3& y : b.axes)
      if (glm::length(glm::cross(x, y)) < 1e-4f) return true;
  for (const Vec3& x : a.axes)
    for (const Vec3& y : b.axes)
      if (gap(glm::cross(x, y))) return false;
  return true;
}

}  // namespace

Box3 PlacedShape::Bounds() const {
  Vec3 reach = half;
  if (!round) {
    reach = {0, 0, 0};
    // Turned by 45 degrees about z, a box with half sizes of 1 reaches 0.707 + 0.707 = 1.414 along
    // x.
    for (int i = 0; i < 3; ++i) reach += glm::abs(axes[i]) * half[i];
  }
  return {center - reach, center + reach};
}

Quat PlacedShape::Rotation() const { return glm::quat_cast(glm::mat3(axes[0], axes[1], axes[2])); }

bool PlacedShape::Meets(const Ray& ray, float maxDistance, float& distance, Vec3& normal) const {
  const float length = glm::length(ray.direction);
  // Written this way round so that a NaN length is refused too.
  if (!(length > 0)) return false;
  const Vec3 direction = ray.direction / length;
  return round ? BallMeets(*this, ray, direction, maxDistance, distance, normal)
               : BoxMeets(*this, ray, direction, maxDistance, distance, normal);
}

PlacedShape PlaceShape(const Collider& collider) {
  const Mat4& world = collider.object().WorldMatrix();
  const Vec3 scale(glm::length(Vec3(world[0])), glm::length(Vec3(world[1])), glm::length(Vec3(world[2])));
  PlacedShape shape;
  shape.round = collider.shape == Collider::Shape::Sphere;
  shape.center = Vec3(world * Vec4(collider.center, 1));
  TakeAxes(world, shape.axes);
  // A ball stays round and takes the largest scale: radius 0.5 under (1, 2, 3) gives 1.5. A box of
  // size 1 gets halves of 0.5, 1 and 1.5.
  shape.half =
      shape.round ? Vec3(std::abs(collider.radius) * std::max({scale.x, scale.y, scale.z})) : glm::abs(collider.size) * scale * 0.5f;
  return shape;
}

bool Overlap(const PlacedShape& a, const PlacedShape& b) {
  if (a.round && b.round) return glm::distance(a.center, b.center) < a.half.x + b.half.x - kTouch;
  if (a.round) return BoxOverlapsBall(b, a);
  if (b.round) return BoxOverlapsBall(a, b);
  return BoxesOverlap(a, b);
}

}  // namespace engine
