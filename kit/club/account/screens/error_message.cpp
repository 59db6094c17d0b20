/*
 * Shows a text line by line with the sign before each, leaving out empty lines: "a", an empty line
 * and "b" become two lines, not three.
 */
#include "kit/club/account/screens/error_message.h"

namespace Quillon::Subscription::UI {

REGISTER_COMPONENT(ErrorMessage);

void ErrorMessage::ShowError(const std::string& text) {
  EnableComponents(true);
  std::string lines;
  for (const std::string& line : engine::Split(text, SEPERATOR))
    if (!line.empty()) lines += (lines.empty() ? "" : "\n") + ("<sprite=0, tint=1> " + line);
  if (textComponent) textComponent->Set(lines);
}

void ErrorMessage::EnableComponents(bool state) {
  for (const auto& object : enableOnDisplay) engine::SetActive(object, state);
}

}  // namespace Quillon::Subscription::UI
