#pragma once
// The profile tab, the parents' page of the club: their account, the switches of this device, help, and links. It opens behind the gate.

#include "engine/engine.h"
#include "kit/club/ui/layout/stacking.h"
#include "kit/club/ui/widgets/toggle_button.h"

namespace Quillon::Subscription::UI {

class ProfileTab : public engine::Component {
 public:
  engine::Ref<SimpleVerticalLayout> verticalLayout;
  float phoneTopPadding = 0, phoneSpacing = 0, tabletTopPadding = 0, tabletSpacing = 0;
  FIELDS(verticalLayout, phoneTopPadding, phoneSpacing, tabletTopPadding, tabletSpacing)
  void OnEnabled() override;
};

// The switches that the game has as well: what is changed here counts everywhere.
class ProfileTabSettingsGroup : public engine::Component {
 public:
  engine::Ref<ToggleButton> notificationsToggle, soundsToggle, musicToggle;
  FIELDS(notificationsToggle, soundsToggle, musicToggle)
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  template <class Do>
  void EachSwitch(Do&& work);
};

// Privacy and terms, for the buttons of whatever screen needs them.
class TermsAndPrivacy : public engine::Component {
 public:
  FIELDS()
  void OpenPrivacyPolicyLink();
  void OpenTermsOfServiceLink();
};

}  // namespace Quillon::Subscription::UI
