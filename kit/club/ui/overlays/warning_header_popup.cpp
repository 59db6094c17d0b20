/*
 * Slides a header in below the top notch and out again. The end of the slide-in calls Close, and
 * the time for reading is the delay of closeAfter before the slide-out, which ends by destroying
 * the object.
 */
#include "kit/club/ui/overlays/warning_header_popup.h"

#include "kit/club/ui/layout/safe_area_helper.h"
#include "kit/club/ui/layout/sizes.h"

namespace Quillon::Subscription::Popups {

REGISTER_COMPONENT(WarningHeaderPopup);

void WarningHeaderPopup::Open(const std::string& message) {
  if (auto* header = Screens::Make<WarningHeaderPopup>("Popups/WarningHeaderPopup")) header->Show(message);
}

void WarningHeaderPopup::Show(const std::string& message) {
  if (text) text->Set(message);
  if (!holder) return Close();
  engine::Tweens::MoveAnchored(*holder, {0, -UI::SafeAreaHelper::TopNotchSize()}, kSlideTime)
      .SetEase(engine::Ease::InOutSine)
      .SetUnscaled()
      .For(*this)
      .OnComplete([this] { Close(); });
}

void WarningHeaderPopup::Close() {
  // Set at once, so the header already counts as closing while it waits to be read.
  isClosing_ = true;
  if (!holder) return object().Destroy();
  engine::Tweens::Cancel(*holder);
  // Up by the notch and its own height: 40 and 120 give 160.
  engine::Tweens::MoveAnchored(*holder, {0, UI::SafeAreaHelper::TopNotchSize() + UI::SizeOf(*holder).y}, kSlideTime)
      .SetEase(engine::Ease::InOutSine)
      .SetDelay(closeAfter)
      .SetUnscaled()
      .For(*this)
      .OnComplete([this] { object().Destroy(); });
}

}  // namespace Quillon::Subscription::Popups
