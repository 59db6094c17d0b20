/*
 * Sends requests to the account server in the name of this device and its account, one at a time
 * for each address. Ask wraps a form so that it is filled in late, PostRequest starts a routine
 * for it, and SendInTurn waits for its turn and for the device, sends, and tells the result. The
 * lines are shared by all requests and keyed by address, so different addresses do not hold each
 * other up.
 */
#include "kit/club/account/database_connector.h"

#include <deque>
#include <map>

#include "engine/base/stages.h"
#include "kit/club/account/authentication.h"
#include "kit/club/account/authentication_config.h"
#include "kit/club/account/authentication_data.h"
#include "kit/core/app_config.h"
#include "kit/core/saved_data.h"

namespace Quillon {

using Subscription::Request;
using Config = AuthenticationConfig;

// --- one after the other ------------------------------------------------------------------------

namespace {

// Who waits for an address; the first one's request is under way.
struct Line {
  std::deque<int> tickets;
  engine::Signal<bool> isBusy;
};
std::map<std::string, Line> lines;
int lastTicket = 0;
AT_MOMENT(Stop, [] { lines.clear(); });

// Forms rely on this: they follow info, settings or device_id without a check, so they may be
// built only once it holds.
bool IsDeviceKnown() { return AppConfig::info && !AppConfig::info->country.empty() && AppConfig::settings && Authentication::device_id; }

// isThere tells a failed answer from none yet. When nothing was sent, the defaults stay and count
// as a failure with no body.
struct Outcome {
  bool isThere = false, success = false;
  std::string body;
};

// Whatever it waits for, its turn, the device or the answer: in the end it took no longer than the one request would.
engine::Routine SendInTurn(std::string address, std::function<DatabaseConnector::Fields()> form, Request::Answer then) {
  const engine::Awaiting awaiting;
  // One limit covers all the waiting. Called at 100 with longest at 15, latest is 115; if turn and
  // device come at 105, the request itself gets 10 seconds.
  const double latest = engine::Time::Unscaled() + Request::longest;
  const int ticket = ++lastTicket;
  const auto outcome = std::make_shared<Outcome>();
  lines[address].tickets.push_back(ticket);

  const auto isMyTurn = [&address, ticket, latest] {
    return lines[address].tickets.front() == ticket || engine::Time::Unscaled() >= latest;
  };
  if (!isMyTurn()) co_await engine::Until(isMyTurn);
  // Asked again, because the wait also ends when time runs out. A ticket that is still behind
  // others then sends nothing and reports a failure.
  const bool isFirst = lines[address].tickets.front() == ticket;
  if (isFirst) {
    lines[address].isBusy(true);
    const auto isReady = [latest] { return IsDeviceKnown() || engine::Time::Unscaled() >= latest; };
    if (!isReady()) co_await engine::Until(isReady);
    if (IsDeviceKnown()) {
      const auto take = [outcome](bool success, const std::string& body) { *outcome = {true, success, body}; };
      // form() runs only here, so it sees the country and the account as they are now, not as they
      // were at the call.
      Request::Post(address, form(), {engine::Program(), take}, static_cast<float>(latest - engine::Time::Unscaled()));
      const auto isAnswered = [outcome] { return outcome->isThere; };
      // Post may answer before it returns, for instance when the address leads nowhere, so look
      // first and wait only if needed.
      if (!isAnswered()) co_await engine::Until(isAnswered);
    }
  }
  // Leave the line before telling the caller: if `then` asks the same address again, the new
  // ticket must not queue behind this one.
  std::erase(lines[address].tickets, ticket);
  if (isFirst) lines[address].isBusy(false);
  then(outcome->success, outcome->body);
}

}  // namespace

void DatabaseConnector::PostRequest(const std::string& address, std::function<Fields()> form, const Request::Answer& then) {
  if (address.empty()) return then(false, "");
  engine::Routines::Start(engine::Program(), SendInTurn(address, std::move(form), then));
}

// Call it only once info and settings are there, as PostRequest sees to for its forms. The device
// goes out under two names. publicKey and pseudoId are added just for LOCAL_GOOGLE_PLAY, and only
// as a pair.
DatabaseConnector::Fields DatabaseConnector::AddAuthenticationParams(Fields form) {
  const std::string device = Authentication::device_id.value_or("");
  const auto provider = Authentication::authentication_provider;
  form.insert(form.end(), {{"device_id_singular", device},
                           {"deviceId", device},
                           {"auth_provider", std::to_string(static_cast<int>(provider))},
                           {"country", AppConfig::info->country},
                           {"platform", AppConfig::platform_name}});
  const std::string &publicKey = AppConfig::settings->app_key, &pseudoId = AuthenticationData::pseudo_id().Value();
  if (provider != Authentication::AuthenticationProviders::LOCAL_GOOGLE_PLAY || publicKey.empty() || pseudoId.empty()) return form;
  form.insert(form.end(), {{"publicKey", publicKey}, {"pseudoId", pseudoId}});
  return form;
}

// --- what it asks -------------------------------------------------------------------------------

namespace {

const char* Digit(bool on) { return on ? "1" : "0"; }

// It speaks for the stored account, also when a sign-in has failed meanwhile: a request that names no account could be told that there is
// none, or taken for a guest's.
void Ask(const std::string& address, const DatabaseConnector::Fields& form, const Request::Answer& then) {
  const auto fill = [form] {
    // Has to run before AddAuthenticationParams, which reads the provider this call may change.
    if (AuthenticationData::signed_in().Value()) Authentication::UpdateAuthenticationProvider();
    return DatabaseConnector::AddAuthenticationParams(form);
  };
  DatabaseConnector::PostRequest(address, fill, then);
}
// For answers whose status says it all.
Request::Answer Tell(const DatabaseConnector::Done& then) {
  return {engine::Program(), [then](bool success, const std::string&) { then(success); }};
}
// A success without successfullyDeleted counts as deleted. After a failure or an explicit false, a
// silent sign-in decides: canLogin false means deleted; canLogin true, or no answer, means not.
Request::Answer TellIfDeleted(const DatabaseConnector::Done& then) {
  return {engine::Program(), [then](bool success, const std::string& body) {
            DeleteUserData reply;
            engine::FromJsonText(body, reply);
            reply.print();
            if (success && reply.successfullyDeleted.value_or(true)) return then(true);
            // Only the answer may have been lost: whether the account is still there tells how it went.
            DatabaseConnector::SignInSilently({engine::Program(), [then](const std::optional<SilentSignInData>& account) {
                                                 // canLogin can be read without a check, since
                                                 // SignInSilently passes on only records that have
                                                 // it.
                                                 then(account && !*account->canLogin);
                                               }});
          }};
}

constexpr const char* kUnsentConsent = "subscription_unsent_consent";  // promotions and newsletter, "10"

}  // namespace

void DatabaseConnector::SignInSilently(const Subscription::Then<const std::optional<SilentSignInData>&>& then) {
  const auto take = [then](bool success, const std::string& body) {
    SilentSignInData reply;
    const bool isWhole = success && engine::FromJsonText(body, reply) && reply.canLogin;
    then(isWhole ? std::optional(reply) : std::nullopt);
  };
  Ask(Config::db_connector_silent_sign_in, {}, {engine::Program(), take});
}
void DatabaseConnector::SetEmailConsent(bool promotions, bool newsletter, const Done& then) {
  const std::string consent = std::string(Digit(promotions)) + Digit(newsletter);
  // Saved before it is sent, so a request that gets lost can be repeated by SendUnsentConsent.
  SavedData::SetString(kUnsentConsent, consent);
  Ask(Config::set_contact_by_email_consent, {{"promotions", Digit(promotions)}, {"newsletter", Digit(newsletter)}},
      {engine::Program(), [then, consent](bool success, const std::string&) {
         // If "10" was sent and the player chose "01" before the answer, the saved text no longer
         // matches, so "01" stays until its own answer comes.
         if (success && SavedData::GetString(kUnsentConsent) == consent) ForgetUnsentConsent();  // another one may wait by now
         then(success);
       }});
}
void DatabaseConnector::AddFeedbackEmail(const std::string& email, const Done& then) {
  Ask(Config::db_connector_add_feedback_email, {{"emailToAdd", email}}, Tell(then));
}
void DatabaseConnector::LinkAccount(const std::string& token, int platform, const Done& then) {
  Ask(Config::db_connector_link_accounts,
      {{"token", token}, {"account", Config::google_api_account}, {"platform_to_link", std::to_string(platform)}}, Tell(then));
}
void DatabaseConnector::DeleteGoogleAccount(const std::string& token, const Done& then) {
  Ask(Config::google_delete_account_url, {{"token", token}, {"project_id", Config::google_api_project_id}}, TellIfDeleted(then));
}
void DatabaseConnector::DeleteEmailPassAccount(const std::string& token, const Done& then) {
  Ask(Config::email_pass_delete_account_url, {{"token", token}}, TellIfDeleted(then));
}

// Counts waiting requests too. The signal goes to false after each one sent, so this can still be
// true at that moment when another is in line.
bool DatabaseConnector::SilentSignInRunning() { return !lines[Config::db_connector_silent_sign_in].tickets.empty(); }
engine::Signal<bool>& DatabaseConnector::OnSilentSignInRunningValueChanged() { return lines[Config::db_connector_silent_sign_in].isBusy; }

bool DatabaseConnector::HasUnsentConsent() { return !SavedData::GetString(kUnsentConsent).empty(); }
void DatabaseConnector::SendUnsentConsent(const Done& then) {
  const std::string consent = SavedData::GetString(kUnsentConsent);
  // Nothing saved, or no pair of digits, means there is nothing to send, which counts as success.
  if (consent.size() != 2) return then(true);
  SetEmailConsent(consent[0] == '1', consent[1] == '1', then);
}
void DatabaseConnector::ForgetUnsentConsent() {
  if (HasUnsentConsent()) SavedData::DeleteKey(kUnsentConsent);
}

}  // namespace Quillon
