#pragma once
// TriggerCollisionDetector: keeps things from standing in each other. It sits on a child of a thing that can
// be dragged, beside the box that is the thing's area on the floor, and pushes whoever was put into that area
// to a free side.

#include "game/core/nudgeable.h"

class TriggerCollisionDetector : public Component {
 public:
  static constexpr const char* AREA_TAG = "Area Collider";

  Ref<Component> objectDragController;                       // of the thing, or any component beside it; may be missing
  bool canPlaceToTheRight = true, canPlaceToTheLeft = true;  // where others may go from here
  bool canPlaceBehind = true, canPlaceInFront = true;
  Ref<engine::WalkObstacle> obstacle;  // the area is as large as this one; none: as its box says
  float offsetNavmeshMargin = 0.5f;    // so far from the walkable floor still counts as on it, each way
  FIELDS(objectDragController, canPlaceToTheRight, canPlaceToTheLeft, canPlaceBehind, canPlaceInFront, obstacle, offsetNavmeshMargin)

  void OnCreated() override;
  void TakeObstacle();  // whenever that has changed
  void OnTriggerStay(Collider& other) override;

  // What moves the other thing out of this one's area: to the side that is nearest, allowed and on the floor.
  Vec3 GetOffset(const TriggerCollisionDetector& draggedObject, const Object& transform) const;
  bool IsPosWithinNavMesh(Vec3 pos) const;

 private:
  Nudgeable* Controller() const;
  Vec3 HalfArea() const;
  std::optional<float> Along(int axis, const TriggerCollisionDetector& other, Vec3 root, bool canLow, bool canHigh) const;
};
