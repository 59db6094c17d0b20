#pragma once
// Identity: accounts with an address and a password. Who asks about an address that has no account hears the same, after the same time,
// as one who asks about another's; only signing up must tell that an address is taken.

#include <string>

#include "service/accounts/accounts.h"

namespace service::accounts {

struct Consents {
  bool promotions = false, newsletter = false;
};
struct Tokens {
  std::string access, refresh;
};
struct Profile {
  std::string name, address;
  bool isConfirmed = false;
};

class Identity {
 public:
  // `ourselves` is where letters lead to: "http://127.0.0.1:40123".
  Identity(std::shared_ptr<Accounts> accounts, std::string ourselves) : accounts_(std::move(accounts)), ourselves_(std::move(ourselves)) {}

  std::string SignUp(std::string address, const std::string& password, Consents consents);  // the account's name
  void SendConfirmation(std::string address);
  void Confirm(const std::string& token, std::string address = {});  // an address must be the one it was sent to
  Tokens SignIn(std::string address, const std::string& password);
  std::string Refresh(const std::string& token);  // a new token for access
  void ForgetPassword(std::string address);       // a letter with a code comes
  void SetForgotten(std::string address, const std::string& password, const std::string& code);
  void ChangePassword(const std::string& token, const std::string& before, const std::string& after);
  Profile Whose(const std::string& token);
  void Revoke(const std::string& token);  // and whatever else opens the account; devices stay
  void Delete(const std::string& token);

 private:
  void SendTo(store::Change& change, const Letter& letter);
  std::string ConfirmationFor(store::Change& change, std::int64_t account) const;
  static void SetPassword(store::Change& change, std::int64_t account, const std::string& hash);

  std::shared_ptr<Accounts> accounts_;
  std::string ourselves_;
};

}  // namespace service::accounts
