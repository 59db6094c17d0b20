/*
 * Puts a view at a fixed canvas order, slides it in, and can hand its close listeners to another
 * view.
 */
#include "kit/club/ui/subscription_view.h"

#include "kit/club/subscription_root.h"

namespace Quillon::Subscription::Views {

REGISTER_COMPONENT(SubscriptionView);

std::string SubscriptionView::GetViewName(const std::string& name) {
  return (SubscriptionRoot::PortraitMode ? "Portrait/" : "Landscape/") + name;
}

void SubscriptionView::OnEnabled() {
  FadingScreen::OnEnabled();
  if (rootCanvas) rootCanvas->order = kOrder;
}

void SubscriptionView::MoveEventsToView(SubscriptionView& otherView) {
  // The lambda shares ownership of the moved signal, so the listeners can still be called after
  // this view is gone.
  const auto waiting = std::make_shared<engine::Signal<>>(std::move(OnClosed));
  OnClosed.Clear();
  otherView.OnClosed.Add(engine::Program(), [waiting] { (*waiting)(); });
}

void SubscriptionView::Show() { SlideInFrom({-2.1f * engine::Screen::Size().x, 0}); }

}  // namespace Quillon::Subscription::Views
