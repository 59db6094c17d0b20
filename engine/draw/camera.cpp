/*
 * Picks the main camera and converts between world, viewport and screen positions. The screen
 * methods rescale pixels and leave the rest to the viewport methods, which use the object's
 * position and rotation but not its scale, as View does.
 */
#include "engine/draw/camera.h"

#include <glm/gtc/matrix_transform.hpp>

#include "engine/scene/registry.h"
#include "engine/scene/running.h"

namespace engine {

Camera* Camera::Main() {
  Camera *first = nullptr, *tagged = nullptr;
  EachRunning<Camera>([&](Camera& camera) {
    if (!first) first = &camera;
    if (!tagged && camera.object().Tag() == "MainCamera") tagged = &camera;
  });
  return tagged ? tagged : first;
}

float Camera::Aspect() const { return Screen::Aspect(); }

// Undoes the object's placement: first the move, then the turn, whose inverse is the conjugate as
// long as the rotation has length 1.
Mat4 Camera::View() const { return glm::mat4_cast(glm::conjugate(object().Rotation())) * glm::translate(Mat4(1), -object().Position()); }

Mat4 Camera::Projection() const {
  if (orthographic) return glm::orthoLH_NO(-size * Aspect(), size * Aspect(), -size, size, nearPlane, farPlane);
  return glm::perspectiveLH_NO(fieldOfView * kDegrees, Aspect(), nearPlane, farPlane);
}

Vec3 Camera::ViewportToWorld(Vec2 viewport, float depth) const {
  // In perspective the visible half height grows with depth. With an orthographic size of 5 and
  // aspect 2, viewport (1, 0.5) lies 10 units right of the middle.
  const float halfHeight = orthographic ? size : depth * std::tan(fieldOfView * kDegrees / 2);
  const Vec2 fromMiddle = (viewport * 2.0f - 1.0f) * Vec2(halfHeight * Aspect(), halfHeight);
  return object().Position() + object().Rotation() * Vec3(fromMiddle, depth);
}

Vec3 Camera::WorldToViewport(Vec3 world) const {
  const Vec3 seen = glm::conjugate(object().Rotation()) * (world - object().Position());
  const float halfHeight = orthographic ? size : seen.z * std::tan(fieldOfView * kDegrees / 2);
  return {Vec2(seen) / Vec2(halfHeight * Aspect(), halfHeight) * 0.5f + 0.5f, seen.z};
}

Vec3 Camera::ScreenToWorld(Vec2 screen, float depth) const { return ViewportToWorld(screen / Screen::Size(), depth); }

Vec3 Camera::WorldToScreen(Vec3 world) const { return WorldToViewport(world) * Vec3(Screen::Size(), 1); }

Ray Camera::ScreenRay(Vec2 screen) const {
  // Orthographic rays are parallel, so each starts at its own point in the camera's plane.
  const Vec3 from = orthographic ? ScreenToWorld(screen, 0) : object().Position();
  return {from, glm::normalize(ScreenToWorld(screen, 1) - from)};
}

REGISTER_COMPONENT(Camera);

}  // namespace engine
