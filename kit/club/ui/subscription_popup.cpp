/*
 * Gives a popup its place in the stack and its entrance: enabling it takes the next canvas order
 * and announces it, Show slides it up.
 */
#include "kit/club/ui/subscription_popup.h"

#include "kit/club/subscription_root.h"
#include "kit/club/subscription_utils.h"

namespace Quillon::Subscription::Popups {

REGISTER_COMPONENT(SubscriptionPopup);

std::string SubscriptionPopup::GetPopupName(const std::string& name) { return SubscriptionRoot::PortraitMode ? "Portrait/" + name : name; }

void SubscriptionPopup::OnEnabled() {
  FadingScreen::OnEnabled();
  // Drawn even without a root canvas; a popup enabled again moves above those that drew earlier.
  const int order = SubscriptionUtils::CanvasSortOrder++;
  if (rootCanvas) rootCanvas->order = order;
  OnAnyPopupOpened(*this);
}

void SubscriptionPopup::Show() {
  SlideInFrom({0, -2.1f * engine::Screen::Size().y});
  engine::Object* dim = object().Find("Dim");  // what darkens the screen behind
  engine::Image* image = dim ? dim->Get<engine::Image>() : nullptr;
  if (!image) return;
  image->color.a = 0;
  engine::Tweens::Alpha(*dim, 1, kSlideTime).SetUnscaled();
}

}  // namespace Quillon::Subscription::Popups
