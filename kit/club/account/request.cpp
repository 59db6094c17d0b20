#include "kit/club/account/request.h"

#include "engine/net/address.h"
#include "kit/club/club_host.h"

namespace Quillon::Subscription {

void Request::Post(const std::string& address, const Fields& form, const Answer& then, float timeout) {
  const std::string url = ClubHost::Url(address);
  if (url.empty()) return then(false, "");
  if (!engine::MayCarrySecrets(url)) {
    engine::Log::Error("Accounts need https; nothing was sent to " + url);
    return then(false, "");
  }
  auto request = engine::HttpRequest::Form(url, form);
  request.timeout = std::max(timeout, 0.1f);  // 0 would be none
  engine::Http::Send(engine::Program(), request, [url, then, awaiting = std::make_shared<engine::Awaiting>()](const auto& answer) {
    // Even half an answer may hold a token, so the log gets none of it.
    if (!answer.IsSuccess())
      engine::Log::Warning("Request.Post error:\n" + url + "\n" + (answer.error.empty() ? std::to_string(answer.status) : answer.error));
    then(answer.IsSuccess(), answer.body);
  });
}

}  // namespace Quillon::Subscription
