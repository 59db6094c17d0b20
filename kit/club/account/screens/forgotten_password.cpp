/*
 * Resets a password in two requests to Cognito. ForgotPasswordPopup has a code sent and, once that
 * has succeeded, opens ResetPasswordPopup with the same address, which sends the code back with
 * the new password. Both wait through WhileLoading, and after a refusal both stay open for another
 * try.
 */
#include "kit/club/account/screens/forgotten_password.h"

#include "kit/club/account/cognito_manager.h"
#include "kit/club/account/screens/manage_account.h"
#include "kit/club/account/screens/sign_in_view.h"
#include "kit/club/account/screens/while_loading.h"
#include "kit/club/subscription_utils.h"
#include "kit/club/texts/subscription_localization.h"

namespace Quillon::Subscription::Popups {

using AmazonAWS::Cognito::CognitoManager;
using AmazonAWS::Cognito::Response::Response;
using Localization::SubscriptionLocalizationManager;

REGISTER_COMPONENT(ForgotPasswordPopup).Operation("OnClickSubmit", &ForgotPasswordPopup::OnClickSubmit);
REGISTER_COMPONENT(ResetPasswordPopup).Operation("OnClickResetPassword", &ResetPasswordPopup::OnClickResetPassword);

// The service's own words go to the log; the parent reads a general sentence.
static void ShowRefusal(UI::ErrorMessage* errorMessage, const std::string& error) {
  engine::Log::Message("Request failed with exception: " + error);
  if (errorMessage) errorMessage->ShowError("Something went wrong, please try again");
}

void ForgotPasswordPopup::OnClickSubmit() {
  errorMessage->Hide();
  // A copy, because the field can change while the request runs and the next popup needs the
  // address that the code was sent to.
  const std::string email = emailAdress->value;
  CognitoManager::ForgotPassword(email, WhileLoading<const Response<bool>&>(*this, [this, email](const Response<bool>& reply) {
                                   if (!reply.Successfull()) return ShowRefusal(errorMessage.get(), reply.error);
                                   ResetPasswordPopup::Open(email);
                                   Close();
                                 }));
}

ResetPasswordPopup* ResetPasswordPopup::Open(const std::string& email) {
  auto* popup = SubscriptionPopup::Open<ResetPasswordPopup>("ResetPasswordPopup");
  if (popup) popup->SetEmail(email);
  return popup;
}

void ResetPasswordPopup::SetEmail(const std::string& email) {
  // The address is kept twice: email_ goes into the request, the letter button looks for mail with
  // its own.
  letter->address = email_ = email;
  const std::string& description = SubscriptionLocalizationManager::Texts().reset_password_popup_description;
  // Escapes are resolved before the address is put in, so the address itself is shown exactly as
  // it was typed.
  if (descriptionText) descriptionText->Set(engine::Replace(Localization::WithoutEscapes(description), "{email}", email));
}

void ResetPasswordPopup::OnClickResetPassword() {
  errorMessage->Hide();
  const std::string& password = newPasswordInput->value;
  std::string whatIsMissing;
  // Both checks are made before anything is sent; the second one supplies the text that says what
  // the password lacks.
  if (password != newPasswordConfirmInput->value)
    return errorMessage->ShowError(SubscriptionLocalizationManager::Texts().passwords_do_not_match);
  if (!SubscriptionUtils::IsPasswordValid(password, whatIsMissing)) return errorMessage->ShowError(whatIsMissing);
  CognitoManager::ConfirmForgotPassword(email_, password, codeInput->value,
                                        WhileLoading<const Response<bool>&>(*this, [this](const Response<bool>& reply) {
                                          if (!reply.Successfull()) return ShowRefusal(errorMessage.get(), reply.error);
                                          // The old password no longer works, so each sign-in view
                                          // in the scenes is told to drop it, and not only the
                                          // topmost.
                                          for (auto* below : engine::Scenes::GetAll<Views::SignInQuillclubView>()) below->ForgetPassword();
                                          ChangesSavedPopup::Open();
                                          Close();
                                        }));
}

}  // namespace Quillon::Subscription::Popups
