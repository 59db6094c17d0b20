#pragma once
// AWSCognitoWrapper: signing in with an address and a password. The identity service gives a token for them, and with the token the account
// server signs the device in.

#include <string>

#include "kit/club/account/request.h"

namespace Quillon {

struct AWSCognitoWrapper {
  // How it ended is told here first, then by Authentication's events, with the identity service's code as the message of a failure.
  static void Login(const std::string& username, const std::string& password, const Subscription::Then<bool>& then = {});
  // Proves that it is really the owner who changes the password or deletes the account. "" = no token, and why.
  static void RequestToken(const std::string& username, const std::string& password,
                           const Subscription::Then<const std::string& /*token*/, const std::string& /*error*/>& then);
};

}  // namespace Quillon
