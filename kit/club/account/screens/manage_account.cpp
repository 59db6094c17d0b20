/*
 * Runs the account screen and what opens from it. ManageAccountView and ProfileUserIdPopup
 * subscribe to account changes when enabled and unsubscribe when disabled, and each also brings
 * itself up to date by hand on opening. ChangePasswordView works in two requests: the current
 * password buys a token, and the token allows the change. A failure in either one leaves that view
 * open with a message.
 */
#include "kit/club/account/screens/manage_account.h"

#include "kit/club/account/authentication.h"
#include "kit/club/account/authentication_data.h"
#include "kit/club/account/aws_cognito_wrapper.h"
#include "kit/club/account/cognito_manager.h"
#include "kit/club/account/screens/delete_account.h"
#include "kit/club/account/screens/while_loading.h"
#include "kit/club/subscription_utils.h"
#include "kit/club/texts/subscription_localization.h"
#include "kit/club/ui/overlays/toast.h"

namespace Quillon::Subscription {

using Localization::SubscriptionLocalizationManager;

namespace Views {

REGISTER_COMPONENT(ManageAccountView)
    .Operation("OnClickEditDetails", &ManageAccountView::OnClickEditDetails)
    .Operation("OnClickUserId", &ManageAccountView::OnClickUserId)
    .Operation("OnClickDeleteAccount", &ManageAccountView::OnClickDeleteAccount)
    .Operation("OnClickSignOut", &ManageAccountView::OnClickSignOut);
REGISTER_COMPONENT(ChangePasswordView).Operation("OnClickChangePassword", &ChangePasswordView::OnClickChangePassword);

void ManageAccountView::OnEnabled() {
  SubscriptionView::OnEnabled();
  signedIn_ = AuthenticationData::OnSignedInStateChanged().Add(*this, [this](bool on) { OnSignedInStateChanged(on); });
  // Called by hand for the state as it is now; if nobody is signed in, the view closes again at
  // once.
  OnSignedInStateChanged(AuthenticationData::signed_in().Value());
}
void ManageAccountView::OnDisabled() {
  AuthenticationData::OnSignedInStateChanged().Remove(signedIn_);
  SubscriptionView::OnDisabled();
}
void ManageAccountView::OnSignedInStateChanged(bool isSignedIn) {
  engine::SetActive(editDetailsButton, AuthenticationData::signed_in_using_email().Value());
  if (!isSignedIn) Close();
}

void ManageAccountView::OnClickEditDetails() { ChangePasswordView::Open(); }
void ManageAccountView::OnClickUserId() { Popups::ProfileUserIdPopup::Open(); }
void ManageAccountView::OnClickDeleteAccount() { Popups::DeleteAccountPopup::Open(); }
void ManageAccountView::OnClickSignOut() {
  Authentication::SignOut(false);
  // Clicks are shut off before the object goes, so none reaches the buttons of an account that is
  // signed out.
  if (rootCanvasGroup) rootCanvasGroup->interactable = false;
  object().Destroy();  // without a fade: what it shows is no longer true
}

void ChangePasswordView::OnEnabled() {
  SubscriptionView::OnEnabled();
  if (rootCanvas) rootCanvas->order = kOrderAbove;
}

void ChangePasswordView::OnClickChangePassword() {
  errorMessage->Hide();
  // Copies, since the answer comes later and the fields may have been edited by then; the password
  // that was checked is the one that is sent.
  const std::string current = currentPasswordInput->value, password = newPasswordInput->value;
  std::string whatIsMissing;
  if (password != confirmNewPasswordInput->value)
    return errorMessage->ShowError(SubscriptionLocalizationManager::Texts().passwords_do_not_match);
  if (!SubscriptionUtils::IsPasswordValid(password, whatIsMissing)) return errorMessage->ShowError(whatIsMissing);
  Popups::LoadingPopup::Open();
  AWSCognitoWrapper::RequestToken(
      AuthenticationData::display_email().Value(), current,
      {engine::Program(), [view = engine::Ref(this), current, password](const std::string& token, const std::string& error) {
         // With a token and a view, Change takes over and the loading popup stays up for the
         // second request. Each other outcome takes it down below.
         if (!token.empty() && view) return view->Change(token, current, password);
         Popups::LoadingPopup::Disable();
         // There is a token but the view is gone: nothing is changed and nobody is left to tell.
         if (!token.empty()) return;
         engine::Log::Message("Error While getting token: " + error);
         const auto& texts = SubscriptionLocalizationManager::Texts();
         const bool isWrong = AmazonAWS::Cognito::Response::ErrorCodes::IsWrongPassword(error);
         // Only a wrong password is named as such; other errors get the general text.
         if (view) view->errorMessage->ShowError(isWrong ? texts.incorrect_email_or_password : texts.password_change_failed);
       }});
}

// Second half of OnClickChangePassword, reached only with a token that isn't empty. Cognito wants
// the current password again beside the token.
void ChangePasswordView::Change(const std::string& token, const std::string& current, const std::string& password) {
  using Reply = AmazonAWS::Cognito::Response::Response<bool>;
  AmazonAWS::Cognito::CognitoManager::ChangePassword(
      token, current, password, WhileLoading<const Reply&>(*this, [this](const Reply& reply) {
        if (!reply.Successfull()) return errorMessage->ShowError(SubscriptionLocalizationManager::Texts().password_change_failed);
        Popups::ChangesSavedPopup::Open();
        Close();
      }));
}

}  // namespace Views

namespace Popups {

REGISTER_COMPONENT(ChangesSavedPopup);
REGISTER_COMPONENT(ProfileUserIdPopup).Operation("OnClickUserIdCopy", &ProfileUserIdPopup::OnClickUserIdCopy);

void ProfileUserIdPopup::OnEnabled() {
  SubscriptionPopup::OnEnabled();
  // The number can change while the popup is open, so it is drawn again on each change.
  number_ = AuthenticationData::OnPseudoIdChanged().Add(*this, [this](const std::string&) { Refresh(); });
  Refresh();
}
void ProfileUserIdPopup::OnDisabled() {
  AuthenticationData::OnPseudoIdChanged().Remove(number_);
  SubscriptionPopup::OnDisabled();
}
void ProfileUserIdPopup::Refresh() {
  if (!userIdText) return;
  const std::string& number = AuthenticationData::pseudo_id().Value();
  // The text is hidden unless there is a number and somebody is signed in; a number alone isn't
  // enough.
  userIdText->object().SetActive(!number.empty() && AuthenticationData::signed_in().Value());
  userIdText->Set(number);
}
void ProfileUserIdPopup::OnClickUserIdCopy() {
  // Copies the stored number and not the text on the screen, so it works without userIdText, too.
  engine::Platform::SetClipboard(AuthenticationData::pseudo_id().Value());
  UI::ToastSystem::Show("User ID copied!");
}

}  // namespace Popups
}  // namespace Quillon::Subscription
