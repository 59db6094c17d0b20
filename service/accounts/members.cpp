/*
 * Ties devices to accounts in the database and lets a device use an account only once it has
 * signed in there. SignIn checks a token and stores the device's digest; after that AccountOf
 * turns a name or a token, together with such a device, into the account's id for the other
 * methods. Those that write call Keep at the end, and a refusal leaves as an exception before
 * that.
 */
#include "service/accounts/members.h"

#include "service/accounts/secrets.h"

namespace service::accounts {

using store::Change;

static constexpr Refusal kNobody{"NotAuthorizedException"};

static bool IsDevice(const std::string& id) { return !id.empty() && id.size() <= 128; }

// SignIn stores Digest(device), not the id itself, so the lookup has to hash in the same way.
static void CheckDevice(Change& change, std::int64_t account, const std::string& device) {
  if (!change.First<int>("SELECT 1 FROM devices WHERE account = ? AND device = ?", account, Digest(device))) throw kNobody;
}

// The name goes before the token, which is opened only when there is no name. An unknown name
// leaves the account at 0; as long as no account has that id, CheckDevice refuses it just like a
// known name on a strange device.
static std::int64_t AccountOf(Change& change, const Who& who) {
  std::int64_t account = 0;
  if (who.name.empty()) account = Accounts::OpenedBy(change, Token::Access, who.token);
  else if (const auto named = change.First<std::int64_t>("SELECT id FROM accounts WHERE pseudo = ?", who.name))
    account = std::get<0>(*named);
  CheckDevice(change, account, who.device);
  return account;
}

static Member Read(Change& change, std::int64_t account) {
  // The row is taken without a test, so the account must exist; callers pass an id that AccountOf
  // or OpenedBy has just given.
  const auto [name, hasSignedIn, feedback, promotions, newsletter] = *change.First<std::string, bool, std::string, bool, bool>(
      "SELECT pseudo, has_signed_in, feedback_address, promotions, newsletter FROM accounts WHERE id = ?", account);
  return {name, !hasSignedIn, !feedback.empty(), promotions, newsletter};
}

Member Members::SignIn(const std::string& token, const std::string& device) {
  if (!IsDevice(device)) throw Refusal{"InvalidParameterException"};
  Change change(accounts_->database);
  const std::int64_t account = Accounts::OpenedBy(change, Token::Access, token);
  // This has to be read before the update below, or isNew would be false on the very first
  // sign-in.
  const Member member = Read(change, account);
  change.Run("UPDATE accounts SET has_signed_in = 1 WHERE id = ?", account);
  change.Run("INSERT INTO devices(account, device) VALUES(?, ?) ON CONFLICT DO NOTHING", account, Digest(device));
  change.Keep();
  return member;
}

Member Members::Find(const Who& who) {
  Change change(accounts_->database);
  return Read(change, AccountOf(change, who));
}

void Members::SetConsents(const Who& who, bool promotions, bool newsletter) {
  Change change(accounts_->database);
  // AccountOf runs while the arguments are worked out, so a refusal comes before anything is
  // written.
  change.Run("UPDATE accounts SET promotions = ?, newsletter = ? WHERE id = ?", promotions, newsletter, AccountOf(change, who));
  change.Keep();
}

void Members::AddFeedbackAddress(const Who& who, const std::string& address) {
  if (!IsAddress(address) || !IsDevice(who.device)) throw Refusal{"InvalidParameterException"};
  Change change(accounts_->database);
  if (who.name.empty() && who.token.empty()) {
    change.Run("INSERT OR REPLACE INTO guests(device, feedback_address, came) VALUES(?, ?, unixepoch())", Digest(who.device), address);
    // Anybody may leave one, as often as he likes.
    change.Run("DELETE FROM guests WHERE device IN (SELECT device FROM guests ORDER BY came DESC LIMIT -1 OFFSET 10000)");
  } else change.Run("UPDATE accounts SET feedback_address = ? WHERE id = ?", address, AccountOf(change, who));
  change.Keep();
}

void Members::Delete(const Who& who) {
  accounts_->Delete(who.token, [&](Change& change, std::int64_t account) {
    CheckDevice(change, account, who.device);
    if (!who.name.empty() && AccountOf(change, who) != account) throw kNobody;  // he means another one than the token opens
    // What the device left as a guest is tied to no account, so it has to be removed by the
    // device.
    change.Run("DELETE FROM guests WHERE device = ?", Digest(who.device));
  });
}

std::string Members::TokenForGoogle(const std::string& user) {
  Change change(accounts_->database);
  if (!change.First<int>("SELECT 1 FROM google_users WHERE name = ?", user)) {
    change.Run("INSERT INTO accounts(pseudo, is_confirmed) VALUES(?, 1)", NewToken().substr(0, 32));
    change.Run("INSERT INTO google_users(name, account) VALUES(?, ?)", user, change.NewId());
  }
  // Old and new users are both looked up here, so the token is made in one way for both.
  const auto [account] = *change.First<std::int64_t>("SELECT account FROM google_users WHERE name = ?", user);
  const std::string token = Accounts::Give(change, Token::Access, account);
  change.Keep();
  return token;
}

void Members::LinkGoogle(const Who& who, const std::string& token) {
  Change change(accounts_->database);
  const std::int64_t mine = AccountOf(change, who), other = Accounts::OpenedBy(change, Token::Access, token);
  // Without this, linking an account to itself would go on to delete it.
  if (mine == other) return;
  // The other account is deleted below, so it may only be one that nobody has signed in to yet.
  if (!Read(change, other).isNew) throw Refusal{"AliasExistsException"};
  if (!change.Run("UPDATE google_users SET account = ? WHERE account = ?", mine, other)) throw kNobody;
  change.Run("DELETE FROM accounts WHERE id = ?", other);
  change.Keep();
}

}  // namespace service::accounts
