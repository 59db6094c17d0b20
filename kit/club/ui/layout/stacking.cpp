/*
 * Walks the children with a running edge: each visible one is put at that edge, which then moves
 * on by its size and the spacing. Positions are written only when they differ, although the
 * arranging runs every frame. The total goes to the listed rectangles afterwards.
 */
#include "kit/club/ui/layout/stacking.h"

#include "kit/club/ui/layout/sizes.h"

namespace Quillon::Subscription::UI {

REGISTER_COMPONENT(SimpleVerticalLayout);
REGISTER_COMPONENT(SimpleHorizontalLayout);

const std::vector<engine::Ref<engine::Object>>& SimpleLayout::Children() {
  if (static_cast<int>(children_.size()) != object().ChildCount()) children_ = object().Children();
  return children_;
}

void SimpleVerticalLayout::Arrange() {
  float y = -topPadding;
  for (const auto& child : Children()) {
    if (!child || !child->IsActive()) continue;
    // A height that is not a number would spoil y for the children after it.
    const float height = SizeOf(*child).y;
    if (std::isnan(height)) continue;
    const engine::Vec3 place = child->LocalPosition();
    if (place.y != y) child->SetLocalPosition({place.x, y, place.z});
    y -= spacing + height;
  }
  // Takes back the spacing added after the last child: paddings of 10, spacing 5 and heights 20
  // and 30 bring y to -70, and the whole is 75.
  const float whole = std::abs(y + spacing - botPadding);
  for (const auto& one : updateHeight)
    if (one) SetHeight(*one, whole);
}

void SimpleHorizontalLayout::Arrange() {
  float x = leftPadding;
  for (const auto& child : Children()) {
    if (!child || !child->IsActive()) continue;
    const float width = SizeOf(*child).x;
    if (std::isnan(width)) continue;
    const engine::Vec3 place = child->LocalPosition();
    if (place.x != x) child->SetLocalPosition({x, place.y, place.z});
    x += spacing + width;
  }
  const float whole = std::max(0.0f, x - spacing + rightPadding);
  for (const auto& one : updateWidth)
    if (one) SetWidth(*one, whole);
}

}  // namespace Quillon::Subscription::UI
