#pragma once
// A new account can be entered once its owner has opened the link in the letter that was sent to the address. SuccessfulRegistrationPopup
// says so after signing up; FailedRegistrationPopup comes when somebody signs in too early. Both try again, and send the letter again.

#include "kit/club/ui/subscription_popup.h"

namespace Quillon::Subscription::Popups {

class RegistrationPopup : public SubscriptionPopup {
 public:
  MORE_FIELDS(SubscriptionPopup)
  void SetEmailPassword(const std::string& newEmail, const std::string& newPassword) { email = newEmail, password = newPassword; }
  void OnClickContinue();
  void OnClickResendCode();
  // It speaks for itself: the views below keep quiet about a sign-in that failed.
  static bool IsAnyOpen();

  std::string email, password;  // as they were typed; gone with the popup

 protected:
  virtual void OnSignedIn(bool success) = 0;
};

class SuccessfulRegistrationPopup : public RegistrationPopup {
 public:
  static SuccessfulRegistrationPopup* Open() { return SubscriptionPopup::Open<SuccessfulRegistrationPopup>("SuccessfulRegistrationPopup"); }

 protected:
  void OnSignedIn(bool success) override;
};

class FailedRegistrationPopup : public RegistrationPopup {
 public:
  static FailedRegistrationPopup* Open() { return SubscriptionPopup::Open<FailedRegistrationPopup>("FailedRegistrationPopup"); }

 protected:
  void OnSignedIn(bool success) override;
};

}  // namespace Quillon::Subscription::Popups
