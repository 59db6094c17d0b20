#pragma once
// DatabaseConnector: what the game asks of the account server once somebody is signed in. Requests to one address go one after the other, in
// the order of the calls; each is told the device, the country and the account.

#include <functional>
#include <optional>
#include <string>

#include "engine/engine.h"
#include "kit/club/account/account_records.h"
#include "kit/club/account/request.h"

namespace Quillon {

struct DatabaseConnector {
  using Done = Subscription::Then<bool /*success*/>;
  using Fields = Subscription::Request::Fields;

  static void SignInSilently(const Subscription::Then<const std::optional<SilentSignInData>& /*none: nobody answered*/>& then);
  static void SetEmailConsent(bool promotions, bool newsletter, const Done& then = {});
  static void AddFeedbackEmail(const std::string& email, const Done& then = {});
  static void LinkAccount(const std::string& token, int platform, const Done& then = {});
  static void DeleteGoogleAccount(const std::string& token, const Done& then = {});
  static void DeleteEmailPassAccount(const std::string& token, const Done& then = {});

  static bool SilentSignInRunning();
  static engine::Signal<bool>& OnSilentSignInRunningValueChanged();

  // A consent stays here until the server has taken it.
  static bool HasUnsentConsent();
  static void SendUnsentConsent(const Done& then);
  static void ForgetUnsentConsent();

  // For whatever else tells the server about the device: `form` is asked once the device and its country are known.
  static void PostRequest(const std::string& address, std::function<Fields()> form, const Subscription::Request::Answer& then);
  static Fields AddAuthenticationParams(Fields form);  // who asks
};

}  // namespace Quillon
