/*
 * Signs somebody in with a password or through a provider. Both ways report through the two
 * Authentication signals that SignInFormView hears while enabled: success closes the view, failure
 * goes to OnSignInFailed of the derived view, which picks the text or opens
 * FailedRegistrationPopup. usingThirdParty, email_ and password_ hold the last try, so they have
 * to be set before it starts.
 */
#include "kit/club/account/screens/sign_in_view.h"

#include "kit/club/account/aws_cognito_wrapper.h"
#include "kit/club/account/cognito_manager.h"
#include "kit/club/account/screens/create_account_view.h"
#include "kit/club/account/screens/forgotten_password.h"
#include "kit/club/account/screens/registration_popups.h"
#include "kit/club/account/screens/while_loading.h"
#include "kit/club/subscription_utils.h"
#include "kit/club/texts/subscription_localization.h"
#include "kit/club/ui/widgets/input_on_focus_update.h"

namespace Quillon::Subscription::Views {

using Localization::SubscriptionLocalizationManager;

REGISTER_COMPONENT(SignInFormView);
REGISTER_COMPONENT(SignInQuillclubView)
    .Operation("OnClickSignIn", &SignInQuillclubView::OnClickSignIn)
    .Operation("OnClickSignInWithThirdParty", &SignInQuillclubView::OnClickSignInWithThirdParty)
    .Operation("OnClickCreateAccount", &SignInQuillclubView::OnClickCreateAccount)
    .Operation("OnClickForgotPassword", &SignInQuillclubView::OnClickForgotPassword);

// --- what both ways in share --------------------------------------------------------------------

void SignInFormView::OnEnabled() {
  SubscriptionView::OnEnabled();
  signedIn_ = Authentication::UserSignedInSuccessfully.Add(*this, [this](const std::string&, const UserData&) {
    waitsForProvider_ = false;
    Close();
    Popups::LoadingPopup::Disable();
  });
  failed_ = Authentication::UserSignedInFailed.Add(*this, [this](const std::string& error) {
    waitsForProvider_ = false;
    // An open RegistrationPopup hears the same signal and shows the error itself.
    if (IsClosing() || Popups::RegistrationPopup::IsAnyOpen()) return;
    OnSignInFailed(error);
    Popups::LoadingPopup::Disable();
  });
}

void SignInFormView::OnDisabled() {
  // From here on a provider's answer no longer reaches this view, so waitsForProvider_ tells
  // whether the loading popup it opened still stands.
  Authentication::UserSignedInSuccessfully.Remove(signedIn_);
  Authentication::UserSignedInFailed.Remove(failed_);
  if (std::exchange(waitsForProvider_, false)) Popups::LoadingPopup::Disable();  // nobody else would
  SubscriptionView::OnDisabled();
}

void SignInFormView::SignInWithProvider() {
  waitsForProvider_ = true;
  Popups::LoadingPopup::Open();
  Authentication::SignIn();
}

void SignInFormView::ShowError(const std::string& text) {
  if (errorMessage) errorMessage->ShowError(text);
}

// --- signing in ---------------------------------------------------------------------------------

void SignInQuillclubView::OnClickSignIn() {
  usingThirdParty = false;
  // Copied, because the fields may change before the answer comes and FailedRegistrationPopup
  // needs what was really tried.
  email_ = emailInput->value, password_ = passwordInputField->value;
  errorMessage->Hide();
  std::string whatIsMissing;
  // Without a callback, WhileLoading just takes its popup down again; the signals bring the
  // result. Input that fails the check is not sent, and gets the same text as a wrong password.
  if (SubscriptionUtils::IsEmailValid(email_) && SubscriptionUtils::IsPasswordValid(password_, whatIsMissing))
    AWSCognitoWrapper::Login(email_, password_, WhileLoading<bool>(*this));
  else ShowWrongEmailOrPassword();
}

void SignInQuillclubView::OnClickSignInWithThirdParty() {
  usingThirdParty = true;
  errorMessage->Hide();
  SignInWithProvider();
}

void SignInQuillclubView::OnSignInFailed(const std::string& error) {
  const auto& texts = SubscriptionLocalizationManager::Texts();
  using Codes = AmazonAWS::Cognito::Response::ErrorCodes;
  // The third-party case comes first, since email_ and password_ may belong to an earlier try.
  // After the next two lines, UserNotConfirmedException is the one error left.
  if (usingThirdParty) return ShowError(texts.sign_in_third_party_failed);
  if (Codes::IsWrongPassword(error)) return ShowWrongEmailOrPassword();
  if (error != Codes::UserNotConfirmedException) return ShowError(texts.could_not_authenticate);
  if (auto* popup = Popups::FailedRegistrationPopup::Open()) popup->SetEmailPassword(email_, password_);
}

void SignInQuillclubView::ShowWrongEmailOrPassword() {
  ShowError(SubscriptionLocalizationManager::Texts().incorrect_email_or_password);
  UI::InputOnFocusUpdate::MarkWrong(passwordInputField);
}

void SignInQuillclubView::OnClickCreateAccount() {
  if (auto* view = CreateQuillClubAccountView::Open()) {
    view->InvokeEventsOnSignIn = InvokeEventsOnCreateAccount;
    // Before Close, while the events that wait for this view can still be handed on.
    if (InvokeEventsOnCreateAccount) MoveEventsToView(*view);
  }
  Close();
}

void SignInQuillclubView::OnClickForgotPassword() { Popups::ForgotPasswordPopup::Open(); }
void SignInQuillclubView::ForgetPassword() {
  errorMessage->Hide();
  passwordInputField->Set("");
  UI::InputOnFocusUpdate::MarkWrong(passwordInputField, false);
}

}  // namespace Quillon::Subscription::Views
