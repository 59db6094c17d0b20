#pragma once
// Console: the panel of the developer console: a bar with the game's state, a button for each tab, and the pages. Folded, only the bar
// is there, and the game below it can be played.

#include "tools/console/page.h"

namespace Quillon::Utils::Debug::Console {

// The button of a tab, with a light that tells that there is something to see.
class ConsoleButton : public engine::Component {
 public:
  engine::Ref<engine::Text> text;
  engine::Ref<engine::Image> warningImage;
  FIELDS(NEEDED(text), NEEDED(warningImage))

  std::string buttonName;
  std::function<std::optional<engine::Color>()> warning;  // none: no light
  void SetButtonText(const std::string& name);
  void SetChosen(bool on);
  bool UpdateWarning();  // true when the light has changed
};

class Console : public engine::Component {
 public:
  engine::Ref<engine::Object> body;             // all but the bar
  engine::Ref<engine::Object> navigation_menu;  // the buttons' parent
  engine::Ref<engine::Object> pages;
  engine::Ref<engine::Image> warningImage;  // in the colour of the first tab that warns
  engine::Ref<engine::Text> txtGameInfo, labelError;
  FIELDS(NEEDED(body), navigation_menu, NEEDED(pages), NEEDED(warningImage), NEEDED(txtGameInfo), NEEDED(labelError))

  engine::Object* AddTab(const std::string& name, const std::string& pageTemplate);
  void RemoveTab(const std::string& name);
  void ShowCustomTab(const std::string& name);
  void ShowHideButtons();
  void ClearWarning() { warningImage->object().SetActive(false); }  // until something new comes
  void ShowError(const std::string& text);                          // in large letters over the game; "" hides it
  engine::Object* GetPage(const std::string& name) const;
  ConsoleButton* GetButtonForTab(const std::string& name) const;

  void OnFrame() override;

 private:
  void UpdateWarnings();
  void UpdateGameInfo();
  bool buttons_enabled = false;
  std::vector<engine::Ref<ConsoleButton>> custom_tabs_buttons;
};

}  // namespace Quillon::Utils::Debug::Console
