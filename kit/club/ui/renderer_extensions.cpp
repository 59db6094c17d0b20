/*
 * Counts the corners inside the window, whose far edges are excluded: at a width of 900, a corner
 * at x = 900 doesn't count.
 */
#include "kit/club/ui/renderer_extensions.h"

namespace Quillon::Subscription::UI {

int RendererExtensions::CountCornersVisibleFrom(const engine::Rectangle& rect) {
  const engine::Vec2 screen = engine::Screen::Size();
  const auto corners = rect.WorldCorners();
  return static_cast<int>(std::ranges::count_if(
      corners, [&](const engine::Vec3& corner) { return corner.x >= 0 && corner.y >= 0 && corner.x < screen.x && corner.y < screen.y; }));
}

}  // namespace Quillon::Subscription::UI
