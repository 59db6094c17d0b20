#pragma once
// NumberInputController: shows what is typed into a field as digits in boxes of their own, with a mark that blinks in the box that is next.

#include <string>
#include <vector>

#include "engine/engine.h"

namespace Quillon::Subscription::UI {

class NumberInputController : public engine::Component {
 public:
  engine::Ref<engine::InputField> inputField;
  engine::Ref<engine::Object> caret;
  std::vector<engine::Ref<engine::Text>> digitFields;
  float multiplier = 2;  // how fast it blinks
  FIELDS(inputField, caret, digitFields, multiplier)

  void SetText(const std::string& value);
  void OnEnabled() override;
  void OnDisabled() override;
  void OnFrame() override;

 private:
  void SetCaretEnabled(bool enabled);
  void SetCaretPosition(engine::Object& box);
  void BlinkCaret();

  engine::Subscription listening_ = 0;
  engine::Ref<engine::Object> currentCaretPositionTransform_;
  bool caretEnabled_ = false;
  float timer_ = 0;
};

}  // namespace Quillon::Subscription::UI
