#pragma once
// RendererExtensions: whether an element can be seen in the window, wherever a scroll view has moved it.

#include "engine/engine.h"

namespace Quillon::Subscription::UI {

struct RendererExtensions {
  static int CountCornersVisibleFrom(const engine::Rectangle& rect);  // 0..4
  static bool IsFullyVisible(const engine::Rectangle& rect) { return IsShown(rect) && CountCornersVisibleFrom(rect) == 4; }
  static bool IsPartiallyVisible(const engine::Rectangle& rect) { return IsShown(rect) && CountCornersVisibleFrom(rect) > 0; }

 private:
  static bool IsShown(const engine::Rectangle& rect) { return rect.object().IsActiveInHierarchy(); }
};

}  // namespace Quillon::Subscription::UI
