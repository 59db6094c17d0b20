#pragma once
// ErrorMessage: what is wrong with a form, a line for each fault, each behind a small sign. It takes no room until there is something to say.

#include <string>
#include <vector>

#include "engine/engine.h"

namespace Quillon::Subscription::UI {

class ErrorMessage : public engine::Component {
 public:
  std::vector<engine::Ref<engine::Object>> enableOnDisplay;
  engine::Ref<engine::Text> textComponent;
  FIELDS(enableOnDisplay, textComponent)
  void ShowError(const std::string& text);
  void Hide() { EnableComponents(false); }
  void EnableComponents(bool state);
  void OnEnabled() override { Hide(); }

 private:
  static constexpr char SEPERATOR = '\n';
};

}  // namespace Quillon::Subscription::UI
