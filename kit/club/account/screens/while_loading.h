#pragma once
// WhileLoading: an answer that the player waits for behind the loading popup. The popup goes when the answer comes, also when the screen that
// asked is gone by then: a tap on Play closes views at any time, and nothing may stay in the way of the game.
//
//   CognitoManager::ForgotPassword(email, WhileLoading<const Response<bool>&>(*this, [this](const auto& reply) { ... }));

#include "kit/club/account/request.h"
#include "kit/club/ui/overlays/loading_popup.h"

namespace Quillon::Subscription {

template <class... Args>
Then<Args...> WhileLoading(engine::Tracked& owner, std::type_identity_t<std::function<void(Args...)>> call = {}) {
  Popups::LoadingPopup::Open();
  return {engine::Program(), [then = Then<Args...>(owner, std::move(call))](Args... args) {
            Popups::LoadingPopup::Disable();
            then(args...);
          }};
}

}  // namespace Quillon::Subscription
