#pragma once
// SubscriptionView: base of every view of the club, a whole page that slides in from the left over the tab. It lies below all popups, and
// leaves the strip of the club's bar free, so that Play can always be pressed: that, or any tab that opens, closes the view.
//
//   static LoginView* Open() { return SubscriptionView::Open<LoginView>("LoginView"); }  // content/templates/club/views/LoginView
//
// Its template begins with club/ui/view; see SubscriptionPopup for an example.

#include "kit/club/ui/fading_screen.h"
#include "kit/club/ui/screens.h"

namespace Quillon::Subscription::Views {

class SubscriptionView : public FadingScreen {
 public:
  static constexpr int kOrder = 195;  // the first popup has 200
  MORE_FIELDS(FadingScreen)

  static std::string GetViewName(const std::string& name);  // how it is called on this screen
  template <class T>
  static T* Open(const std::string& name) {
    T* view = Screens::Make<T>("Views/" + GetViewName(name));
    if (view) view->Show();
    return view;
  }

  void OnEnabled() override;
  void Show() override;
  // Whoever waits for this view to close waits for the other from now on, which takes its place.
  void MoveEventsToView(SubscriptionView& otherView);
};

}  // namespace Quillon::Subscription::Views
