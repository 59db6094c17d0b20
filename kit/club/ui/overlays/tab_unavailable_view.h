#pragma once
// TabUnavailableView: says that a tab can't be shown just now. The game goes on with Play.

#include "kit/club/ui/subscription_view.h"

namespace Quillon::Subscription::Views {

class TabUnavailableView : public SubscriptionView {
 public:
  MORE_FIELDS(SubscriptionView)
  static TabUnavailableView* Open() { return SubscriptionView::Open<TabUnavailableView>("TabUnavailableView"); }
};

}  // namespace Quillon::Subscription::Views
