/*
 * Signs in with an address and a password in two steps. CognitoManager exchanges them for an
 * access token, which is then posted to the account server together with the device id and
 * country. Either step can fail, and both report to Authentication as EMAIL_PASS. RequestToken can
 * also be used alone, without signing in.
 */
#include "kit/club/account/aws_cognito_wrapper.h"

#include "kit/club/account/authentication.h"
#include "kit/club/account/authentication_config.h"
#include "kit/club/account/authentication_data.h"
#include "kit/club/account/cognito_manager.h"
#include "kit/club/account/database_connector.h"
#include "kit/core/app_config.h"

namespace Quillon {

using AmazonAWS::Cognito::CognitoManager;
using Providers = Authentication::AuthenticationProviders;

static void SignIn(const std::string& token, const std::string& email, const Subscription::Then<bool>& then) {
  const auto form = [token] {
    DatabaseConnector::Fields fields{{"device_id_singular", *Authentication::device_id},
                                     {"token", token},
                                     {"deviceId", *Authentication::device_id},
                                     {"country", AppConfig::info->country}};
    // An account id that is already stored goes along; without one the field is left out, not sent
    // empty.
    if (const std::string& id = AuthenticationData::pseudo_id().Value(); !id.empty()) fields.emplace_back("anonymous_user_id", id);
    return fields;
  };
  const auto take = [token, email, then](bool success, const std::string& body) {
    UserData data;
    // The body is parsed only if the request succeeded. A reply without an id counts as a failure,
    // because IsAllDataSet would not accept such an account at the next start.
    success = success && engine::FromJsonText(body, data) && !data.pseudoId.empty();
    if (success) {
      // Stored before the callback, so that listeners to the sign-in event find the token in
      // place.
      Authentication::SetAccessToken(token);
      Authentication::SignedInSuccessfullyCallback("AWSCognitoWrapper - signed in successfully.", data, email);
    } else {
      Authentication::SignedInFailedCallback(Providers::EMAIL_PASS, "Error: AWSCognitoWrapper - failed to sign in.");
    }
    then(success);
  };
  DatabaseConnector::PostRequest(AuthenticationConfig::email_pass_sign_in_url, form, {engine::Program(), take});
}

void AWSCognitoWrapper::Login(const std::string& username, const std::string& password, const Subscription::Then<bool>& then) {
  const auto go = [username, then](const std::string& token, const std::string& error) {
    // The username goes on as the email, which makes the account one that is signed in using email
    // and gives it its display address.
    if (!token.empty()) return SignIn(token, username, then);
    then(false);
    Authentication::SignedInFailedCallback(Providers::EMAIL_PASS, error);
  };
  RequestToken(username, password, {engine::Program(), go});
}

void AWSCognitoWrapper::RequestToken(const std::string& username, const std::string& password,
                                     const Subscription::Then<const std::string&, const std::string&>& then) {
  // The reply's data is read only on success; otherwise the token is "", which is what Login tests
  // for.
  CognitoManager::InitiateAuth(username, password, {engine::Program(), [then](const auto& reply) {
                                                      then(reply.Successfull() ? reply.Data().AccessToken() : "", reply.error);
                                                    }});
}

}  // namespace Quillon
