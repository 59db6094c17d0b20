#pragma once
// Rectangle: the place of an interface element. It hangs on its parent's rectangle by anchors (0..1 of the parent)
// and has a pivot (0..1 of itself). Units are those of the canvas, y up.

#include <array>

#include "engine/base/math.h"
#include "engine/scene/component.h"

namespace engine {

class Rectangle : public Component {
 public:
  Vec2 anchorMin{0.5f, 0.5f}, anchorMax{0.5f, 0.5f}, pivot{0.5f, 0.5f};
  Vec2 position{0, 0};           // of the pivot, relative to the anchors' point
  Vec2 size{100, 100};           // relative to the anchors' distance: with equal anchors the plain size
  FIELDS(anchorMin, anchorMax, pivot, position, size)

  // Setters keep the object's local position in step; fields written directly count from the next layout on.
  void SetPosition(Vec2 anchored);
  void SetSize(Vec2 size);
  void SetAnchors(Vec2 min, Vec2 max);
  void SetOffsets(Vec2 lowerLeft, Vec2 upperRight);   // from the anchors' corners
  Box2 Local() const;            // around the pivot
  std::array<Vec3, 4> WorldCorners() const;           // lower left, upper left, upper right, lower right
  void OnCreated() override;
  void OnEnded() override;
};

}  // namespace engine
