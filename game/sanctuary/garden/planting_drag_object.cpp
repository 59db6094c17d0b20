/*
 * Turns holding a tool into a call of its bed's PerformAction. After Offer a finger can take it;
 * coming near the bed, straying aside or letting go starts the work, and the bed then calls
 * PutAway. Being offered and being held are kept apart, because the finger may still be down when
 * the work begins. However a hold ends, the view has to be freed again.
 */
#include "game/sanctuary/garden/planting_drag_object.h"

#include "game/core/session/game_manager.h"
#include "game/core/view/camera_movement_controller.h"
#include "game/sanctuary/garden/planting_spot.h"

REGISTER_COMPONENT(Sanctuary::PlantingDragObject);

namespace Sanctuary {

void PlantingDragObject::Offer() {
  offered_ = true;
  object().SetActive(true);
}

// A finger that still holds it keeps the view from being dragged; so the tool stays until that one lifts.
void PlantingDragObject::PutAway() {
  offered_ = false;
  FlyHome();
  if (!held_) object().SetActive(false);
}

void PlantingDragObject::FlyHome() {
  Tweens::Cancel(object());
  if (!skeletonBone || !skeletonBone->IsEnabled()) return;
  // The bone stays overridden during the flight, so that the picture travels back with the object,
  // and is released on arrival.
  Tweens::MoveLocal(object(), home_, FLIGHT_BACK).OnComplete([this] { skeletonBone->SetEnabled(false); });
}

void PlantingDragObject::OnDisabled() {
  // If it is switched off in the middle of a hold, no lift of the finger follows here, so the view
  // is freed now. The exchange keeps that to once per hold.
  if (std::exchange(held_, false)) CameraMovementController::ChangeCanMoveState(true);
}

Vec3 PlantingDragObject::FingerPoint(const PointerEvent& event) const {
  PerspectiveRaycaster* raycaster = PerspectiveRaycaster::instance.get();
  const Vec3 at = object().Position();
  // The finger is projected to the tool's own depth. Without a raycaster the tool's place is
  // returned, so it stays where it is.
  return raycaster ? raycaster->ScreenToWorldPosition(event.position, std::abs(at.z - raycaster->object().Position().z)) : at;
}

void PlantingDragObject::OnPointerDown(PointerEvent& event) {
  if (!offered_ || held_ || GameManager::instance->InputShouldBeBlocked()) return;
  held_ = true;
  finger_ = event.id;
  if (plantSpot) plantSpot->DisableHints();
  CameraMovementController::ChangeCanMoveState(false);
  Tweens::Cancel(object());
  if (skeletonBone) skeletonBone->SetEnabled(true);
  // Keeps the gap between finger and tool, or the tool would jump to the fingertip. The flight
  // home is cancelled first, so the place measured here stands still.
  clickOffset_ = object().Position() - FingerPoint(event);
}

void PlantingDragObject::OnDrag(PointerEvent& event) {
  if (!held_ || !offered_ || event.id != finger_ || !plantSpot) return;
  Vec3 at = FingerPoint(event) + clickOffset_;
  at.y = Clamp(at.y, yClamp.x, yClamp.y);
  object().SetPosition(at);
  // Sideways counts from its home in local space: with home at 1 and a limit of 3, work begins
  // beyond 4 or below -2. The way to the bed is measured in the world.
  if (std::abs(object().LocalPosition().x - home_.x) > maxDistToPos || glm::distance(at, plantSpot->object().Position()) <= minDistToPos)
    plantSpot->PerformAction();
}

void PlantingDragObject::OnPointerUp(PointerEvent& event) {
  if (!held_ || event.id != finger_) return;
  held_ = false;
  CameraMovementController::ChangeCanMoveState(true);
  // When the work has begun already, this does the hiding that PutAway left for later.
  if (offered_ && plantSpot) plantSpot->PerformAction();
  else object().SetActive(false);
}

}  // namespace Sanctuary
