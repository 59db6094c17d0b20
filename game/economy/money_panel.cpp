/*
 * Shows one of two panels and hides the other, chosen by type.
 */
#include "game/economy/money_panel.h"

REGISTER_COMPONENT(MoneyPanel);

void MoneyPanel::SetupMoneyPanel(MoneyPanelType type) {
  moneyPanel->SetActive(type == MoneyPanelType::Default);
  moneyPanelNoAds->SetActive(type == MoneyPanelType::NoButtons);
}
