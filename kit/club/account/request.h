#pragma once
// Request: how everything about accounts is sent. Such requests carry tokens and passwords, so they travel over https only, except within
// this machine, are never logged, and have ended after 15 seconds, well or badly: somebody looks at a spinning wheel meanwhile.

#include <functional>
#include <string>

#include "engine/engine.h"

namespace Quillon::Subscription {

// Who wants to know how a request ended, and is told unless it has ended itself by then. {} = nobody.
//
//   CognitoManager::ForgotPassword(email, {*this, [this](const auto& reply) { ... }});
template <class... Args>
class Then {
 public:
  Then() = default;
  Then(engine::Tracked& owner, std::function<void(Args...)> call) : owner_(&owner), call_(std::move(call)) {}
  void operator()(Args... args) const {
    if (owner_ && call_) call_(args...);
  }

 private:
  engine::Ref<engine::Tracked> owner_;
  std::function<void(Args...)> call_;
};

struct Request {
  using Fields = engine::HttpRequest::Fields;
  using Answer = Then<bool /*success*/, const std::string& /*body*/>;
  static inline float longest = 15;  // seconds; tests are less patient

  // `address` may be a path of the club's service. Answers once; at once when there is nowhere to send it to.
  static void Post(const std::string& address, const Fields& form, const Answer& then, float timeout = longest);
};

}  // namespace Quillon::Subscription
