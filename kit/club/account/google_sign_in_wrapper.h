#pragma once
// GoogleSignInWrapper: signing in with an account of Google's. Google's own part, choosing an account, is a question that whoever has it
// answers with an authorisation code; the account server changes that into a token. Where nobody answers, screens show no button for it.

#include <functional>
#include <string>

#include "engine/engine.h"
#include "kit/club/account/request.h"

namespace Quillon {

struct GoogleSignInWrapper {
  using OnCode = std::function<void(const std::string& code /*"" = cancelled, or it failed*/)>;
  static inline engine::Question<void(OnCode then)> chooseAccount;

  static bool IsAvailable() { return static_cast<bool>(chooseAccount); }
  static void Init() { initialized = true; }  // once the club's record has named its identifiers
  static void SignIn();                       // Authentication's events tell how it ended
  static void SignOut();
  static void RequestToken(const Subscription::Then<const std::string& /*token, "" = none*/>& then);

  static inline bool initialized = false;
};

}  // namespace Quillon
