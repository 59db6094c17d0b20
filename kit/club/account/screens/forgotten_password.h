#pragma once
// A forgotten password: ForgotPasswordPopup asks for the address and has a letter with a code sent there, ResetPasswordPopup takes that code
// and the new password.

#include "kit/club/account/screens/error_message.h"
#include "kit/club/account/screens/letter_button.h"
#include "kit/club/ui/subscription_popup.h"

namespace Quillon::Subscription::Popups {

class ForgotPasswordPopup : public SubscriptionPopup {
 public:
  engine::Ref<engine::InputField> emailAdress;
  engine::Ref<UI::ErrorMessage> errorMessage;
  MORE_FIELDS(SubscriptionPopup, NEEDED(emailAdress), NEEDED(errorMessage))
  static ForgotPasswordPopup* Open() { return SubscriptionPopup::Open<ForgotPasswordPopup>("ForgotPasswordPopup"); }
  void OnClickSubmit();
};

class ResetPasswordPopup : public SubscriptionPopup {
 public:
  engine::Ref<engine::InputField> codeInput, newPasswordInput, newPasswordConfirmInput;
  engine::Ref<engine::Text> descriptionText;
  engine::Ref<UI::ErrorMessage> errorMessage;
  engine::Ref<UI::LetterButton> letter;
  MORE_FIELDS(SubscriptionPopup, NEEDED(letter), NEEDED(codeInput), NEEDED(newPasswordInput), NEEDED(newPasswordConfirmInput), descriptionText,
              NEEDED(errorMessage))
  static ResetPasswordPopup* Open(const std::string& email);
  void OnClickResetPassword();
  const std::string& Email() const { return email_; }
  void SetEmail(const std::string& email);

 private:
  std::string email_;
};

}  // namespace Quillon::Subscription::Popups
