#pragma once
// The rules that the club's screens share: what counts as an e-mail address and as a password.

#include <string>

namespace Quillon::Subscription {

struct SubscriptionUtils {
  static inline int CanvasSortOrder = 200;             // of the club's next popup
  static inline bool DisableAdsOnSubscription = true;  // members see no advertisements
  static bool IsEmailValid(const std::string& email);
  // `message` tells what is missing, a line for each rule.
  static bool IsPasswordValid(const std::string& input, std::string& message);
  static std::string ModifySringBasedOnViewMode(const std::string& text);  // "**portrait_newline**" only breaks lines on upright screens
};

}  // namespace Quillon::Subscription
