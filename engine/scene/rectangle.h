#pragma once
// Rectangle: the place of an interface element. It hangs on its parent's rectangle by anchors (0..1 of the parent)
// and has a pivot (0..1 of itself). Units are those of the canvas, y up.
//
// The object's local position follows from it, and the other way round: whoever moves the object, moves the rectangle.
// An element without an element above (a canvas in the world) stands where its object stands.

#include <array>
#include <memory>

#include "engine/base/math.h"
#include "engine/scene/component.h"

namespace engine {

class Rectangle : public Component {
 public:
  Vec2 anchorMin{0.5f, 0.5f}, anchorMax{0.5f, 0.5f}, pivot{0.5f, 0.5f};
  Vec2 position{0, 0};  // of the pivot, relative to the anchors' point
  Vec2 size{100, 100};  // relative to the anchors' distance: with equal anchors the plain size
  FIELDS(anchorMin, anchorMax, pivot, position, size)

  // Setters keep the object's local position in step; fields written directly count from the next layout on.
  void SetPosition(Vec2 anchored);
  void SetSize(Vec2 size);
  void SetAnchors(Vec2 min, Vec2 max);
  void SetOffsets(Vec2 lowerLeft, Vec2 upperRight);  // from the anchors' corners
  Box2 Local() const;                                // around the pivot
  // Lower left, upper left, upper right, lower right. On a screen canvas these are pixels of the screen.
  std::array<Vec3, 4> WorldCorners() const;

  // --- for the engine ----------------------------------------------------------------------------
  // The object's own. One without gets one that leaves it where it stands.
  static Rectangle& Of(Object& object);
  void PlaceObject();   // the object goes where the rectangle says
  void FollowObject();  // the object was moved and the rectangle follows
  bool IsPlaced() const { return position == placed_; }
  Box2 ParentBox() const;

  // What others look up once for each element and keep here.
  struct Kept {
    virtual ~Kept() = default;
  };
  std::unique_ptr<Kept> kept;

 private:
  Vec2 AnchorPoint() const;  // in the parent's space
  Vec2 placed_{0, 0};        // the position that the object's place was made from
  bool placing_ = false;
};

}  // namespace engine
