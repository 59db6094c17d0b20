/*
 * Runs the form in which a player creates an account with an address and a password. A click
 * clears the old message, checks the fields and the terms, and only then signs up. The answer
 * either shows an error or opens a popup that is given the address and password. A player who has
 * an account already is taken to the sign-in view, which can take over this view's events.
 */
#include "kit/club/account/screens/create_account_view.h"

#include "kit/club/account/cognito_manager.h"
#include "kit/club/account/screens/registration_popups.h"
#include "kit/club/account/screens/while_loading.h"
#include "kit/club/subscription_utils.h"
#include "kit/club/texts/subscription_localization.h"
#include "kit/club/ui/effects/pulse_effect.h"
#include "kit/club/ui/widgets/input_on_focus_update.h"

namespace Quillon::Subscription::Views {

namespace Cognito = AmazonAWS::Cognito;
using Localization::SubscriptionLocalizationManager;

REGISTER_COMPONENT(CreateQuillClubAccountView)
    .Operation("OnClickCreateAccountButton", &CreateQuillClubAccountView::OnClickCreateAccountButton)
    .Operation("OnClickLoginWithThirdPartyButton", &CreateQuillClubAccountView::OnClickLoginWithThirdPartyButton)
    .Operation("OnClickSignIn", &CreateQuillClubAccountView::OnClickSignIn);

// The base comes first here and last in OnDisabled, so the handler lives only while the base is
// enabled. Switching the toggle on clears the override, and the graphic shows its own sprite
// again.
void CreateQuillClubAccountView::OnEnabled() {
  SignInFormView::OnEnabled();
  termsChanged_ = termsAndConditionsToggle->onChanged.Add(*this, [this](bool on) {
    if (termsGraphic) termsGraphic->overrideSprite = on ? engine::Asset<engine::Sprite>() : termsMissing;
  });
}
void CreateQuillClubAccountView::OnDisabled() {
  if (termsAndConditionsToggle) termsAndConditionsToggle->onChanged.Remove(termsChanged_);
  SignInFormView::OnDisabled();
}

// Collects the faults in one go, one per line, and marks their fields. Passwords that differ are
// reported without checking the rules for a valid one, so a bad address and two different
// passwords give two lines. Empty means no faults.
std::string CreateQuillClubAccountView::FindFaults() {
  const auto& texts = SubscriptionLocalizationManager::Texts();
  const std::string& password = passwordInputField->value;
  std::string faults, whatIsMissing;
  const auto add = [&faults](const std::string& text, const engine::Ref<engine::InputField>& field) {
    faults += text + "\n";
    UI::InputOnFocusUpdate::MarkWrong(field);
  };
  if (!SubscriptionUtils::IsEmailValid(emailInput->value)) add(texts.email_is_not_valid, emailInput);
  if (password != confirmPasswordInputField->value) add(texts.passwords_do_not_match, confirmPasswordInputField);
  else if (!SubscriptionUtils::IsPasswordValid(password, whatIsMissing)) add(whatIsMissing, passwordInputField);
  return faults;
}

void CreateQuillClubAccountView::OnClickCreateAccountButton() {
  errorMessage->Hide();
  // Runs before the terms are looked at, so wrong fields are marked even when the terms are
  // missing as well.
  const std::string faults = FindFaults();
  if (!termsAndConditionsToggle->on) ShakeTerms(), ShowError(faults);
  else if (!faults.empty()) ShowError(faults);
  else SignUp();
}

void CreateQuillClubAccountView::ShakeTerms() {
  if (!termsGraphic) return;
  // The toggle's handler runs only on a change, so a toggle never touched needs the sprite set
  // here.
  termsGraphic->overrideSprite = termsMissing;
  if (auto* pulse = termsGraphic->Get<UI::PulseEffect>()) pulse->DoPulseEffect();
}

void CreateQuillClubAccountView::SignUp() {
  // Copies, because the fields may be edited before the answer comes, and the popup needs what was
  // sent.
  const std::string email = emailInput->value, password = passwordInputField->value;
  using Reply = Cognito::Response::Response<Cognito::Response::SignUpResponse>;
  Cognito::CognitoManager::SignUp(email, password, promotionsConsentToggle->on, newsletterConsentToggle->on,
                                  WhileLoading<const Reply&>(*this, [this, email, password](const Reply& reply) {
                                    const auto& texts = SubscriptionLocalizationManager::Texts();
                                    if (!reply.Successfull()) {
                                      // Only a taken address gets a text of its own; other
                                      // failures, an unreadable answer among them, share the
                                      // general one.
                                      const bool isKnown = reply.error == Cognito::Response::ErrorCodes::UsernameExistsException;
                                      return ShowError(isKnown ? texts.email_already_exists : texts.create_account_failed);
                                    }
                                    if (auto* popup = Popups::SuccessfulRegistrationPopup::Open()) popup->SetEmailPassword(email, password);
                                  }));
}

void CreateQuillClubAccountView::OnSignInFailed(const std::string&) {
  ShowError(SubscriptionLocalizationManager::Texts().sign_in_third_party_failed);
}

void CreateQuillClubAccountView::OnClickSignIn() {
  if (auto* view = SignInQuillclubView::Open()) {
    // Flag and events are handed over before Close, while this view still has them.
    view->InvokeEventsOnCreateAccount = InvokeEventsOnSignIn;
    if (InvokeEventsOnSignIn) MoveEventsToView(*view);
  }
  Close();
}

}  // namespace Quillon::Subscription::Views
