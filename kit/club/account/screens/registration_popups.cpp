/*
 * Handles the sign-in that failed because the account is not confirmed yet. While enabled, a popup
 * listens to UserSignedInFailed; OnFailed hands the unconfirmed error to OnNotConfirmed, which the
 * two kinds answer differently, and shows a general text for the others. SetEmailPassword has to
 * come before a click on either button, since Login and the new letter use what it stored.
 */
#include "kit/club/account/screens/registration_popups.h"

#include "kit/club/account/authentication.h"
#include "kit/club/account/aws_cognito_wrapper.h"
#include "kit/club/account/cognito_manager.h"
#include "kit/club/account/screens/while_loading.h"
#include "kit/club/texts/subscription_localization.h"

namespace Quillon::Subscription::Popups {

using AmazonAWS::Cognito::CognitoManager;
using AmazonAWS::Cognito::Response::Response;
using Localization::SubscriptionLocalizationManager;

REGISTER_COMPONENT(RegistrationPopup)
    .Operation("OnClickContinue", &RegistrationPopup::OnClickContinue)
    .Operation("OnClickResendCode", &RegistrationPopup::OnClickResendCode);
REGISTER_COMPONENT(SuccessfulRegistrationPopup);
REGISTER_COMPONENT(FailedRegistrationPopup);

bool RegistrationPopup::IsAnyOpen() {
  // A closing popup does not count, so SignInFormView shows errors again while it goes.
  return std::ranges::any_of(engine::Scenes::GetAll<RegistrationPopup>(), [](const auto* popup) { return !popup->IsClosing(); });
}

void RegistrationPopup::OnEnabled() {
  SubscriptionPopup::OnEnabled();
  failed_ = Authentication::UserSignedInFailed.Add(*this, [this](const std::string& error) { OnFailed(error); });
}
void RegistrationPopup::OnDisabled() {
  Authentication::UserSignedInFailed.Remove(failed_);
  SubscriptionPopup::OnDisabled();
}

void RegistrationPopup::SetEmailPassword(const std::string& newEmail, const std::string& newPassword) {
  email = newEmail, password = newPassword;
  letter->address = email;
}

void RegistrationPopup::OnClickContinue() {
  errorMessage->Hide();
  AWSCognitoWrapper::Login(email, password, WhileLoading<bool>(*this, [this](bool success) {
                             // A failure shows nothing here; its text comes from OnFailed.
                             if (success) Close();
                           }));
}
void RegistrationPopup::OnClickResendCode() {
  errorMessage->Hide();
  CognitoManager::ResendConfirmationCode(email, WhileLoading<const Response<bool>&>(*this, [this](const Response<bool>& reply) {
                                           if (!reply.Successfull()) errorMessage->ShowError("Something went wrong, please try again");
                                         }));
}

// That the address waits for its owner is one reason of many.
void RegistrationPopup::OnFailed(const std::string& error) {
  if (IsClosing()) return;
  if (error == AmazonAWS::Cognito::Response::ErrorCodes::UserNotConfirmedException) OnNotConfirmed();
  else errorMessage->ShowError(SubscriptionLocalizationManager::Texts().could_not_authenticate);
}
void SuccessfulRegistrationPopup::OnNotConfirmed() {
  // Email and password are handed on before this popup closes; it closes even when the other could
  // not be opened.
  if (auto* popup = FailedRegistrationPopup::Open()) popup->SetEmailPassword(email, password);
  Close();
}
void FailedRegistrationPopup::OnNotConfirmed() {
  // This popup already speaks about the unconfirmed account, so it stays open and says it as an
  // error.
  errorMessage->ShowError(SubscriptionLocalizationManager::Texts().signed_in_failed_popup_header);
}

}  // namespace Quillon::Subscription::Popups
