#pragma once
// ProfileTabFooterGroup: the links at the lower end of the profile tab. Where they don't fit below the rest, they scroll with it.

#include "engine/engine.h"
#include "kit/club/ui/layout/stacking.h"

class ProfileTabFooterGroup : public engine::Component {
 public:
  engine::Ref<engine::Text> parentTalkText;  // on the button that it belongs to
  engine::Ref<engine::Text> manageConsentText;
  engine::Ref<engine::Object> scrollView;  // what scrolls
  engine::Ref<engine::Object> window;      // what it is seen through; it may have the footer's place when that scrolls, too
  engine::Ref<Quillon::Subscription::UI::SimpleVerticalLayout> verticalLayout;
  FIELDS(parentTalkText, manageConsentText, scrollView, window, verticalLayout)

  void OnPrivacyPolicyClick();
  void OnTermsAndConditionsClick();
  void OnParentTalkClick();
  void OnManageConsentClick();
  void OnEnabled() override;
  void OnDisabled() override;
  void OnFirstRun() override;

 private:
  void Refresh();
  engine::Subscription added_ = 0, usingEmail_ = 0;
};
