#pragma once
// QuillPulseTabController: the developer console's page about analytics: who this player is, which share of the events they send, and what
// the server's rules say.

#include "engine/engine.h"

namespace Quillon::QuillPulsePackage {

class QuillPulseTabController : public engine::Component {
 public:
  engine::Ref<engine::InputField> percentageInputField;
  engine::Ref<engine::Text> userIDText;
  engine::Ref<engine::Text> eventEntry;  // hidden; what the entry of a rule is copied from
  engine::Ref<engine::Object> eventContentsParent;
  FIELDS(NEEDED(percentageInputField), NEEDED(userIDText), NEEDED(eventEntry), NEEDED(eventContentsParent))

  void OnClickUserId();
  void SetCurrentValue(const std::string& text);

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void Refresh();
  void ShowUserId();
  bool eventsAdded = false;
};

}  // namespace Quillon::QuillPulsePackage
