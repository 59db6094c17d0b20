#pragma once
// SubscriptionParentalGatePopup: the club's gate. It asks for a year of birth, which small children can't type, and tells whoever opened it
// whether a grown-up has answered. There is one try: the fourth digit decides, and closing the gate means no.
//
//   SubscriptionParentalGatePopup::Open([this](bool passed) { if (passed) ... });
//
// A gate that dies with its scene answers nobody.

#include <functional>
#include <string>
#include <vector>

#include "kit/club/ui/subscription_popup.h"

namespace Quillon::Subscription {

namespace UI {

// A place for one digit: a dot, until the digit is there.
class ParentalGateInputDisplayView : public engine::Component {
 public:
  engine::Ref<engine::Image> dot;
  engine::Ref<engine::Text> text;
  FIELDS(dot, text)
  void DisplayInput(const std::string& character);
};

class ParentalGateInputDisplayController : public engine::Component {
 public:
  std::vector<engine::Ref<ParentalGateInputDisplayView>> views;
  FIELDS(views)
  void DisplayInput(const std::string& input);
};

}  // namespace UI

namespace Popups {

class SubscriptionParentalGatePopup : public SubscriptionPopup {
 public:
  engine::Ref<UI::ParentalGateInputDisplayController> inputDisplayController;
  int minimumAge = 18, maximumAge = 120;
  MORE_FIELDS(SubscriptionPopup, inputDisplayController, minimumAge, maximumAge)

  static void Open(std::function<void(bool passed)> onCompleted);
  void NumberButtonClicked(int number);
  void DeleteButtonClicked();
  void Close() override;
  void OnCreated() override;
  void OnEnabled() override;

 private:
  void ShowInput();
  void Decide();
  void Answer(bool passed);

  int currentYear_ = 0;
  std::string inputYear_;
  std::function<void(bool)> parentalGateComplete_;
};

}  // namespace Popups
}  // namespace Quillon::Subscription
