/*
 * Turns anchors, pivot and position into the object's local position, and a moved object back into
 * a position. PlaceObject goes one way and FollowObject the other, both measuring from
 * AnchorPoint. Boxes are worked out anew on each request, from the parent's box where anchors need
 * it.
 */
#include "engine/scene/rectangle.h"

#include "engine/scene/registry.h"

namespace engine {

REGISTER_COMPONENT(Rectangle);

Rectangle& Rectangle::Of(Object& object) {
  if (!object.Rectangle()) {
    const Vec3 at = object.LocalPosition();
    object.Add<Rectangle>();
    // Even an unchanged position goes through FollowObject, which gives the new rectangle a
    // position that matches it.
    object.SetLocalPosition(at);
  }
  return *object.Rectangle();
}

Box2 Rectangle::ParentBox() const {
  const Object* parent = object().Parent();
  const Rectangle* above = parent ? parent->Rectangle() : nullptr;
  return above ? above->Local() : Box2{};
}

Vec2 Rectangle::AnchorPoint() const {
  const Box2 box = ParentBox();
  return box.min + box.Size() * (anchorMin + (anchorMax - anchorMin) * pivot);
}

Box2 Rectangle::Local() const {
  // With anchors 0 and 1 in a parent 200 wide, a size of -20 gives 180.
  const Vec2 full = anchorMin == anchorMax ? size : size + ParentBox().Size() * (anchorMax - anchorMin);
  return {-pivot * full, (Vec2(1) - pivot) * full};
}

std::array<Vec3, 4> Rectangle::WorldCorners() const {
  const Box2 box = Local();
  return {object().ToWorld({box.min, 0}), object().ToWorld({box.min.x, box.max.y, 0}), object().ToWorld({box.max, 0}),
          object().ToWorld({box.max.x, box.min.y, 0})};
}

void Rectangle::SetPosition(Vec2 anchored) {
  position = anchored;
  PlaceObject();
}
void Rectangle::SetSize(Vec2 newSize) { size = newSize; }
void Rectangle::SetAnchors(Vec2 min, Vec2 max) {
  anchorMin = min, anchorMax = max;
  PlaceObject();
}
void Rectangle::SetOffsets(Vec2 lowerLeft, Vec2 upperRight) {
  size = upperRight - lowerLeft;
  SetPosition(lowerLeft + size * pivot);
}

void Rectangle::PlaceObject() {
  const Vec3 at = object().LocalPosition();
  // SetLocalPosition calls back into FollowObject, which would otherwise derive position again
  // from the rounded sum.
  placing_ = true;
  object().SetLocalPosition({AnchorPoint() + position, at.z});
  placing_ = false;
  placed_ = position;
}

void Rectangle::FollowObject() {
  if (!placing_) placed_ = position = Vec2(object().LocalPosition()) - AnchorPoint();
}

}  // namespace engine
