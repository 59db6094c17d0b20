/*
 * Moves the target between two heights and signals the start and the end. Toggle, Expand and
 * Refresh meet in Change, which runs a tween; SetExpanded writes the height directly and sends
 * both signals within the call. Both paths cancel the earlier tween first, so that two never pull
 * at the same height.
 */
#include "kit/club/ui/layout/toggle_height.h"

#include "kit/club/ui/layout/sizes.h"

namespace Quillon::Subscription::UI {

REGISTER_COMPONENT(ToggleHeight)
    .Operation("Toggle", &ToggleHeight::Toggle)
    .Operation("Expand", &ToggleHeight::Expand)
    .Operation("SetExpanded", &ToggleHeight::SetExpanded)
    .Operation("Refresh", &ToggleHeight::Refresh);

float ToggleHeight::GetHeight(bool expanded) const {
  if (predefinedHeights) return expanded ? expandedHeight : contractedHeight;
  return expanded ? ownExpandedHeight_ : ownContractedHeight_;
}

// Asking for the present state does nothing here; Refresh calls Change directly because it needs
// the tween although the state stays.
void ToggleHeight::Expand(bool expand) {
  if (expand != expanded_) Change(expand);
}

void ToggleHeight::Change(bool expanded) {
  engine::Tweens::Cancel(animationID_);
  // Set before the signal, so that a listener asking Expanded() hears the state being moved to.
  expanded_ = expanded;
  ExpandStateChangeStarted(expanded);
  if (!target || !target->Rectangle()) return;
  animationID_ = engine::Tweens::Size(*target, {target->Rectangle()->size.x, GetHeight(expanded)}, time)
                     .SetEase(engine::Ease::InOutQuad)
                     .SetUnscaled()
                     .For(*this)
                     .OnComplete([this, expanded] { ExpandStateChangeEnded(expanded); })
                     .Id();
}

void ToggleHeight::SetExpanded(bool expanded) {
  engine::Tweens::Cancel(animationID_);
  SetTargetHeight(GetHeight(expanded));
  expanded_ = expanded;
  ExpandStateChangeStarted(expanded);
  ExpandStateChangeEnded(expanded);
}

void ToggleHeight::SetTargetHeight(float height) {
  if (target && target->Rectangle()) target->Rectangle()->SetSize({target->Rectangle()->size.x, height});
}

}  // namespace Quillon::Subscription::UI
