#pragma once
// A new account can be entered once its owner has opened the link in the letter that was sent to the address. SuccessfulRegistrationPopup
// says so after signing up; FailedRegistrationPopup comes when somebody signs in too early. Both try again, and send the letter again.

#include "kit/club/account/screens/error_message.h"
#include "kit/club/account/screens/letter_button.h"
#include "kit/club/ui/subscription_popup.h"

namespace Quillon::Subscription::Popups {

class RegistrationPopup : public SubscriptionPopup {
 public:
  engine::Ref<UI::ErrorMessage> errorMessage;
  engine::Ref<UI::LetterButton> letter;
  MORE_FIELDS(SubscriptionPopup, NEEDED(errorMessage), NEEDED(letter))
  void SetEmailPassword(const std::string& newEmail, const std::string& newPassword);
  void OnClickContinue();
  void OnClickResendCode();
  // It speaks for itself: the views below keep quiet about a sign-in that failed.
  static bool IsAnyOpen();
  void OnEnabled() override;
  void OnDisabled() override;

  std::string email, password;  // as they were typed; gone with the popup

 protected:
  virtual void OnNotConfirmed() = 0;

 private:
  void OnFailed(const std::string& error);
  engine::Subscription failed_ = 0;
};

class SuccessfulRegistrationPopup : public RegistrationPopup {
 public:
  static SuccessfulRegistrationPopup* Open() { return SubscriptionPopup::Open<SuccessfulRegistrationPopup>("SuccessfulRegistrationPopup"); }

 protected:
  void OnNotConfirmed() override;
};

class FailedRegistrationPopup : public RegistrationPopup {
 public:
  static FailedRegistrationPopup* Open() { return SubscriptionPopup::Open<FailedRegistrationPopup>("FailedRegistrationPopup"); }

 protected:
  void OnNotConfirmed() override;
};

}  // namespace Quillon::Subscription::Popups
