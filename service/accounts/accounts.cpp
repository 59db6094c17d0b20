/*
 * Lays out the database of accounts, deletes them and deals in the tokens that open them. A
 * token's text leaves through Give; the table keeps its digest, a kind and an end, and OpenedBy
 * digests what a caller brings to find the row again. Both work inside the caller's change and
 * leave Keep to it, so a token counts only once that change is kept.
 */
#include "service/accounts/accounts.h"

#include <algorithm>

#include "service/accounts/guesses.h"
#include "service/accounts/secrets.h"

namespace service::accounts {

// Addresses are in small letters. `pseudo` is the account's name for devices, which shows nothing of its owner. Ids are never used again.
static const std::vector<std::string> kSteps{R"(
  CREATE TABLE accounts(
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    pseudo TEXT NOT NULL UNIQUE,
    address TEXT UNIQUE,
    password TEXT,
    is_confirmed INTEGER NOT NULL DEFAULT 0,
    has_signed_in INTEGER NOT NULL DEFAULT 0,
    promotions INTEGER NOT NULL DEFAULT 0,
    newsletter INTEGER NOT NULL DEFAULT 0,
    feedback_address TEXT NOT NULL DEFAULT '',
    made INTEGER NOT NULL DEFAULT (unixepoch()));
  CREATE TABLE tokens(
    digest TEXT PRIMARY KEY,
    kind INTEGER NOT NULL,
    account INTEGER NOT NULL REFERENCES accounts ON DELETE CASCADE,
    ends INTEGER NOT NULL) WITHOUT ROWID;
  CREATE INDEX tokens_of_account ON tokens(account);
  CREATE TABLE codes(
    account INTEGER PRIMARY KEY REFERENCES accounts ON DELETE CASCADE,
    hash TEXT NOT NULL,
    tries INTEGER NOT NULL DEFAULT 0,
    ends INTEGER NOT NULL);
  CREATE TABLE letters(address TEXT NOT NULL, sent INTEGER NOT NULL DEFAULT (unixepoch()));
  CREATE INDEX letters_to_address ON letters(address);
  CREATE TABLE devices(
    account INTEGER NOT NULL REFERENCES accounts ON DELETE CASCADE,
    device TEXT NOT NULL,
    PRIMARY KEY(account, device)) WITHOUT ROWID;
  CREATE TABLE google_users(
    name TEXT PRIMARY KEY,
    account INTEGER NOT NULL REFERENCES accounts ON DELETE CASCADE) WITHOUT ROWID;
  CREATE INDEX google_users_of_account ON google_users(account);
  CREATE TABLE guests(device TEXT PRIMARY KEY, feedback_address TEXT NOT NULL) WITHOUT ROWID;
)",
                                              Guesses::kTable,
                                              R"(
  ALTER TABLE guests ADD COLUMN came INTEGER NOT NULL DEFAULT 0;
  CREATE INDEX guests_by_time ON guests(came);
)"};

// The last '@' needs something on both sides: "a@b" passes, "@b", "a@" and an empty text don't.
// Control characters are refused because a letter holds its address on a line of its own, which a
// line break would end early.
bool IsAddress(const std::string& text) {
  const auto at = text.rfind('@');
  const bool isPlain = std::ranges::none_of(text, [](unsigned char c) { return c < ' ' || c == 127; });
  return isPlain && at != text.npos && at > 0 && at + 1 < text.size() && text.size() <= 254;
}

Accounts::Accounts(const std::filesystem::path& folder)
    : database(folder / "accounts.db", kSteps), letters(std::make_unique<LetterFolder>(folder / "letters")) {}

void Accounts::Delete(const std::string& token, const std::function<void(store::Change&, std::int64_t)>& check) {
  std::string address;
  {
    store::Change change(database);
    const std::int64_t account = OpenedBy(change, Token::Access, token);
    if (check) check(change, account);
    // Read before the row goes, as the letters are looked up by it afterwards.
    address = std::get<0>(*change.First<std::string>("SELECT address FROM accounts WHERE id = ?", account));
    change.Run("DELETE FROM accounts WHERE id = ?", account);
    change.Keep();
  }
  // Files can't be rolled back, so they wait until the deletion is kept.
  if (!address.empty()) letters->Forget(address);
  database.ForgetHistory();
}

// Ends lie 3,600 seconds ahead for access, 86,400 for a confirmation and 2,592,000 for a refresh.
// Older tokens of the account stay, so several sign-ins can stand side by side.
std::string Accounts::Give(store::Change& change, Token kind, std::int64_t account) {
  change.Run("DELETE FROM tokens WHERE ends <= unixepoch()");
  const std::string token = NewToken();
  change.Run("INSERT INTO tokens(digest, kind, account, ends) VALUES(?, ?, ?, unixepoch() + ?)", Digest(token), static_cast<int>(kind),
             account, LastsFor(kind));
  return token;
}

// The kind must match too, so a refresh token opens nothing that asks for access. When ends equals
// the present second, a token is over already. Looking it up doesn't use it up.
std::int64_t Accounts::OpenedBy(store::Change& change, Token kind, const std::string& token) {
  const auto row = change.First<std::int64_t>("SELECT account FROM tokens WHERE digest = ? AND kind = ? AND ends > unixepoch()",
                                              Digest(token), static_cast<int>(kind));
  if (!row) throw Refusal{"NotAuthorizedException"};
  return std::get<0>(*row);
}

}  // namespace service::accounts
