#pragma once
// Authentication: the hub of signing in. Providers report here; screens listen to its four events.

#include <string>

#include "engine/base/enum.h"
#include "engine/base/fields.h"
#include "engine/base/signal.h"

namespace Quillon {

// What the account server tells of an account after signing in.
struct UserData {
  std::string status, pseudoId;
  bool isNewUser = false, anonymousUser = false, emailAdded = false, promotionsConsent = false, newsletterConsent = false;
  FIELDS(status, pseudoId, isNewUser, anonymousUser, emailAdded, promotionsConsent, newsletterConsent)
};

class Authentication {
 public:
  static inline constinit engine::Signal<const std::string& /*message*/, const UserData* /*may be none*/> UserSignedInSuccessfully;
  static inline constinit engine::Signal<const std::string& /*message*/> UserSignedInFailed, UserSignedOutSuccessfully, UserSignedOutFailed;

  static void SignIn();          // with the platform's provider
  static void SignInSilently();  // once the club's record has come from its server
  static void SignOut(bool called_from_init);
};

}  // namespace Quillon
