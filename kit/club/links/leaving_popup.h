#pragma once
// LeavingPopup: asks the kit's sum for grown-ups before a link of the club leads out of the game. Only the right answer opens the link.

#include <string>

#include "kit/club/ui/subscription_popup.h"
#include "kit/core/misc/parental_gate.h"

namespace Quillon::Subscription::Popups {

class LeavingPopup : public SubscriptionPopup {
 public:
  engine::Ref<ParentalGate> gate;
  engine::Ref<ParentalGateButtonLock> lock;
  MORE_FIELDS(SubscriptionPopup, gate, lock)

  static void Open(const std::string& link, bool forceOpenExternally);
};

}  // namespace Quillon::Subscription::Popups
