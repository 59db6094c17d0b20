/*
 * Pushes apart things whose floor areas overlap. While another area stays inside this one, its
 * detector leads to the thing it belongs to, and that thing gets an offset if it accepts one. The
 * offset is computed for x and z apart, each checked against the walkable floor, and the shorter
 * way is used.
 */
#include "game/core/ground/trigger_collision_detector.h"

#include "game/core/ground/nav_mesh_controller.h"

REGISTER_COMPONENT(TriggerCollisionDetector);

Nudgeable* TriggerCollisionDetector::Controller() const { return objectDragController ? objectDragController->Get<Nudgeable>() : nullptr; }

void TriggerCollisionDetector::OnCreated() {
  if (auto* own = Controller()) own->SetAreaObject(object());
  TakeObstacle();
}
void TriggerCollisionDetector::TakeObstacle() {
  auto* area = Get<Collider>();
  if (!area || !obstacle) return;
  object().SetLocalPosition(obstacle->center);
  // The obstacle's size is flat: its y is the depth, which is z here. The height is fixed at 1.
  area->size = {obstacle->size.x, 1, obstacle->size.y};
}

void TriggerCollisionDetector::OnTriggerStay(Collider& other) {
  if (other.Tag() != AREA_TAG) return;
  auto* detector = other.Get<TriggerCollisionDetector>();
  if (!detector) return;
  // This area's owner stays put; the other thing moves, and its own root is what the offset is
  // measured from.
  if (auto* thing = detector->Controller(); thing && thing->CanOffset() && thing->CanOffsetThrowable())
    thing->SetOffset(GetOffset(*detector, detector->objectDragController->object()));
}

Vec3 TriggerCollisionDetector::GetOffset(const TriggerCollisionDetector& draggedObject, const Object& transform) const {
  const Vec3 root = transform.Position();
  const auto x = Along(0, draggedObject, root, canPlaceToTheLeft, canPlaceToTheRight);
  const auto z = Along(2, draggedObject, root, canPlaceInFront, canPlaceBehind);
  // Ways of -1.2 along x and 0.8 along z give (0, 0, 0.8); equal lengths go to x. With no way out
  // at all the offset is zero.
  if (x && (!z || std::abs(*x) <= std::abs(*z))) return {*x, 0, 0};
  return {0, 0, z.value_or(0)};
}

// The way out along one axis: to the low side (left, in front) or the high side (right, behind), whichever
// the other thing is on already. Off the floor there, it goes across this one to the opposite side.
std::optional<float> TriggerCollisionDetector::Along(int axis, const TriggerCollisionDetector& other, Vec3 root, bool canLow,
                                                     bool canHigh) const {
  const float own = object().Position()[axis], apart = own - other.object().Position()[axis];
  // Take this one at 5, the other and its root at 4, and half sizes of 1 each: reach is 2 and
  // across 3. The low side gives -1, so the root goes to 3; the opposite gives +3, so it goes to
  // 7. Both are 2 away from 5.
  const float reach = HalfArea()[axis] + other.HalfArea()[axis], across = std::abs(own - root[axis]) + reach;
  const auto onFloor = [&](float offset) {
    Vec3 place = root;
    place[axis] += offset;
    return IsPosWithinNavMesh(place);
  };
  // If only one side is allowed, it is chosen even when the other thing is on the far side.
  const bool low = (apart > 0 || !canHigh) && canLow, high = !low && (apart < 0 || !canLow) && canHigh;
  if (!low && !high) return std::nullopt;
  const float beside = low ? apart - reach : apart + reach, opposite = low ? across : -across;
  if (onFloor(beside)) return beside;
  if ((low ? canHigh : canLow) && onFloor(opposite)) return opposite;
  return std::nullopt;
}

Vec3 TriggerCollisionDetector::HalfArea() const {
  const auto* area = Get<Collider>();
  return area ? area->Bounds().Size() * 0.5f : Vec3(0, 0, 0);
}

bool TriggerCollisionDetector::IsPosWithinNavMesh(Vec3 pos) const {
  if (!NavMeshController::instance) return false;
  const auto [found, nearest] = NavMeshController::instance->FindPositionWithinNavmesh(pos, 1);
  // Each axis is compared by itself and height is ignored. With a margin of 0.5, a nearest point
  // 0.4 away on both axes still counts.
  return found && std::abs(nearest.x - pos.x) <= offsetNavmeshMargin && std::abs(nearest.z - pos.z) <= offsetNavmeshMargin;
}
