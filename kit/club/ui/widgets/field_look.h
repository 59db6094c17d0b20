#pragma once
// FieldLook: the frame of a text field. It glows while somebody types in it, and turns red with two short shakes when what stands in it is
// wrong, until it is changed. A field for a password has an eye that shows it.

#include "engine/engine.h"

namespace Quillon::Subscription::UI {

class FieldLook : public engine::Component {
 public:
  engine::Ref<engine::InputField> field;  // none: its own object's
  engine::Ref<engine::Image> frame;
  engine::Asset<engine::Sprite> calm, focused, wrong;
  engine::Ref<engine::Image> eye;
  engine::Asset<engine::Sprite> eyeShown, eyeHidden;
  FIELDS(field, frame, calm, focused, wrong, eye, eyeShown, eyeHidden)
  void SetWrong(bool isWrong);
  void SwitchEye();
  void OnCreated() override;
  void OnEnabled() override { Show(); }
  void OnFrame() override;

 private:
  void Show();
  bool isWrong_ = false, hadFocus_ = false;
};

}  // namespace Quillon::Subscription::UI
