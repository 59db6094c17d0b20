/*
 * Keeps the state of the club account and leads it from start to sign-out. When the club's record
 * has come from its server, a routine waits for the stored values, delivers a consent that is
 * still unsent and asks the account server whether the account is still there. Providers report
 * through the callbacks, which write AuthenticationData, tell Singular whose device it is and
 * raise the events for screens. Provider, token and device id are static, shared by all of these
 * steps and emptied at Stop.
 */
#include "kit/club/account/authentication.h"

#include "engine/base/stages.h"
#include "kit/analytics/singular_wrapper.h"
#include "kit/club/account/authentication_data.h"
#include "kit/club/account/database_connector.h"
#include "kit/club/account/google_sign_in_wrapper.h"
#include "kit/club/data/subscription_data_config.h"
#include "kit/core/quill_tools.h"
#include "kit/core/subscription_facade.h"

namespace Quillon {

using Providers = Authentication::AuthenticationProviders;
using Milestones = Subscription::SubscriptionFirebaseAnalytics;
using Subscription::SubscriptionDataConfig;

REGISTER_COMPONENT(Authentication);

void Authentication::OnCreated() {
  if (instance) return object().Destroy();
  instance = this;
  object().KeepAcrossScenes();
  // Listens before asking, so that an answer given at once isn't missed. An empty id is ignored
  // and leaves device_id as it was.
  QuillTools::onReceivedDeviceAppSetId.Add(*this, [](const std::string& id) {
    if (!id.empty()) device_id = id;
  });
  QuillTools::RequestDeviceId();
  SubscriptionDataConfig::onLoadedFromServer.Add(*this, [] {
    // Comes first because the silent sign-in goes through SignOut, which calls this wrapper.
    GoogleSignInWrapper::Init();
    SignInSilently();
  });
}

void Authentication::SignIn() { GoogleSignInWrapper::SignIn(); }

// Both are needed, as the flag alone doesn't say which account to ask about. The log tells only
// whether there is an id, not the id itself.
bool Authentication::IsAllDataSet() {
  const bool isSignedIn = AuthenticationData::signed_in().Value(), hasId = !AuthenticationData::pseudo_id().Value().empty();
  engine::Log::Message(engine::Format("Signed in: {0}, has a pseudo id: {1}", isSignedIn ? "True" : "False", hasId ? "True" : "False"));
  return isSignedIn && hasId;
}

// --- a stored account ---------------------------------------------------------------------------

void Authentication::SignInSilently() {
  if (instance) instance->StartRoutine(instance->RefreshStoredAccount());
}

// What the phone has kept decides whether there is an account, so it is asked first; without its answer nothing is decided. A consent that
// never reached the server goes there before the server's own values are taken.
engine::Routine Authentication::RefreshStoredAccount() {
  const engine::Awaiting awaiting;
  co_await engine::Until(&AuthenticationData::IsSettled);
  if (!IsAllDataSet()) {
    // Also clears what is half stored, such as a signed-in flag without an id.
    SignOut(false);
    co_return;
  }
  UpdateAuthenticationProvider();
  // With true, only the provider's session ends; the stored account, its id and the token stay.
  SignOut(true);
  // A copy, because Value() returns a reference to the cache, which would change along with the
  // account and make the comparison below always true. It is compared after the consent is sent
  // and again when the reply comes, so an answer about the old account can't overwrite a new one.
  const std::string asked = AuthenticationData::pseudo_id().Value();
  const auto isStillHere = [asked] { return AuthenticationData::pseudo_id().Value() == asked; };  // or somebody else has signed in
  // Shared, so that the callback can still write to it if the routine has ended by then.
  const auto isSent = std::make_shared<bool>(false);
  // The callback ignores whether sending succeeded: a failure must end the wait too.
  // OnSilentSignIn looks for an unsent consent later.
  DatabaseConnector::SendUnsentConsent({*this, [isSent](bool) { *isSent = true; }});
  const auto isConsentSent = [isSent] { return *isSent; };
  co_await engine::Until(isConsentSent);
  if (!isStillHere()) co_return;
  const auto take = [isStillHere](const std::optional<SilentSignInData>& reply) {
    if (isStillHere()) OnSilentSignIn(reply);
  };
  DatabaseConnector::SignInSilently({*this, take});
}

// Has three outcomes: an account that can't log in is forgotten; without a reply the stored
// account stays but the provider becomes NONE; otherwise the server's values are taken over.
void Authentication::OnSilentSignIn(const std::optional<SilentSignInData>& reply) {
  if (reply) reply->print();
  if (reply && !*reply->canLogin) return SignOut(false);
  if (!reply || !AuthenticationData::signed_in().Value()) return void(authentication_provider = Providers::NONE);
  SingularWrapper::SetCustomUserId(AuthenticationData::pseudo_id().Value());
  UpdateAuthenticationProvider();
  AuthenticationData::anonymous_user().SetValue(reply->anonymousUser);
  AuthenticationData::email_added().SetValue(reply->emailAdded);
  // A consent that is still unsent is newer than the server's, so the two values below must not
  // replace it.
  if (DatabaseConnector::HasUnsentConsent()) return;
  AuthenticationData::promotions_consent().SetValue(reply->promotionsConsent);
  AuthenticationData::newsletter_consent().SetValue(reply->newsletterConsent);
}

void Authentication::SignOut(bool called_from_init) {
  if (!called_from_init) {
    SingularWrapper::UnsetCustomUserId();
    DatabaseConnector::ForgetUnsentConsent();
    // Each value that changes tells its listeners at once, while the provider and the token are
    // still the old ones.
    AuthenticationData::Clear();
    authentication_provider = Providers::NONE;
    access_token.clear();
  }
  GoogleSignInWrapper::SignOut();
}

// --- what providers tell ------------------------------------------------------------------------

void Authentication::SignedInSuccessfullyCallback(const std::string& message, const UserData& data, const std::string& email) {
  Milestones::TrackedEvent("sign_in_success");
  UpdateAuthenticationProvider();
  data.print();
  SingularWrapper::SetCustomUserId(data.pseudoId);
  // A waiting consent was given before this sign-in; left in place, it would keep the next silent
  // sign-in from taking the server's consents.
  DatabaseConnector::ForgetUnsentConsent();
  AuthenticationData::pseudo_id().SetValue(data.pseudoId);
  AuthenticationData::anonymous_user().SetValue(data.anonymousUser);
  AuthenticationData::email_added().SetValue(data.emailAdded);
  AuthenticationData::promotions_consent().SetValue(data.promotionsConsent);
  AuthenticationData::newsletter_consent().SetValue(data.newsletterConsent);
  AuthenticationData::display_email().SetValue(email);
  // Only a provider that passes an address counts as email sign-in; the default "" gives false.
  AuthenticationData::signed_in_using_email().SetValue(!email.empty());
  // Set last, because listeners run at once and should find the other values filled in.
  AuthenticationData::signed_in().SetValue(true);
  UserSignedInSuccessfully(message, data);
}

void Authentication::SignedInFailedCallback(Providers provider, const std::string& message) {
  // Failures of other kinds, such as LOCAL_GOOGLE_PLAY, change nothing and raise no event.
  if (provider != Providers::GOOGLE && provider != Providers::APPLE && provider != Providers::AMAZON && provider != Providers::EMAIL_PASS)
    return;
  Milestones::TrackedEvent("sign_in_failed");
  authentication_provider = Providers::NONE;
  UserSignedInFailed(message);
  engine::Log::Message(message);
}
// Only drops the user id at Singular and tells the listeners; forgetting the stored account is the
// work of SignOut(false).
void Authentication::SignedOutSuccessfullyCallback(const std::string& message) {
  SingularWrapper::UnsetCustomUserId();
  UserSignedOutSuccessfully(message);
}
void Authentication::SignedOutFailedCallback(const std::string& message) { UserSignedOutFailed(message); }

AT_MOMENT(Stop, [] {
  Authentication::authentication_provider = Providers::NONE;
  Authentication::access_token.clear();
  Authentication::device_id.reset();
});

}  // namespace Quillon
