#pragma once
// Camera: looks along its object's z axis. Most rooms use a perspective camera, mini-games an orthographic one.

#include "engine/base/math.h"
#include "engine/base/signal.h"
#include "engine/scene/component.h"
#include "engine/scene/layers.h"

namespace engine {

class Camera : public Component {
 public:
  bool orthographic = false;
  float size = 5;          // orthographic: half the height in units
  float fieldOfView = 40;  // perspective: upright, in degrees
  float nearPlane = 0.1f, farPlane = 1000;
  int depth = 0;  // cameras are drawn in this order
  bool clears = true;
  Color background{0.87f, 0.94f, 0.92f, 1};
  LayerMask layers;       // what it draws
  LayerMask touchLayers;  // what pointer rays of this camera hit (among the drawn layers)
  FIELDS(orthographic, size, fieldOfView, nearPlane, farPlane, depth, clears, background, layers, touchLayers)

  static Camera* Main();  // the first running camera tagged "MainCamera", else the first one, else none

  // Screen: pixels from the lower left. Viewport: 0..1. `depth` is the distance in front of the camera.
  Vec3 ScreenToWorld(Vec2 screen, float depth) const;
  Vec3 ViewportToWorld(Vec2 viewport, float depth) const;
  Vec3 WorldToScreen(Vec3 world) const;  // z = distance in front of the camera
  Vec3 WorldToViewport(Vec3 world) const;
  Ray ScreenRay(Vec2 screen) const;
  Mat4 View() const;
  Mat4 Projection() const;
  float Aspect() const;
};

struct Screen {
  static Vec2 Size();  // pixels
  static float Aspect();
  static Box2 SafeArea();
  static Signal<> onResized;  // once, when a resize has settled
};

}  // namespace engine
