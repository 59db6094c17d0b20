#pragma once
// SubscriptionPopup: base of every popup of the club, a panel that slides up over the screen. The one that opened last lies on top.
//
//   class HelpPopup : public SubscriptionPopup {
//    public:
//     static HelpPopup* Open() { return SubscriptionPopup::Open<HelpPopup>("HelpPopup"); }  // content/templates/club/popups/HelpPopup
//     ...
//     MORE_FIELDS(SubscriptionPopup, answer)
//   };
//   REGISTER_COMPONENT(HelpPopup);
//
// Its template begins with club/ui/popup and adds the component to the root. The card's button closes it, and so does any other with a
// ScreenCloser.

#include "kit/club/ui/fading_screen.h"
#include "kit/club/ui/screens.h"

namespace Quillon::Subscription::Popups {

class SubscriptionPopup : public FadingScreen {
 public:
  MORE_FIELDS(FadingScreen)
  static inline engine::Signal<SubscriptionPopup&> OnAnyPopupOpened;

  static std::string GetPopupName(const std::string& name);  // how it is called on this screen
  template <class T>
  static T* Open(const std::string& name) {
    T* popup = Screens::Make<T>("Popups/" + GetPopupName(name));
    if (popup) popup->Show();
    return popup;
  }

  void OnEnabled() override;
  void Show() override;
};

}  // namespace Quillon::Subscription::Popups
