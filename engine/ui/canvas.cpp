/*
 * Fits a screen canvas to the window, finds the outermost canvas for nested ones, and keeps
 * elements inside the safe area. FitScreen turns ScaleFactor into the root's size and scale, on
 * creation and again from the layout stage. Nested canvases ask upwards for their factor.
 */
#include "engine/ui/canvas.h"

#include "engine/draw/camera.h"
#include "engine/scene/registry.h"
#include "engine/ui/element.h"

namespace engine {

REGISTER_COMPONENT(Canvas).Priority(-1000);  // its size is known before any element asks
REGISTER_COMPONENT(Group);
REGISTER_COMPONENT(RectangleMask);
REGISTER_COMPONENT(SafeArea);
REGISTER_COMPONENT(Layout);
REGISTER_COMPONENT(AspectFitter);

bool Canvas::IsNested() const { return object().Parent() && object().Parent()->GetInParents<Canvas>(); }

bool Canvas::IsInWorld() const {
  const Canvas* root = this;
  for (const Object* at = object().Parent(); at; at = at->Parent())
    if (const Canvas* above = at->Get<Canvas>()) root = above;
  return root->place == CanvasPlace::World;
}

float Canvas::ScaleFactor() const {
  if (place == CanvasPlace::World) return 1;
  if (const Object* parent = object().Parent())
    if (const Canvas* above = parent->GetInParents<Canvas>()) return above->ScaleFactor();
  // Halfway between both ways means halfway between their factors, not their differences.
  const Vec2 ratio = glm::max(Screen::Size(), Vec2(1)) / glm::max(reference, Vec2(1));
  // Window 3840 x 1080, reference 1920 x 1080, matchHeight 0.5: the ratios 2 and 1 give about
  // 1.41, not 1.5.
  const float factor = std::pow(ratio.x, 1 - matchHeight) * std::pow(ratio.y, matchHeight);
  // The smaller factor wins, so at least leastWidth units fit across.
  return leastWidth > 0 ? std::min(factor, std::max(Screen::Size().x, 1.0f) / leastWidth) : factor;
}

void Canvas::OnCreated() {
  // Makes sure of the rectangle that FitScreen dereferences.
  ElementParts::Of(object());
  if (place == CanvasPlace::Screen && !IsNested()) FitScreen();
}

void Canvas::FitScreen() {
  const float factor = ScaleFactor();
  Rectangle& rectangle = *object().Rectangle();
  rectangle.anchorMin = rectangle.anchorMax = {0, 0};
  // The size is divided by the factor and the scale multiplies by it, so the canvas covers just
  // the window.
  rectangle.size = Screen::Size() / factor;
  object().SetPosition({Screen::Size() * rectangle.pivot, 0});
  object().SetLocalScale(Vec3(factor));
}

void SafeArea::OnFrame() {
  Rectangle* rectangle = object().Rectangle();
  if (!rectangle) return;
  const Box2 safe = Screen::SafeArea();
  const Vec2 screen = glm::max(Screen::Size(), Vec2(1)), min = safe.min / screen, max = safe.max / screen;
  // Sets nothing while the safe area stays the same.
  if (rectangle->anchorMin == min && rectangle->anchorMax == max) return;
  rectangle->SetAnchors(min, max);
  rectangle->SetOffsets({0, 0}, {0, 0});
}

}  // namespace engine
