// Accounts: signing in, making one, managing it, and the gate before all that.
#include <unistd.h>

#include "gallery/gallery.h"
#include "kit/club/account/authentication_config.h"
#include "kit/club/account/authentication_data.h"
#include "kit/club/account/screens/create_account_view.h"
#include "kit/club/account/screens/delete_account.h"
#include "kit/club/account/screens/forgotten_password.h"
#include "kit/club/account/screens/letters.h"
#include "kit/club/account/screens/manage_account.h"
#include "kit/club/account/screens/parental_gate_popup.h"
#include "kit/club/account/screens/registration_popups.h"
#include "kit/club/account/screens/sign_in_buttons.h"
#include "kit/club/subscription_root.h"

using namespace Quillon::Subscription;

// Writes the account values straight into AuthenticationData, with no request to a server. With
// false the address and the id become empty strings and both flags turn off, so calling it also
// clears a member whom an earlier screen signed in. signed_in comes last, when the address and the
// id are already in place.
static void SignIn(bool on) {
  AuthenticationData::display_email().SetValue(on ? "robin@example.org" : "");
  AuthenticationData::pseudo_id().SetValue(on ? "8f14e45f-ceea-467f" : "");
  AuthenticationData::signed_in_using_email().SetValue(on);
  AuthenticationData::signed_in().SetValue(on);
}

// The popup is fetched from the active scene in order to press its buttons: 1, then 9, so the
// picture shows the gate after input and not untouched. The callback ignores the result, as no
// picture depends on it.
GALLERY("gate", [](engine::Driver&) {
  Popups::SubscriptionParentalGatePopup::Open([](bool) {});
  auto* gate = engine::Scenes::Active().Get<Popups::SubscriptionParentalGatePopup>();
  for (const int digit : {1, 9}) gate->NumberButtonClicked(digit);
});
// Fills both fields before the press, so the picture shows how the view answers a sign-in and not
// the blank form.
GALLERY("sign-in", [](engine::Driver&) {
  auto* view = Views::SignInQuillclubView::Open();
  view->emailInput->Set("robin@example.org");
  view->passwordInputField->Set("secret1");
  view->OnClickSignIn();
});
// The address has no @ and the other fields stay untouched, so the press shows how the form
// answers poor input.
GALLERY("create-account", [](engine::Driver&) {
  auto* view = Views::CreateQuillClubAccountView::Open();
  view->emailInput->Set("robin at example.org");
  view->OnClickCreateAccountButton();
});
GALLERY("successful-registration", [](engine::Driver&) { Popups::SuccessfulRegistrationPopup::Open(); });
GALLERY("failed-registration", [](engine::Driver&) { Popups::FailedRegistrationPopup::Open(); });
GALLERY("suggest-sign-in", [](engine::Driver&) { Popups::SuggestSignInPopup::Open(); });
GALLERY("forgot-password", [](engine::Driver&) { Popups::ForgotPasswordPopup::Open(); });
GALLERY("reset-password", [](engine::Driver&) {
  auto* popup = Popups::ResetPasswordPopup::Open("robin@example.org");
  popup->codeInput->Set("1234");  // and no password: nothing can miss more
  popup->OnClickResetPassword();
});
// The comma runs SignIn first, so the view finds an address and an id when it opens. This entry
// does not sign out afterwards: a screen that depends on the state must set it itself, as
// OpenProfile does.
GALLERY("manage-account", [](engine::Driver&) { SignIn(true), Views::ManageAccountView::Open(); });
GALLERY("change-password", [](engine::Driver&) { Views::ChangePasswordView::Open()->OnClickChangePassword(); });
GALLERY("changes-saved", [](engine::Driver&) { Popups::ChangesSavedPopup::Open(); });
GALLERY("user-id", [](engine::Driver&) { SignIn(true), Popups::ProfileUserIdPopup::Open(); });
GALLERY("delete-account", [](engine::Driver&) { Popups::DeleteAccountPopup::Open(); });
GALLERY("delete-password", [](engine::Driver&) { Popups::DeleteAccountPasswordPopup::Open([](const std::string&) {}); });
GALLERY("feedback", [](engine::Driver&) { Popups::FeedbackEmailPopup::Open(); });
GALLERY("feedback-confirmed", [](engine::Driver&) { Popups::FeedbackEmailConfirmedPopup::Open(); });
GALLERY("consent", [](engine::Driver&) { Popups::EmailConsentPopup::Open(); });
// Sets the account state before the page is built, then answers the parental gate in advance: the
// handler calls its continuation with true at once, so no sum stands between the opening and the
// picture. Both must happen before Open.
static void OpenProfile(bool isMember) {
  SignIn(isMember);
  SubscriptionRoot::OpenParentalGate.Answer(engine::Program(), [](const auto& then) { then(true); });
  SubscriptionRoot::Open(ContentTabType::Profile, SubscriptionButtonPlacement::none, "");
}
GALLERY("profile", [](engine::Driver&) { OpenProfile(false); });
// Frames have to pass between opening the page and the tap, which looks for its target by the
// written label.
GALLERY("profile-member", [](engine::Driver& play) {
  OpenProfile(true);
  play.Wait(0.5f);
  play.Tap("Question");
});

// --- without a connection -------------------------------------------------------------------------

static void AskNobody(engine::Driver& play, const std::function<void()>& ask) {
  // Takes the old address out and puts one of this machine in its place in a single step. Nothing
  // is expected to listen there, so the request fails without leaving the computer.
  const std::string there = std::exchange(Quillon::AuthenticationConfig::db_connector_aws_authentication, "http://127.0.0.1:9/");
  ask();
  // Frames alone would be over too soon: 100 pauses of 5 ms give the request at least half a
  // second of real time.
  for (int i = 0; i < 100; ++i) play.Frames(1), usleep(5000);  // the answer takes real time
  // Put back only after the wait, so that the screens that follow find the usual address again.
  Quillon::AuthenticationConfig::db_connector_aws_authentication = there;
}
static void SetAccount(Popups::RegistrationPopup* popup) { popup->SetEmailPassword("robin@example.org", "Secret12"); }

GALLERY("offline-sign-in", [](engine::Driver& play) {
  auto* view = Views::SignInQuillclubView::Open();
  view->emailInput->Set("robin@example.org");
  view->passwordInputField->Set("Secret12");
  AskNobody(play, [&] { view->OnClickSignIn(); });
});
// Unlike "create-account", this one fills every field, repeats the same password and accepts the
// terms, so that the form has no reason to stop before it asks the server.
GALLERY("offline-create-account", [](engine::Driver& play) {
  auto* view = Views::CreateQuillClubAccountView::Open();
  view->emailInput->Set("robin@example.org");
  view->passwordInputField->Set("Secret12");
  view->confirmPasswordInputField->Set("Secret12");
  view->termsAndConditionsToggle->Set(true);
  AskNobody(play, [&] { view->OnClickCreateAccountButton(); });
});
// The popup is opened directly and not by a finished registration, so it must be handed an account
// before Continue is pressed.
GALLERY("offline-registration", [](engine::Driver& play) {
  auto* popup = Popups::SuccessfulRegistrationPopup::Open();
  SetAccount(popup);
  AskNobody(play, [&] { popup->OnClickContinue(); });
});
GALLERY("offline-forgot-password", [](engine::Driver& play) {
  auto* popup = Popups::ForgotPasswordPopup::Open();
  popup->emailAdress->Set("robin@example.org");
  AskNobody(play, [&] { popup->OnClickSubmit(); });
});
