#include "game/core/life/cloud.h"

#include "game/core/view/camera_movement_controller.h"

REGISTER_COMPONENT(Cloud);

void Cloud::OnFirstRun() {
  startX_ = RangePoint(0);
  endX_ = RangePoint(1);
  const Vec3 at = object().Position();
  object().SetPosition({Random::Range(startX_, endX_) + placementOffset, at.y, at.z});
}

void Cloud::OnFrame() {
  Vec3 at = object().Position();
  at.x += speed * Time::Delta();
  if (at.x >= endX_) at.x = startX_;
  object().SetPosition(at);
}

// Where that side of the view lies at the cloud's depth, and as far again as the camera can move.
float Cloud::RangePoint(float viewportX) const {
  const Camera* camera = Camera::Main();
  if (!camera) return object().Position().x;
  const auto& drag = CameraMovementController::instance;
  const float beyond = (drag ? drag->GetMaxMovementSize() : 0) + placementOffset;
  const Vec3 own = camera->WorldToViewport(object().Position());
  return camera->ViewportToWorld({viewportX, own.y}, own.z).x + (viewportX > 0 ? beyond : -beyond);
}
