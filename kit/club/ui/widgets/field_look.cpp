/*
 * Chooses the frame's sprite, where wrong goes before focused and focused before calm. An edit
 * clears the wrong mark, and focus is polled each frame.
 */
#include "kit/club/ui/widgets/field_look.h"

#include <numbers>

namespace Quillon::Subscription::UI {

REGISTER_COMPONENT(FieldLook).Operation("SetWrong", &FieldLook::SetWrong).Operation("SwitchEye", &FieldLook::SwitchEye);

void FieldLook::OnCreated() {
  if (!field) field = Get<engine::InputField>();
  if (field) field->onChanged.Add(*this, [this](const std::string&) { SetWrong(false); });
}

void FieldLook::OnFrame() {
  if (field && field->HasFocus() != hadFocus_) Show();
}

void FieldLook::Show() {
  hadFocus_ = field && field->HasFocus();
  if (frame) frame->sprite = isWrong_ ? wrong : hadFocus_ ? focused : calm;
  if (eye && field) eye->sprite = field->password ? eyeHidden : eyeShown;
}

void FieldLook::SetWrong(bool isWrong) {
  isWrong_ = isWrong;
  Show();
  // A second shake in mid-swing would take a displaced position for the rest and leave the frame
  // there.
  if (!isWrong || !frame || engine::Tweens::IsRunning(frame->object())) return;
  const engine::Vec3 rest = frame->object().LocalPosition();
  engine::Tweens::Value(*frame, 0.0f, 1.0f, 0.3f, [frame = frame, rest](float part) {
    // Two sine periods that die away: at 0.125 the offset is 10 * 1 * 0.875 = 8.75, at 1 it is 0.
    frame->object().SetLocalPosition(rest + engine::Vec3(10 * std::sin(part * 4 * std::numbers::pi_v<float>) * (1 - part), 0, 0));
  }).SetUnscaled();
}

void FieldLook::SwitchEye() {
  if (!field) return;
  field->password = !field->password;
  Show();
}

}  // namespace Quillon::Subscription::UI
