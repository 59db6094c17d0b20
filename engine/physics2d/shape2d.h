#pragma once
// PlacedShape2D: a collider's outline as it stands in the world. Rays and triggers are answered from it exactly;
// the solver gets the same outline as its body sees it.

#include <box2d/b2_distance.h>
#include <box2d/box2d.h>

#include "engine/base/math.h"

namespace engine {

class Collider2D;

inline b2Vec2 ToBox2d(Vec2 v) { return {v.x, v.y}; }
inline Vec2 FromBox2d(b2Vec2 v) { return {v.x, v.y}; }

struct PlacedShape2D {
  int count = 0;  // of a circle 1: its centre
  Vec2 points[b2_maxPolygonVertices];
  float radius = 0;  // of a circle

  bool IsCircle() const { return count == 1; }
  Box2 Bounds() const;
  float Thickness() const;  // roughly: what has shrunk to nothing is no obstacle
  // Where a circle on its way (radius 0: a ray) meets it. `direction` has length 1.
  bool Meets(Vec2 from, float size, Vec2 direction, float maxDistance, float& distance, Vec2& point, Vec2& normal) const;
  PlacedShape2D SeenFrom(const b2Transform& body) const;
};

PlacedShape2D PlaceShape(const Collider2D& collider);
bool Overlap(const PlacedShape2D& a, const PlacedShape2D& b);
bool Near(const PlacedShape2D& a, const PlacedShape2D& b);  // the same but for rounding

}  // namespace engine
