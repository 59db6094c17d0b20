/*
 * Lets a finger move a panel and a button change its size. ExpandCollapse runs the derived class's
 * hook first, because Resize then measures the children which that hook left active. Dragging and
 * resizing both end in KeepOnScreen.
 */
#include "tools/performance/dragable_ui.h"

namespace Quillon::PerformanceMonitor {

void QuillDragableUI::OnCreated() {
  expandCollapseButton->onClick.Add(*this, [this] { ExpandCollapse(); });
  expandCollapseButtonText->Set(EXPAND_TEXT);
}

void QuillDragableUI::ExpandCollapse() {
  expanded = !expanded;
  expandCollapseButtonText->Set(expanded ? COLLAPSE_TEXT : EXPAND_TEXT);
  if (expanded) OnExpand();
  else OnCollapse();
  Resize();
}
void QuillDragableUI::Resize() {
  float height = margins;
  for (const auto& child : object().Children())
    if (child->IsActive()) height += child->Rectangle()->Local().Size().y;
  engine::Rectangle& own = *object().Rectangle();
  own.SetSize({own.size.x, height});
  // The layout must be settled before KeepOnScreen reads the corners.
  engine::Canvas::LayOutNow(object());
  KeepOnScreen();
}

void QuillDragableUI::OnBeginDrag(engine::PointerEvent& event) { offset = object().Position() - engine::Vec3(event.position, 0); }
void QuillDragableUI::OnDrag(engine::PointerEvent& event) {
  object().SetPosition(engine::Vec3(event.position, 0) + offset);
  KeepOnScreen();
}

// Where it doesn't fit, its upper end stays in sight, with the button.
void QuillDragableUI::KeepOnScreen() {
  const auto corners = object().Rectangle()->WorldCorners();
  const engine::Vec2 low(corners[0]), high(corners[2]), screen = engine::Screen::Size();
  // Vertically the upper edge wins: from -50 to 1100 on a screen 1000 high, min(-100, 50) moves
  // the panel down by 100. Horizontally the left edge wins.
  const engine::Vec2 in(std::max(-low.x, std::min(screen.x - high.x, 0.f)), std::min(screen.y - high.y, std::max(-low.y, 0.f)));
  object().SetPosition(object().Position() + engine::Vec3(in, 0));
}

}  // namespace Quillon::PerformanceMonitor
