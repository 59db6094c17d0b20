/*
 * Answers whether something is open, from two lists: panel objects, which can be added and removed
 * later, and the popups found on them once, at creation. It also keeps the fade that popups share
 * and passes on the closing of the mini-games panel.
 */
#include "game/core/panels/panels_controller.h"

#include "game/core/panels/popup_panel.h"

REGISTER_COMPONENT(PanelsController).Operation("SetMiniGamesPanel", &PanelsController::SetMiniGamesPanel).Priority(-70);

void PanelsController::OnCreated() {
  if (!Claim()) return;
  for (const Ref<Object>& panel : panels)
    if (PopupPanel* popup = panel ? panel->Get<PopupPanel>() : nullptr) popupPanels_.emplace_back(popup);
}

void PanelsController::RemovePanelFromList(const Object& panel) {
  auto at = std::find_if(panels.begin(), panels.end(), [&](auto& one) { return one.WasSetTo(&panel); });
  if (at != panels.end()) panels.erase(at);
}

bool PanelsController::AnyPanelEnabled() const {
  return std::any_of(panels.begin(), panels.end(), [](auto& panel) { return panel && panel->IsActiveInHierarchy(); });
}

bool PanelsController::AnyOtherPopupEnabled(const PopupPanel* currentPopup) const {
  return std::any_of(popupPanels_.begin(), popupPanels_.end(), [&](auto& popup) {
    // A popup without a fade, or with a persistent one of its own, has nothing to share and
    // doesn't count.
    return popup && popup.get() != currentPopup && popup->HasFade() && !popup->HasPersistentFade() && popup->object().IsActiveInHierarchy();
  });
}

void PanelsController::SetMiniGamesPanel(bool state) {
  if (miniGamesPanel) miniGamesPanel->SetActive(state);
  // Sent even when no miniGamesPanel is set.
  if (!state) onMiniGamesPanelClosed();
}
