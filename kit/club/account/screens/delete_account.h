#pragma once
// Deleting an account for good. DeleteAccountPopup asks whether that is meant, then a grown-up has to pass the gate and to prove that the
// account is really theirs: with its password, or by signing in with their provider once more.

#include <functional>

#include "kit/club/account/screens/error_message.h"
#include "kit/club/ui/subscription_popup.h"

namespace Quillon::Subscription::Popups {

class DeleteAccountPopup : public SubscriptionPopup {
 public:
  static DeleteAccountPopup* Open() { return SubscriptionPopup::Open<DeleteAccountPopup>("DeleteAccountPopup"); }
  void OnClickDelete();
  void OnClickCancel() { Close(); }
};

class DeleteAccountPasswordPopup : public SubscriptionPopup {
 public:
  using OnToken = std::function<void(const std::string& token)>;
  engine::Ref<UI::ErrorMessage> errorMessage;
  engine::Ref<engine::InputField> passwordInput;
  MORE_FIELDS(SubscriptionPopup, NEEDED(errorMessage), NEEDED(passwordInput))
  static void Open(OnToken onTokenReceived);
  void OnClickedActivate();

 private:
  void OnAnswer(const std::string& token, const std::string& error);
  OnToken callback_;
};

}  // namespace Quillon::Subscription::Popups
