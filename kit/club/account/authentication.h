#pragma once
// Authentication: the hub of signing in. It knows the device and how the account is signed in, starts the platform's provider, and refreshes
// a stored account once the club's record has come from its server. Providers report here; screens listen to its four events.

#include <optional>
#include <string>

#include "engine/engine.h"
#include "kit/club/account/account_records.h"

namespace Quillon {

class Authentication : public engine::Component {
 public:
  // Sent with every request of a signed-in account.
  // LOCAL_GOOGLE_PLAY is an account that this device has signed in to before, whatever the provider was.
  NAMED_ENUM_IN_CLASS(AuthenticationProviders, NONE = 0, GOOGLE = 1, APPLE = 2, LOCAL_GOOGLE_PLAY = 3, LOCAL_APPLE = 4, AMAZON = 5,
                      LOCAL_AMAZON = 6, FAMILY_SHARING = 7, ANONYMOUS = 8, EMAIL_PASS = 9)

  static inline constinit engine::Signal<const std::string& /*message*/, const UserData&> UserSignedInSuccessfully;
  static inline constinit engine::Signal<const std::string& /*message*/> UserSignedInFailed, UserSignedOutSuccessfully, UserSignedOutFailed;

  static void SignIn();                        // with the platform's provider; the events above tell how it ended
  static void SignInSilently();                // once the club's record has come from its server
  static void SignOut(bool called_from_init);  // false: the account is forgotten, too
  static bool IsAllDataSet();                  // an account is stored

  // For providers.
  static void SignedInSuccessfullyCallback(const std::string& message, const UserData& data, const std::string& email = "");
  static void SignedInFailedCallback(AuthenticationProviders provider, const std::string& message);
  static void SignedOutSuccessfullyCallback(const std::string& message);
  static void SignedOutFailedCallback(const std::string& message);
  static void SetAccessToken(const std::string& token) { access_token = token; }
  static void UpdateAuthenticationProvider() { authentication_provider = AuthenticationProviders::LOCAL_GOOGLE_PLAY; }

  static inline engine::Ref<Authentication> instance;
  static inline AuthenticationProviders authentication_provider = AuthenticationProviders::NONE;
  static inline std::string access_token;              // "" = none
  static inline std::optional<std::string> device_id;  // none until the phone has told it

  void OnCreated() override;

 private:
  engine::Routine RefreshStoredAccount();
  static void OnSilentSignIn(const std::optional<SilentSignInData>& reply);  // none: nobody answered
};

}  // namespace Quillon
