/*
 * Turns each account call into a form that holds the name of a service and its arguments as JSON
 * text, and posts it to one address of the account server. The public methods only name their
 * fields; PostRequest does the sending and reads the answer for all of them, with JSONBuilder
 * writing the payload. Nothing is kept between calls, so access tokens come in as arguments each
 * time.
 */
#include "kit/club/account/cognito_manager.h"

#include "kit/club/account/authentication_config.h"

namespace AmazonAWS::Cognito {
namespace {

using engine::Json;
using Quillon::Subscription::Request;

// T is deduced from `then` and decides which Response the reply is read into. `more` goes beside
// the payload as form fields of its own, not into the JSON.
template <class T>
void PostRequest(const char* service, const Json& payload, const CognitoManager::Then<T>& then, const Request::Fields& more = {}) {
  Request::Fields form{{"service", service}, {"payload", JSONBuilder::Build(payload)}};
  form.insert(form.end(), more.begin(), more.end());
  Request::Post(Quillon::AuthenticationConfig::db_connector_aws_authentication, form,
                {engine::Program(), [then](bool, const std::string& body) {  // a refusal has an envelope, too
                   Response::Response<T> reply;
                   // The status inside the envelope decides, not the success flag. A body that is
                   // no envelope, or one that leaves status at 0, becomes a 500 with
                   // "JsonException", so callers have one kind of failure to handle, a lost
                   // connection included.
                   if (!engine::FromJsonText(body, reply) || reply.status == 0) reply = {{500, "", "JsonException"}};
                   then(reply);
                 }});
}

}  // namespace

// Puts a space after commas and colons, which dump alone would leave out: {"a":[1,2]} becomes
// {"a": [1, 2]}. Bytes that are not UTF-8 are replaced, since dump would otherwise throw on them.
std::string JSONBuilder::Build(const Json& value) {
  const auto plain = [](const Json& one) { return one.dump(-1, ' ', false, Json::error_handler_t::replace); };
  if (!value.is_structured()) return plain(value);
  std::string items;
  // An empty `items` can stand for "first item", as even an empty string is written as two quotes.
  for (const auto& [key, item] : value.items())
    items += (items.empty() ? "" : ", ") + (value.is_object() ? plain(key) + ": " : "") + Build(item);
  return value.is_object() ? "{" + items + "}" : "[" + items + "]";
}

void CognitoManager::SignUp(const std::string& email, const std::string& password, bool promotions, bool newsletter,
                            const Then<Response::SignUpResponse>& then) {
  PostRequest("SignUp", {{"Password", password}, {"Username", email}}, then,
              {{"promotions", promotions ? "1" : "0"}, {"newsletter", newsletter ? "1" : "0"}});
}
void CognitoManager::ConfirmSignUp(const std::string& email, const std::string& code, const Then<bool>& then) {
  PostRequest("ConfirmSignUp", {{"ConfirmationCode", code}, {"Username", email}}, then);
}
void CognitoManager::ResendConfirmationCode(const std::string& email, const Then<bool>& then) {
  PostRequest("ResendConfirmationCode", {{"Username", email}}, then);
}
void CognitoManager::InitiateAuth(const std::string& email, const std::string& password, const Then<Response::LoginResponse>& then) {
  PostRequest("InitiateAuth", {{"AuthFlow", "USER_PASSWORD_AUTH"}, {"AuthParameters", {{"USERNAME", email}, {"PASSWORD", password}}}},
              then);
}
void CognitoManager::ForgotPassword(const std::string& email, const Then<bool>& then) {
  PostRequest("ForgotPassword", {{"Username", email}}, then);
}
void CognitoManager::ConfirmForgotPassword(const std::string& email, const std::string& password, const std::string& code,
                                           const Then<bool>& then) {
  PostRequest("ConfirmForgotPassword", {{"Password", password}, {"Username", email}, {"ConfirmationCode", code}}, then);
}
void CognitoManager::ChangePassword(const std::string& accessCode, const std::string& oldPassword, const std::string& newPassword,
                                    const Then<bool>& then) {
  PostRequest("ChangePassword", {{"AccessToken", accessCode}, {"PreviousPassword", oldPassword}, {"ProposedPassword", newPassword}}, then);
}
void CognitoManager::GetUser(const std::string& accessCode, const Then<Response::GetUserDataResponse>& then) {
  PostRequest("GetUser", {{"AccessToken", accessCode}}, then);
}
void CognitoManager::DeleteUser(const std::string& accessCode, const Then<bool>& then) {
  PostRequest("DeleteUser", {{"AccessToken", accessCode}}, then);
}
void CognitoManager::RevokeToken(const std::string& accessCode, const Then<bool>& then) {
  PostRequest("RevokeToken", {{"Token", accessCode}}, then);
}

}  // namespace AmazonAWS::Cognito
