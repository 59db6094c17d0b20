#pragma once
// ConfigRequest: one question for the club's record. Only a good answer that is a whole record counts; an error page never does.

#include <memory>
#include <string>

#include "engine/engine.h"
#include "kit/club/data/subscription_data.h"

namespace Quillon::Subscription {

class ConfigRequest {
 public:
  struct Download {
    std::string text;  // as it came; it is kept like that
    Assets::SubscriptionData record;
  };
  ConfigRequest(engine::Tracked& owner, const std::string& urlLink);
  bool IsDone() const { return !call_ || call_->IsDone(); }
  std::optional<Download> Take() const;  // none after a failure; tells analytics how long it took

 private:
  std::string url_;
  std::shared_ptr<engine::HttpCall> call_;
  std::shared_ptr<engine::Awaiting> awaiting_ = std::make_shared<engine::Awaiting>();
};

// None unless it has all that everybody relies on.
std::optional<Assets::SubscriptionData> ReadRecord(const std::string& text, Assets::SubscriptionDataType type);

}  // namespace Quillon::Subscription
