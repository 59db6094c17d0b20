/*
 * Carries a deletion from the first click to the final message as a chain of callbacks. A passed
 * gate leads to a token, from the password popup for an email account and from Google otherwise,
 * and DeleteWith hands that token to the database connector. DeleteWith and OnDeleted are free
 * functions tied to engine::Program(), so they need nothing from a popup. The loading popup covers
 * the password check and the deletion itself.
 */
#include "kit/club/account/screens/delete_account.h"

#include "kit/club/account/authentication.h"
#include "kit/club/account/authentication_data.h"
#include "kit/club/account/aws_cognito_wrapper.h"
#include "kit/club/account/cognito_manager.h"
#include "kit/club/account/database_connector.h"
#include "kit/club/account/google_sign_in_wrapper.h"
#include "kit/club/account/screens/parental_gate_popup.h"
#include "kit/club/subscription_root.h"
#include "kit/club/texts/subscription_localization.h"
#include "kit/club/ui/overlays/loading_popup.h"
#include "kit/club/ui/overlays/warning_header_popup.h"

namespace Quillon::Subscription::Popups {

using Localization::SubscriptionLocalizationManager;

REGISTER_COMPONENT(DeleteAccountPopup)
    .Operation("OnClickDelete", &DeleteAccountPopup::OnClickDelete)
    .Operation("OnClickCancel", &DeleteAccountPopup::OnClickCancel);
REGISTER_COMPONENT(DeleteAccountPasswordPopup).Operation("OnClickedActivate", &DeleteAccountPasswordPopup::OnClickedActivate);

// The screens that lead here have closed, so each step belongs to the program.

static void OnDeleted(bool success) {
  // Comes before the early return below, so the loading popup goes away even when the club has
  // been closed meanwhile.
  LoadingPopup::Disable();
  const auto& texts = SubscriptionLocalizationManager::Texts();
  // Signing out doesn't depend on the club being open; after a failed deletion the parent stays
  // signed in.
  if (success) Authentication::SignOut(false);
  if (!SubscriptionRoot::IsOpen()) return;  // a child plays by now
  WarningHeaderPopup::Open(success ? texts.delete_account_success : texts.delete_account_failed);
}

static void DeleteWith(const std::string& token) {
  // An empty token means that no proof was given; it ends here, before the loading popup is
  // opened.
  if (token.empty()) return WarningHeaderPopup::Open(SubscriptionLocalizationManager::Texts().delete_account_failed);
  LoadingPopup::Open();
  const DatabaseConnector::Done done(engine::Program(), OnDeleted);
  // The same value that chose where the token came from chooses the call here, so the kind of
  // token and the kind of deletion match.
  if (AuthenticationData::signed_in_using_email().Value()) DatabaseConnector::DeleteEmailPassAccount(token, done);
  else DatabaseConnector::DeleteGoogleAccount(token, done);
}

void DeleteAccountPopup::OnClickDelete() {
  Close();
  SubscriptionParentalGatePopup::Open([](bool passed) {
    if (!passed) return;
    if (AuthenticationData::signed_in_using_email().Value()) DeleteAccountPasswordPopup::Open(DeleteWith);
    else GoogleSignInWrapper::RequestToken({engine::Program(), DeleteWith});
  });
}

void DeleteAccountPasswordPopup::Open(OnToken onTokenReceived) {
  auto* popup = SubscriptionPopup::Open<DeleteAccountPasswordPopup>("DeleteAccountPasswordPopup");
  if (popup) popup->callback_ = std::move(onTokenReceived);
}

void DeleteAccountPasswordPopup::OnClickedActivate() {
  errorMessage->Hide();
  LoadingPopup::Open();
  AWSCognitoWrapper::RequestToken(AuthenticationData::display_email().Value(), passwordInput->value,
                                  {engine::Program(), [popup = engine::Ref(this)](const std::string& token, const std::string& error) {
                                     // If the popup is gone, OnAnswer can't run, so the loading
                                     // popup has to be taken down here.
                                     if (popup) popup->OnAnswer(token, error);
                                     else LoadingPopup::Disable();
                                   }});
}

void DeleteAccountPasswordPopup::OnAnswer(const std::string& token, const std::string& error) {
  if (token.empty()) {
    LoadingPopup::Disable();
    engine::Log::Message("Error While getting token: " + error);
    const auto& texts = SubscriptionLocalizationManager::Texts();
    // A wrong password gets a text of its own; other errors share a general one, and the popup
    // stays open for another try.
    const bool isWrong = AmazonAWS::Cognito::Response::ErrorCodes::IsWrongPassword(error);
    return errorMessage->ShowError(isWrong ? texts.incorrect_email_or_password : texts.could_not_authenticate);
  }
  if (callback_) callback_(token);  // the loading popup stays up for what follows
  Close();
}

}  // namespace Quillon::Subscription::Popups
