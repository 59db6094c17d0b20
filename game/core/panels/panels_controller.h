#pragma once
// PanelsController: the scene's panels. While any of them is open the game's world cannot be touched. Popup panels that are open
// at the same time share one background fade.

#include "game/core/mono_singleton.h"

class PopupPanel;

class PanelsController : public MonoSingleton<PanelsController> {
 public:
  std::vector<Ref<Object>> panels;
  Ref<Object> miniGamesPanel;
  FIELDS(panels, miniGamesPanel)

  void OnCreated() override;
  void AddPanelToList(Object& panel) { panels.emplace_back(panel); }
  void RemovePanelFromList(const Object& panel);
  bool AnyPanelEnabled() const;
  bool AnyOtherPopupEnabled(const PopupPanel* currentPopup) const;
  void SetMiniGamesPanel(bool state);
  Signal<> onMiniGamesPanelClosed;  // the pet that was chosen for a mini-game goes back to the room
  void SetActiveFade(Group* fade) { activeFade_ = fade; }
  Group* GetActiveFade() const { return activeFade_.get(); }

 private:
  Ref<Group> activeFade_;
  std::vector<Ref<PopupPanel>> popupPanels_;  // of the panels there were at creation
};
