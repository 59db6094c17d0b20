#include "kit/club/ui/overlays/tab_unavailable_view.h"

#include "kit/club/subscription_root.h"

namespace Quillon::Subscription::Views {

REGISTER_COMPONENT(TabUnavailableView);

// The shell asks for it and takes it away again.
AT_START(ProgramStart, [] {
  static engine::Ref<TabUnavailableView> shown;
  SubscriptionRoot::OpenTabUnavailableView.Answer(engine::Program(), [] {
    if (!shown || shown->IsClosing()) shown = TabUnavailableView::Open();
  });
  SubscriptionRoot::CloseTabUnavailableView.Answer(engine::Program(), [] {
    if (shown) shown->Close();
  });
});

}  // namespace Quillon::Subscription::Views
