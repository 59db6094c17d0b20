#pragma once
// What the account server tells of an account.

#include <optional>
#include <string>

#include "engine/base/fields.h"

namespace Quillon {

struct UserData {  // after signing in
  std::string status, pseudoId;
  bool isNewUser = false, anonymousUser = false, emailAdded = false, promotionsConsent = false, newsletterConsent = false;
  FIELDS(status, pseudoId, isNewUser, anonymousUser, emailAdded, promotionsConsent, newsletterConsent)
  void print() const;
};

struct SilentSignInData {  // of an account that this device knows
  std::string status;
  std::optional<bool> canLogin;  // false: it is gone
  bool anonymousUser = false, emailAdded = false, promotionsConsent = false, newsletterConsent = false;
  FIELDS(status, canLogin, anonymousUser, emailAdded, promotionsConsent, newsletterConsent)
  void print() const;
};

struct DeleteUserData {
  std::string status;
  std::optional<bool> successfullyDeleted;  // where it is missing, the answer's own status decides
  FIELDS(status, successfullyDeleted)
  void print() const;
};

struct UserConsentContactByEmail {  // after a consent was given or taken back
  bool consentToContactByEmail = false;
  FIELDS(consentToContactByEmail)
};

}  // namespace Quillon
