#pragma once
// MoneyPanel: what one has, among the buttons of a room or alone. While there is a party only the coins are seen.

#include "game/core/mono_singleton.h"

class MoneyPanel : public MonoSingleton<MoneyPanel> {
 public:
  enum class MoneyPanelType { Default = 0, NoButtons = 1 };
  Ref<Object> moneyPanel, moneyPanelNoAds;  // with all buttons; alone
  FIELDS(NEEDED(moneyPanel), NEEDED(moneyPanelNoAds))
  void SetupMoneyPanel(MoneyPanelType type);
};
