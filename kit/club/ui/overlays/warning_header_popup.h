#pragma once
// WarningHeaderPopup: a note that drops in from the upper edge, can be read for a while, and leaves by itself.

#include "kit/club/ui/subscription_popup.h"

namespace Quillon::Subscription::Popups {

class WarningHeaderPopup : public SubscriptionPopup {
 public:
  engine::Ref<engine::Text> text;
  float closeAfter = 3;
  MORE_FIELDS(SubscriptionPopup, text, closeAfter)
  static void Open(const std::string& message);
  using SubscriptionPopup::Show;
  void Show(const std::string& message);
  void Close() override;
};

}  // namespace Quillon::Subscription::Popups
