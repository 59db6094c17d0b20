#pragma once
// Members: accounts as devices see them. A device signs in with a token; from then on it is known by the account's name (its pseudo id)
// together with its own id. A name alone, on a device that never signed in, opens nothing.

#include <string>

#include "service/accounts/accounts.h"

namespace service::accounts {

struct Member {
  std::string name;
  bool isNew = false, hasFeedbackAddress = false, promotions = false, newsletter = false;
};
struct Who {
  std::string device, name, token;  // a name, or a token where there is none
};

class Members {
 public:
  explicit Members(std::shared_ptr<Accounts> accounts) : accounts_(std::move(accounts)) {}

  Member SignIn(const std::string& token, const std::string& device);
  Member Find(const Who& who);
  void SetConsents(const Who& who, bool promotions, bool newsletter);
  void AddFeedbackAddress(const Who& who, const std::string& address);  // guests may leave one, too
  void Delete(const Who& who);                                          // needs the token
  // Google's users. Whoever has none gets an account with the first token.
  std::string TokenForGoogle(const std::string& user);
  void LinkGoogle(const Who& who, const std::string& token);  // an account that has been in use stays as it is

 private:
  std::shared_ptr<Accounts> accounts_;
};

}  // namespace service::accounts
