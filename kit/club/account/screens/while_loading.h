#pragma once
// WhileLoading: an answer that the player waits for behind the loading popup. The popup goes when the answer comes, also when the screen that
// asked is gone by then: a tap on Play closes it at any time. From then on nobody hears the answer, or it would open something over the game.
//
//   CognitoManager::ForgotPassword(email, WhileLoading<const Response<bool>&>(*this, [this](const auto& reply) { ... }));

#include "kit/club/account/request.h"
#include "kit/club/ui/overlays/loading_popup.h"

namespace Quillon::Subscription {

template <class... Args>
Then<Args...> WhileLoading(FadingScreen& screen, std::type_identity_t<std::function<void(Args...)>> call = {}) {
  Popups::LoadingPopup::Open();
  return {engine::Program(), [screen = engine::Ref(&screen), call = std::move(call)](Args... args) {
            Popups::LoadingPopup::Disable();
            if (call && screen && !screen->IsClosing()) call(args...);
          }};
}

}  // namespace Quillon::Subscription
