#pragma once
// DecorUIController: the interface of decor mode: the button that leads there, introduced the first time, and the row of looks that opens
// for the thing that was tapped. One thing is chosen at a time.

#include "game/core/mono_singleton.h"
#include "game/core/places.h"

class ButtonIntroductionPanel;

namespace Decor {

class DecorItem;
class ThemeChangeButton;

class DecorUIController : public MonoSingleton<DecorUIController> {
 public:
  Ref<Object> buttonsPanelGO;
  Ref<ButtonIntroductionPanel> decorIntroductionPanel;
  Ref<Object> decorButtonGO;
  int minLevel = 0;  // of the room; before that the button does not show
  std::vector<Ref<ThemeChangeButton>> buttons;
  FIELDS(buttonsPanelGO, decorIntroductionPanel, decorButtonGO, minLevel, buttons)
  static inline Signal<DecorItem*> OnSelectionChanged;  // none: nothing is chosen any more

  void OnCreated() override;
  void OnFirstRun() override;

  void TryToEnableDecorButton();
  void DecorButtonSetInteractable(bool value);
  bool TryToSelectItem(DecorItem& item);
  void DeselectItem();
  void ChangeTheme(Theme theme);  // of the chosen thing; only tried on
  void OnExitDecor();
  DecorItem* GetSelectedItem() const { return selectedItem_.get(); }
  bool Covers(Vec3 place) const;  // the row of looks lies over it, or nearly

 private:
  void ShowButtons();
  void ResetButtons(bool disable);
  Routine ShowWhenReady(Theme theme);
  Ref<DecorItem> selectedItem_;
  RoutineHandle changing_;
};

// On the button that enters decor mode, which changes places with the one that leaves it.
class DecorNavigationButton : public Component {
 public:
  Ref<Object> exitButton;
  FIELDS(exitButton)
  void OnCreated() override;
  void OnFirstRun() override;
  void OnEnterButtonClicked();
};

}  // namespace Decor
