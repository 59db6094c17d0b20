/*
 * Sizes a bar's fill as a share of its background, and turns an object at a steady rate.
 */
#include "kit/club/ui/widgets/progress_bar_view.h"

#include "kit/club/ui/layout/sizes.h"

namespace Quillon::Subscription::UI {

REGISTER_COMPONENT(ProgressBarView).Operation("SetFillPercent", &ProgressBarView::SetFillPercent);
REGISTER_COMPONENT(RotateZ);

void ProgressBarView::SetFillPercent(float percent) {
  // With a background 300 wide, 0.5 gives 150, and 1.4 is clamped to give 300.
  if (backgroundImage && fillImage) SetWidth(fillImage->object(), engine::Clamp01(percent) * SizeOf(backgroundImage->object()).x);
}

void RotateZ::OnFrame() {
  if (target)
    target->SetLocalRotation(target->LocalRotation() * engine::FromEuler({0, 0, anglesPerSecond * engine::Time::UnscaledDelta()}));
}

}  // namespace Quillon::Subscription::UI
