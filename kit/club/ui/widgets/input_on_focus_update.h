#pragma once
// How the club's text fields look. InputOnFocusUpdate makes a field's frame glow while somebody types in it, and turns it red with two short
// shakes when what stands in it is wrong, until it is changed. PasswordAsteriskUpdate hides what is typed, and has an eye that shows it.

#include "engine/engine.h"

namespace Quillon::Subscription::UI {

class InputOnFocusUpdate : public engine::Component {
 public:
  engine::Ref<engine::InputField> inputField;  // none: its own object's
  engine::Ref<engine::Image> seperatorImage;   // the frame
  engine::Asset<engine::Sprite> calm, focused, wrong;
  FIELDS(inputField, seperatorImage, calm, focused, wrong)
  void SetWrong(bool isWrong);
  static void MarkWrong(const engine::Ref<engine::InputField>& field, bool isWrong = true);  // for forms, which know their fields only
  void OnCreated() override;
  void OnEnabled() override;
  void OnFrame() override;

 protected:
  virtual void OnTextChanged(const std::string&) { SetWrong(false); }

 private:
  void Show();
  bool isWrong_ = false, hadFocus_ = false;
};

class PasswordAsteriskUpdate : public InputOnFocusUpdate {
 public:
  engine::Ref<engine::Object> showPasswordButton;  // there once there is something to show
  engine::Ref<engine::Image> eyeIconImage;
  engine::Asset<engine::Sprite> showIconSprite, hideIconSprite;
  float hiddenCharSize = 200, visibleCharSize = 75;
  MORE_FIELDS(InputOnFocusUpdate, showPasswordButton, eyeIconImage, showIconSprite, hideIconSprite, hiddenCharSize, visibleCharSize)
  void SwitchEye();
  void OnEnabled() override;

 protected:
  void OnTextChanged(const std::string& text) override;

 private:
  void SetHidden(bool hidden);
};

}  // namespace Quillon::Subscription::UI
