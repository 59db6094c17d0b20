/*
 * Mirrors one input field in a row of boxes. Changes of the field fill the digits, while OnFrame
 * follows its marking, focus and caret to dim the digits and place the blinking mark.
 */
#include "kit/club/account/screens/number_input_controller.h"

namespace Quillon::Subscription::UI {

REGISTER_COMPONENT(NumberInputController);

void NumberInputController::OnEnabled() {
  // Takes over the real state first: SetCaretEnabled acts only on a change, so a mark left visible
  // in the scene would otherwise stay.
  caretEnabled_ = caret && caret->IsActive();
  SetCaretEnabled(false);
  if (inputField) listening_ = inputField->onChanged.Add(*this, [this](const std::string& value) { SetText(value); });
  SetText("");
}
void NumberInputController::OnDisabled() {
  if (inputField) inputField->onChanged.Remove(listening_);
}

void NumberInputController::SetText(const std::string& value) {
  for (std::size_t i = 0; i < digitFields.size(); ++i)
    if (digitFields[i]) digitFields[i]->Set(i < value.size() ? value.substr(i, 1) : "");
}

void NumberInputController::OnFrame() {
  for (const auto& digit : digitFields)
    if (digit) digit->color.a = inputField && inputField->IsMarked() ? 0.4f : 1;
  const auto place = static_cast<std::size_t>(inputField ? inputField->Caret() : 0);
  // Once all boxes are full the caret stands behind the last, and the mark is hidden.
  const bool isTyping = inputField && inputField->HasFocus() && place < digitFields.size() && digitFields[place];
  SetCaretEnabled(isTyping);
  if (!isTyping) return;
  SetCaretPosition(digitFields[place]->object());
  BlinkCaret();
}

void NumberInputController::SetCaretEnabled(bool enabled) {
  if (std::exchange(caretEnabled_, enabled) != enabled) engine::SetActive(caret, enabled);
}

void NumberInputController::SetCaretPosition(engine::Object& box) {
  if (!caret || currentCaretPositionTransform_ == &box) return;
  currentCaretPositionTransform_ = box;
  caret->SetPosition(box.Position());
}

void NumberInputController::BlinkCaret() {
  // The timer swings between about -1 and 1, and the mark shows while it rises; at a multiplier of
  // 2 that is about a second each way. The sign test prevents a second turn: at 1.03 the direction
  // flips to -2, and the next frame leaves it alone even if the timer is still above 1.
  if (std::abs(timer_) > 1 && timer_ * multiplier > 0) multiplier = -multiplier;
  timer_ += multiplier * engine::Time::UnscaledDelta();
  engine::SetActive(caret, multiplier > 0);
}

}  // namespace Quillon::Subscription::UI
