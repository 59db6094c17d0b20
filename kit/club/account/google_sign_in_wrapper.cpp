/*
 * Signs a player in with a Google account in three steps: chooseAccount gives a code, ExchangeCode
 * trades it for a token, and SignInWith sends the token to get the player's data. RequestToken
 * covers the first two and can be used alone. An empty code or token stands for a failure and ends
 * the chain. SignIn reports through Authentication's callbacks.
 */
#include "kit/club/account/google_sign_in_wrapper.h"

#include "engine/base/stages.h"
#include "kit/club/account/authentication.h"
#include "kit/club/account/authentication_config.h"
#include "kit/club/account/database_connector.h"
#include "kit/core/app_config.h"

namespace Quillon {

using Config = AuthenticationConfig;
using Providers = Authentication::AuthenticationProviders;

static void ExchangeCode(const std::string& code, const Subscription::Then<const std::string&>& then) {
  const auto form = [code] {
    // device_id can be followed without a check, as PostRequest asks for the form only once the
    // device is known.
    return DatabaseConnector::Fields{
        {"code", code}, {"project_id", Config::google_api_project_id}, {"deviceId", *Authentication::device_id}};
  };
  // The body is taken as the token itself, not as JSON. After a failure it is no token, so "" is
  // passed on instead.
  const auto take = [then](bool success, const std::string& token) {
    if (success) Authentication::SetAccessToken(token);
    then(success ? token : "");
  };
  DatabaseConnector::PostRequest(Config::google_api_refresh_access_token_url, form, {engine::Program(), take});
}

void GoogleSignInWrapper::RequestToken(const Subscription::Then<const std::string&>& then) {
  if (!initialized || !IsAvailable()) return then("");
  chooseAccount([then](const std::string& code) {
    if (code.empty()) then("");
    else ExchangeCode(code, then);
  });
}

static void SignInWith(const std::string& token) {
  const auto form = [token] {
    return DatabaseConnector::Fields{{"device_id_singular", *Authentication::device_id},
                                     {"token", token},
                                     {"project_id", Config::google_api_project_id},
                                     {"deviceId", *Authentication::device_id},
                                     {"country", AppConfig::info->country}};
  };
  const auto take = [](bool success, const std::string& body) {
    UserData data;
    // An HTTP success is not enough: the body must parse, its status must contain "OK" and
    // pseudoId must not be empty.
    if (success && engine::FromJsonText(body, data) && data.status.find("OK") != std::string::npos && !data.pseudoId.empty())
      Authentication::SignedInSuccessfullyCallback("GoogleSignInWrapper - signed in successfully.", data);
    else Authentication::SignedInFailedCallback(Providers::GOOGLE, "Error: GoogleSignInWrapper - failed to sign in.");
  };
  DatabaseConnector::PostRequest(Config::google_api_sign_in_url, form, {engine::Program(), take});
}

void GoogleSignInWrapper::SignIn() {
  RequestToken({engine::Program(), [](const std::string& token) {
                  if (!token.empty()) return SignInWith(token);
                  Authentication::SignedInFailedCallback(Providers::GOOGLE, "Error: GoogleSignInWrapper - failed to acquire access token.");
                }});
}

// Nothing is sent; it only reports one way or the other, depending on whether Init was called.
void GoogleSignInWrapper::SignOut() {
  if (initialized) Authentication::SignedOutSuccessfullyCallback("GoogleSignInWrapper - signed out successfully.");
  else Authentication::SignedOutFailedCallback("Error: GoogleSignInWrapper - is not initialized.");
}

AT_MOMENT(Stop, [] { GoogleSignInWrapper::initialized = false; });

}  // namespace Quillon
