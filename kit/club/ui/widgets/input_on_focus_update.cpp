/*
 * Redraws a field's frame when its focus or its wrong mark changes. The password kind hooks into
 * the same text signal through the virtual OnTextChanged, and adds a reveal button that is there
 * while the field has text. Both need OnCreated to have found the field; without one they do
 * nothing to it.
 */
#include "kit/club/ui/widgets/input_on_focus_update.h"

#include <numbers>

namespace Quillon::Subscription::UI {

REGISTER_COMPONENT(InputOnFocusUpdate).Operation("SetWrong", &InputOnFocusUpdate::SetWrong);
REGISTER_COMPONENT(PasswordAsteriskUpdate).Operation("SwitchEye", &PasswordAsteriskUpdate::SwitchEye);

// --- the frame ----------------------------------------------------------------------------------

void InputOnFocusUpdate::OnCreated() {
  if (!inputField) inputField = Get<engine::InputField>();
  // Goes through the virtual method, so this one registration serves the password kind too.
  if (inputField) inputField->onChanged.Add(*this, [this](const std::string& text) { OnTextChanged(text); });
}
void InputOnFocusUpdate::OnEnabled() { Show(); }
void InputOnFocusUpdate::OnFrame() {
  if (inputField && inputField->HasFocus() != hadFocus_) Show();
}

void InputOnFocusUpdate::Show() {
  hadFocus_ = inputField && inputField->HasFocus();
  if (seperatorImage) seperatorImage->sprite = isWrong_ ? wrong : hadFocus_ ? focused : calm;
}

void InputOnFocusUpdate::MarkWrong(const engine::Ref<engine::InputField>& field, bool isWrong) {
  // A null field, or one whose object lacks this component, is passed over.
  if (auto* look = field ? field->Get<InputOnFocusUpdate>() : nullptr) look->SetWrong(isWrong);
}
void InputOnFocusUpdate::SetWrong(bool isWrong) {
  isWrong_ = isWrong;
  Show();
  if (!isWrong || !seperatorImage || engine::Tweens::IsRunning(seperatorImage->object())) return;
  // Read only when no tween runs, else a displaced position would become the new rest.
  const engine::Vec2 rest = seperatorImage->object().Rectangle()->position;
  engine::Tweens::Value(*seperatorImage, 0.0f, 1.0f, 0.3f, [frame = seperatorImage, rest](float part) {
    frame->object().Rectangle()->SetPosition(rest + engine::Vec2(10 * std::sin(part * 4 * std::numbers::pi_v<float>) * (1 - part), 0));
  }).SetUnscaled();
}

// --- passwords ----------------------------------------------------------------------------------

void PasswordAsteriskUpdate::OnEnabled() {
  InputOnFocusUpdate::OnEnabled();
  if (!inputField) return;
  inputField->mask = "\u2219";
  // Each enabling hides the text again, even if it was revealed before.
  SetHidden(true);
  engine::SetActive(showPasswordButton, false);
}

void PasswordAsteriskUpdate::OnTextChanged(const std::string& text) {
  InputOnFocusUpdate::OnTextChanged(text);
  engine::SetActive(showPasswordButton, !text.empty());
  // Emptying the field hides it again, so the next password doesn't start in plain sight.
  if (text.empty()) SetHidden(true);
}

void PasswordAsteriskUpdate::SwitchEye() {
  if (inputField && !inputField->value.empty()) SetHidden(!inputField->password);
}

// Dots are small letters, so they are written larger.
void PasswordAsteriskUpdate::SetHidden(bool hidden) {
  // The field is not checked here: OnEnabled and SwitchEye test it first, and OnTextChanged comes
  // from the field's own signal.
  inputField->password = hidden;
  if (inputField->label) inputField->label->fontSize = hidden ? hiddenCharSize : visibleCharSize;
  if (eyeIconImage) eyeIconImage->sprite = hidden ? showIconSprite : hideIconSprite;
}

}  // namespace Quillon::Subscription::UI
