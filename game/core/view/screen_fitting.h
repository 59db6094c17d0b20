#pragma once
// Screen fitting: phones and tablets differ in shape. These small components keep things in place when the
// window's does.

#include "game/core/words.h"

// Tells whoever asks the new aspect (width / height) after each change of the window's size. Nobody is called
// at once.
struct AspectRatioListener {
  static Subscription AddAspectChangeCallback(Tracked& owner, std::function<void(float)> callback);
  static void RemoveAspectChangeCallback(Subscription callback);
};

// As large as the view is wide.
class ScaleWithAspect : public Component {
 public:
  float scaleModifier = 1;
  FIELDS(scaleModifier)
  void OnFirstRun() override;

 private:
  void AdjustScaleToAspect(float aspect) { object().SetLocalScale(Vec3(scaleModifier * aspect)); }
};

// Stays at a point of the main camera's view (0..1) whatever its shape.
class ViewportPosAdjuster : public Component {
 public:
  Vec2 viewportPos{0.5f, 0.5f};
  FIELDS(viewportPos)
  void OnFrame() override;

 private:
  float currentAspect_ = 0;
};

// One picture is too large for an upright screen.
// For one that stands among others; what fills the screen anyway needs no fix.
class OrientationFix : public Component {
 public:
  Ref<Object> owl;
  FIELDS(owl)
  void OnFirstRun() override;
};

// Where a pet's picture stands in the interface depends on whether it shows a child.
// For portraits: who stands on a floor has its feet there at any age.
class SetCanvasPosByStage : public Component {
 public:
  Vec3 childPos{0, 0, 0}, adultPos{0, 0, 0};
  FIELDS(childPos, adultPos)
  void OnEnabled() override;
};

// A window that widens at the end of a room pushes the view away from there; one that narrows again gives it back. Beside the drag camera.
class ViewKeeper : public Component {
 public:
  void OnLateFrame() override;

 private:
  float currentAspect_ = 0, wish_ = 0, shown_ = kInfinity;  // where the player left the view, and where it could be
};
