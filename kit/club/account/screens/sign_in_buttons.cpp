/*
 * Offers the ways to sign in and keeps what the screens say about the account up to date. The
 * components that listen to AuthenticationData read its current values in Refresh instead of the
 * signal's argument, so one Refresh serves several signals. ManageAccountButton and
 * DisplayNameContent listen while enabled; SignInGroup listens from its creation on. SignInButton
 * and SuggestSignInPopup share the way through the parental gate.
 */
#include "kit/club/account/screens/sign_in_buttons.h"

#include "kit/club/account/authentication_data.h"
#include "kit/club/account/google_sign_in_wrapper.h"
#include "kit/club/account/screens/manage_account.h"
#include "kit/club/account/screens/parental_gate_popup.h"
#include "kit/club/account/screens/sign_in_view.h"
#include "kit/club/texts/subscription_localization.h"
#include "kit/club/ui/conditions.h"

namespace Quillon::Subscription {

using Localization::SubscriptionLocalizationManager;

static void SignInBehindGate() {
  Popups::SubscriptionParentalGatePopup::Open([](bool passed) {
    if (passed) Views::SignInQuillclubView::Open();
  });
}

namespace UI {

REGISTER_COMPONENT(SignInButton).Operation("OnClick", &SignInButton::OnClick);
REGISTER_COMPONENT(SignInGroup);
REGISTER_COMPONENT(ManageAccountButton).Operation("OnClick", &ManageAccountButton::OnClick);
REGISTER_COMPONENT(DisplayNameContent);

void SignInButton::OnClick() { SignInBehindGate(); }

void SignInGroup::OnCreated() {
  AuthenticationData::OnSignedInStateChanged().Add(*this, [this](bool) { Refresh(); });
  AuthenticationData::OnAnonymousUserValueChanged().Add(*this, [this](bool) { Refresh(); });
}
void SignInGroup::Refresh() {
  // An anonymous user counts as having no account: signed in and anonymous shows the group, signed
  // in and not anonymous hides it.
  object().SetActive(!AuthenticationData::signed_in().Value() || AuthenticationData::anonymous_user().Value());
}

void ManageAccountButton::OnEnabled() {
  listening_ = AuthenticationData::OnSignedInStateChanged().Add(*this, [this](bool) { Refresh(); });
  // Changes made while it was disabled were not heard, so the text is set anew.
  Refresh();
}
void ManageAccountButton::OnDisabled() { AuthenticationData::OnSignedInStateChanged().Remove(listening_); }

void ManageAccountButton::Refresh() {
  const auto& texts = SubscriptionLocalizationManager::Texts();
  const bool isSignedIn = AuthenticationData::signed_in().Value();
  if (buttonText) buttonText->Set(isSignedIn ? texts.profile_tab_manage_account_button : texts.profile_tab_sign_in_button);
}
void ManageAccountButton::OnClick() {
  if (AuthenticationData::signed_in().Value()) Views::ManageAccountView::Open();
  else Views::SignInQuillclubView::Open();
}

void DisplayNameContent::OnEnabled() {
  signedIn_ = AuthenticationData::OnSignedInStateChanged().Add(*this, [this](bool) { Refresh(); });
  anonymous_ = AuthenticationData::OnAnonymousUserValueChanged().Add(*this, [this](bool) { Refresh(); });
  address_ = AuthenticationData::OnEmailAddressChanged().Add(*this, [this](const std::string&) { Refresh(); });
  Refresh();
}
void DisplayNameContent::OnDisabled() {
  AuthenticationData::OnSignedInStateChanged().Remove(signedIn_);
  AuthenticationData::OnAnonymousUserValueChanged().Remove(anonymous_);
  AuthenticationData::OnEmailAddressChanged().Remove(address_);
}

void DisplayNameContent::Refresh() {
  const std::string& address = AuthenticationData::display_email().Value();
  // An address alone is not enough: whoever is not signed in is a guest. The name is not empty
  // either way, so there is a first letter to cut out.
  const std::string name = address.empty() || !AuthenticationData::signed_in().Value() ? "Guest Account" : address;
  if (emailText) emailText->Set(name);
  // UTF-8 follow-up bytes look like 10xxxxxx and belong to the letter before them. "é" is C3 A9:
  // A9 & C0 gives 80, so letter becomes 2 and substr does not cut it in half.
  std::size_t letter = 1;  // its bytes
  while (letter < name.size() && (name[letter] & 0xC0) == 0x80) ++letter;
  if (imageLetterText) imageLetterText->Set(engine::ToUpper(name.substr(0, letter)));
}

}  // namespace UI

namespace Popups {

REGISTER_COMPONENT(SuggestSignInPopup).Operation("SignInButtonClicked", &SuggestSignInPopup::SignInButtonClicked);
REGISTER_COMPONENT(SignInWithThirdPartyButton);

void SuggestSignInPopup::SignInButtonClicked() {
  Close();
  SignInBehindGate();
}

void SignInWithThirdPartyButton::OnEnabled() {
  const bool isAndroid = UI::IsAndroidCondition::GetValue(), isIOS = UI::IsIOSCondition::GetValue();
  // Android goes before iOS and both before Amazon, so at most one button shows. On Android
  // without GoogleSignInWrapper available, none does.
  engine::SetActive(googleSignInButton, isAndroid && GoogleSignInWrapper::IsAvailable());
  engine::SetActive(appleSignInButton, !isAndroid && isIOS);
  engine::SetActive(amazonSignInButton, !isAndroid && !isIOS && UI::IsAmazonCondition::GetValue());
}

}  // namespace Popups
}  // namespace Quillon::Subscription
