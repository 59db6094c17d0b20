#pragma once
// SignInQuillclubView: signing in with an address and a password, or with an account of the platform's. From here one comes to the view that
// makes an account, and to a new password.

#include "kit/club/account/authentication.h"
#include "kit/club/account/screens/error_message.h"
#include "kit/club/ui/subscription_view.h"

namespace Quillon::Subscription::Views {

// What both ways into the club share: they close when somebody has signed in, and say so when that went wrong.
class SignInFormView : public SubscriptionView {
 public:
  engine::Ref<engine::InputField> emailInput, passwordInputField;
  engine::Ref<UI::ErrorMessage> errorMessage;
  MORE_FIELDS(SubscriptionView, NEEDED(emailInput), NEEDED(passwordInputField), NEEDED(errorMessage))
  void OnEnabled() override;
  void OnDisabled() override;

 protected:
  void SignInWithProvider();
  void ShowError(const std::string& text);
  virtual void OnSignInFailed(const std::string& error) = 0;

 private:
  engine::Subscription signedIn_ = 0, failed_ = 0;
  bool waitsForProvider_ = false;
};

class SignInQuillclubView : public SignInFormView {
 public:
  MORE_FIELDS(SignInFormView)
  static SignInQuillclubView* Open() { return SubscriptionView::Open<SignInQuillclubView>("SignInQuillclubView"); }
  void OnClickSignIn();
  void OnClickSignInWithThirdParty();
  void OnClickCreateAccount();
  void OnClickForgotPassword();
  void ForgetPassword();  // there is a new one: what stands here belongs to the old one

  bool InvokeEventsOnCreateAccount = false;  // who waits for this view waits for the next one, too

 protected:
  void OnSignInFailed(const std::string& error) override;

 private:
  void ShowWrongEmailOrPassword();
  static inline bool usingThirdParty = false;  // the last try
  std::string email_, password_;               // of the last try
};

}  // namespace Quillon::Subscription::Views
