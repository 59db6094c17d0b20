/*
 * Bakes a collider's circle, polygon or box into an outline in world space and answers questions
 * of distance and overlap about it. PlaceShape fills the points and the radius, Outline hands them
 * to Box2D's distance routine, and both Overlap and Meets rest on the gap that Distance returns.
 * SeenFrom brings the same outline into a body's own space.
 */
#include "engine/physics2d/shape2d.h"

#include "engine/physics2d/physics2d.h"
#include "engine/scene/object.h"

namespace engine {
namespace {

constexpr float kTouch = 1e-4f;

const b2Transform& Nowhere() {
  static const b2Transform none = [] {
    b2Transform transform;
    transform.SetIdentity();
    return transform;
  }();
  return none;
}

// The vertices belong to the caller.
struct Outline {
  explicit Outline(const PlacedShape2D& shape) {
    for (int i = 0; i < shape.count; ++i) points[i] = ToBox2d(shape.points[i]);
    proxy.Set(points, shape.count, shape.radius);
  }
  // The proxy keeps a pointer to `points`, so a copy would still look into the first one's array.
  Outline(const Outline&) = delete;
  b2Vec2 points[b2_maxPolygonVertices];
  b2DistanceProxy proxy;
};

// Below 0 only for shapes with a radius that overlap; `towards` is where b lies, seen from a.
float Distance(const Outline& a, const Outline& b, Vec2 apart = {0, 0}, Vec2* towards = nullptr) {
  b2DistanceInput input;
  input.proxyA = a.proxy, input.proxyB = b.proxy;
  input.transformA = input.transformB = Nowhere();
  input.transformB.p = ToBox2d(apart);
  // Box2D measures between the bare points and the radii come off at the end: circles of radius 1
  // with centres 1.5 apart give -0.5.
  input.useRadii = false;
  b2SimplexCache cache;
  cache.count = 0;
  b2DistanceOutput output;
  b2Distance(&output, &cache, &input);
  if (towards && output.distance > 0) *towards = FromBox2d(output.pointB - output.pointA) / output.distance;
  return output.distance - a.proxy.m_radius - b.proxy.m_radius;
}

}  // namespace

Box2 PlacedShape2D::Bounds() const {
  Box2 box{points[0], points[0]};
  for (int i = 1; i < count; ++i) box.min = glm::min(box.min, points[i]), box.max = glm::max(box.max, points[i]);
  return {box.min - radius, box.max + radius};
}

// Goes on by as much as the nearest points allow, until it touches or passes by.
bool PlacedShape2D::Meets(Vec2 from, float size, Vec2 direction, float maxDistance, float& distance, Vec2& point, Vec2& normal) const {
  PlacedShape2D start;
  start.count = 1, start.points[0] = from, start.radius = size;
  const Outline own(*this), moving(start);
  normal = -direction;
  distance = 0;
  // A ray from (0, 0) along (1, 0) towards a circle of radius 1 at (5, 0): the gap is 4 and closes
  // at full rate, so distance becomes 4, the next gap is 0 and the point is (4, 0).
  for (int i = 0; i < 32; ++i) {
    const float gap = Distance(own, moving, direction * distance, &normal);
    if (gap <= kTouch) break;
    const float closing = -glm::dot(normal, direction);
    // Gliding along or moving away closes no gap. A start that already touches has left the loop
    // before this, with distance 0.
    if (closing <= 1e-5f) return false;
    distance += gap / closing;
    if (distance > maxDistance) return false;
  }
  point = from + direction * distance - normal * size;
  return true;
}

PlacedShape2D PlacedShape2D::SeenFrom(const b2Transform& body) const {
  PlacedShape2D seen = *this;
  for (int i = 0; i < count; ++i) seen.points[i] = FromBox2d(b2MulT(body, ToBox2d(points[i])));
  return seen;
}

PlacedShape2D PlaceShape(const Collider2D& from) {
  const Mat4& world = from.object().WorldMatrix();
  PlacedShape2D placed;
  // Corners beyond Box2D's limit are dropped, since `points` has no room for them.
  const auto add = [&](Vec2 at) {
    if (placed.count < b2_maxPolygonVertices) placed.points[placed.count++] = Vec2(world * Vec4(from.center + at, 0, 1));
  };
  if (from.shape == Collider2D::Shape::Circle) {
    // A circle stays a circle under uneven scale and takes the larger axis: radius 0.5 scaled by
    // (2, 1) becomes 1.
    const float scale = std::max(glm::length(Vec2(world[0])), glm::length(Vec2(world[1])));
    placed.radius = std::abs(from.radius) * scale;
    add({0, 0});
  } else if (from.shape == Collider2D::Shape::Polygon && from.points.size() > 2) {
    for (const Vec2 point : from.points) add(point);
  } else {
    const Vec2 half = glm::max(glm::abs(from.size) * 0.5f, Vec2(0.001f));
    add(-half), add({half.x, -half.y}), add(half), add({-half.x, half.y});
  }
  return placed;
}

bool Overlap(const PlacedShape2D& a, const PlacedShape2D& b) {
  const Box2 x = a.Bounds(), y = b.Bounds();
  // Side by side is apart, also after rounding.
  if (x.max.x - kTouch <= y.min.x || y.max.x - kTouch <= x.min.x || x.max.y - kTouch <= y.min.y || y.max.y - kTouch <= x.min.y)
    return false;
  return Distance(Outline(a), Outline(b)) <= 0;
}

float PlacedShape2D::Thickness() const {
  if (IsCircle()) return radius;
  // Area over the diagonal of the bounds: a box of 2 by 0.001 gives about 0.002 / 2 = 0.001.
  // Mirrored outlines have a negative area, hence the abs below.
  float area = 0;
  for (int i = 0; i < count; ++i) {
    const Vec2 a = points[i] - points[0], b = points[(i + 1) % count] - points[0];
    area += (a.x * b.y - a.y * b.x) * 0.5f;
  }
  const Vec2 size = Bounds().Size();
  return std::abs(area) / std::max(glm::length(size), 1e-6f);
}

bool Near(const PlacedShape2D& a, const PlacedShape2D& b) {
  if (a.count != b.count || std::abs(a.radius - b.radius) > 1e-4f) return false;
  for (int i = 0; i < a.count; ++i)
    if (glm::length(a.points[i] - b.points[i]) > 1e-3f) return false;
  return true;
}

}  // namespace engine
