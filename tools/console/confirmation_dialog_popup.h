#pragma once
// ConfirmationDialogPopup: asks a developer before something that can't be taken back. It stands over the whole console.
//
//   ConfirmationDialogPopup::Present("Wipe all saved data?", "Cancel", "Wipe", {}, [] { ... });

#include "engine/engine.h"

class ConfirmationDialogPopup : public engine::Component {
 public:
  using Callback = std::function<void()>;  // may be none
  engine::Ref<engine::Text> label, cancel_label, confirm_label;
  FIELDS(NEEDED(label), NEEDED(cancel_label), NEEDED(confirm_label))

  // A new question takes the place of the one before. Nobody is asked without a console.
  static void Present(const std::string& label, const std::string& cancel_label, const std::string& confirm_label, Callback on_cancel,
                      Callback on_confirm);
  void Cancel() { End(on_cancel); }
  void Confirm() { End(on_confirm); }

 private:
  void End(Callback& answer);
  Callback on_cancel, on_confirm;
  static inline engine::Ref<ConfirmationDialogPopup> current;
};
