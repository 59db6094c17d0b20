#pragma once
// Accounts: what the service knows of everybody who has one, and how one gets in. Below it stand the two who work with it: Identity
// (addresses, passwords, tokens) and Members (devices, consents, leaving).

#include <filesystem>
#include <functional>
#include <memory>
#include <string>

#include "service/accounts/letters.h"
#include "service/store/database.h"

namespace service::accounts {

// Why something isn't done, by the name that clients know it by.
struct Refusal {
  const char* code;
};

// Clients know the whole rule; what matters here is that a letter can be addressed to it.
bool IsAddress(const std::string& text);

enum class Token { Access, Refresh, Confirmation };

class Accounts {
 public:
  explicit Accounts(const std::filesystem::path& folder);
  store::Database database;
  const std::unique_ptr<Letters> letters;

  // The account that the token opens, with all that is known of its owner. `check` may still refuse.
  void Delete(const std::string& token, const std::function<void(store::Change&, std::int64_t account)>& check = {});

  static std::string Give(store::Change& change, Token kind, std::int64_t account);
  static constexpr int LastsFor(Token kind) {  // seconds
    constexpr int kHour = 3600;
    return kind == Token::Access ? kHour : kind == Token::Confirmation ? 24 * kHour : 30 * 24 * kHour;
  }
  // The account that it opens; without one it throws NotAuthorizedException.
  static std::int64_t OpenedBy(store::Change& change, Token kind, const std::string& token);
};

}  // namespace service::accounts
