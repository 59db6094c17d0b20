/*
 * Gives a panel the size of its canvas with the sides exchanged, when it is enabled and at each
 * change of the safe area.
 */
#include "kit/club/ui/layout/rotated_rt_fitter.h"

#include "kit/club/ui/layout/safe_area_helper.h"
#include "kit/club/ui/layout/sizes.h"

namespace Quillon::Subscription::UI {

REGISTER_COMPONENT(RotatedRTFitter);

void RotatedRTFitter::OnEnabled() {
  changed_ = SafeAreaHelper::OnSafeAreaChanged.Add(*this, [this] { UpdateLayout(); });
  UpdateLayout();
}
void RotatedRTFitter::OnDisabled() { SafeAreaHelper::OnSafeAreaChanged.Remove(changed_); }

void RotatedRTFitter::UpdateLayout() {
  if (!localRT) localRT = &object();
  if (!rootCanvasRT)
    if (auto* canvas = object().GetInParents<engine::Canvas>()) rootCanvasRT = &canvas->object();
  if (!rootCanvasRT) return;
  // The canvas is laid out first, so that its size is the present one.
  engine::Canvas::LayOutNow(*rootCanvasRT);
  const engine::Vec2 screen = SizeOf(*rootCanvasRT);
  // A canvas of 1920 by 1080 gives 1080 by 1920.
  SetWholeSize(*localRT, {screen.y, screen.x});
}

}  // namespace Quillon::Subscription::UI
