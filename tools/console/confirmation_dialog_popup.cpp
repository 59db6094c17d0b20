/*
 * Shows one question at a time over the console. Present builds the dialog from its template and
 * fills it in; Cancel and Confirm both go through End, which closes it and runs the chosen
 * callback, if there is one.
 */
#include "tools/console/confirmation_dialog_popup.h"

#include "tools/console/debug_console.h"

void ConfirmationDialogPopup::Present(const std::string& label, const std::string& cancel_label, const std::string& confirm_label,
                                      Callback on_cancel, Callback on_confirm) {
  using Quillon::Utils::Debug::Console::DebugConsole;
  // Destroying the old dialog runs neither of its callbacks.
  if (current) current->object().Destroy();
  if (!DebugConsole::instance) return;
  engine::Object* made = engine::Templates::Make("console/confirmation", &DebugConsole::instance->console->object());
  if (!made) return;
  current = made->Get<ConfirmationDialogPopup>();
  current->label->Set(label);
  current->cancel_label->Set(cancel_label);
  current->confirm_label->Set(confirm_label);
  current->on_cancel = std::move(on_cancel);
  current->on_confirm = std::move(on_confirm);
}

// Each question has one answer, whatever a second finger does.
void ConfirmationDialogPopup::End(Callback& answer) {
  // Taken out before both are emptied, so a second call finds nothing left to run.
  const Callback chosen = std::exchange(answer, nullptr);
  on_cancel = on_confirm = nullptr;
  object().Destroy();
  if (chosen) chosen();
}

REGISTER_COMPONENT(ConfirmationDialogPopup)
    .Operation("Cancel", &ConfirmationDialogPopup::Cancel)
    .Operation("Confirm", &ConfirmationDialogPopup::Confirm);
