/*
 * Signs people up and in, confirms addresses and changes passwords, over the database and letters
 * of Accounts. Slow hashing is done while no change is open; so SignIn, SetForgotten and
 * ChangePassword read first, hash, then open another change that makes sure nothing moved in
 * between. A throw before Keep drops what its change did, and letters are therefore sent inside
 * the change, ahead of Keep: without the letter there is no new account or code either.
 */
#include "service/accounts/identity.h"

#include <algorithm>

#include "service/accounts/guesses.h"
#include "service/accounts/secrets.h"

namespace service::accounts {
namespace {

constexpr int kMostLetters = 10;                     // to one address in an hour
constexpr int kCodeLasts = 10 * 60, kMostTries = 5;  // seconds

bool Has(const std::string& text, char first, char last) {
  return std::ranges::any_of(text, [=](char c) { return c >= first && c <= last; });
}

// Its case never tells people apart.
void Read(std::string& address) {
  if (!IsAddress(address)) throw Refusal{"InvalidParameterException"};
  for (char& c : address)
    if (c >= 'A' && c <= 'Z') c += 'a' - 'A';
}

// Length is in bytes, and only plain letters and digits count: "Abcdefg1" passes, "abcdefg1" lacks
// a capital.
void CheckNew(const std::string& password) {
  const bool isGood = password.size() >= 8 && Has(password, '0', '9') && Has(password, 'A', 'Z') && Has(password, 'a', 'z');
  if (!isGood) throw Refusal{"InvalidParameterException"};
}

}  // namespace

std::string Identity::SignUp(std::string address, const std::string& password, Consents consents) {
  Read(address);
  CheckNew(password);
  const std::string hash = SlowHash::Of(password), name = NewToken().substr(0, 32);
  bool isSomebodyForgotten = false;
  {
    store::Change change(accounts_->database);
    // Nobody ever came.
    isSomebodyForgotten = change.Run("DELETE FROM accounts WHERE has_signed_in = 0 AND made < unixepoch() - 30 * 86400") > 0;
    // A taken address makes Run give 0 rather than an error. The throw then skips Keep, so the
    // clearing above lapses as well.
    if (!change.Run("INSERT INTO accounts(pseudo, address, password, promotions, newsletter) VALUES(?, ?, ?, ?, ?) ON CONFLICT DO NOTHING",
                    name, address, hash, consents.promotions, consents.newsletter))
      throw Refusal{"UsernameExistsException"};
    SendTo(change, {address, "Please confirm your address", ConfirmationFor(change, change.NewId())});
    change.Keep();
  }
  if (isSomebodyForgotten) accounts_->database.ForgetHistory();
  return name;
}

std::string Identity::ConfirmationFor(store::Change& change, std::int64_t account) const {
  return "Hello,\n\nsomebody made an account in the club with your address. If it was you, please open this page and press its "
         "button:\n\n" +
         ourselves_ + "/confirm?code=" + Accounts::Give(change, Token::Confirmation, account) +
         "\n\nThe page is there for a day. If it wasn't you, just leave this letter alone.\n";
}

// Counted for every address alike, also where there is no account.
void Identity::SendTo(store::Change& change, const Letter& letter) {
  const std::string digest = Digest(letter.to);
  change.Run("DELETE FROM letters WHERE sent <= unixepoch() - 3600");
  // The address is looked up by its digest, as the table keeps no plain one. With ten rows from
  // the last hour the eleventh letter is refused.
  if (std::get<0>(*change.First<int>("SELECT count(*) FROM letters WHERE address = ?", digest)) >= kMostLetters)
    throw Refusal{"LimitExceededException"};
  change.Run("INSERT INTO letters(address) VALUES(?)", digest);
  try {
    accounts_->letters->Send(letter);
  } catch (const std::exception&) {
    throw Refusal{"CodeDeliveryFailureException"};
  }
}

void Identity::SendConfirmation(std::string address) {
  Read(address);
  store::Change change(accounts_->database);
  const auto account = change.First<std::int64_t, bool>("SELECT id, is_confirmed FROM accounts WHERE address = ?", address);
  // Every case gets a letter, so only the owner of the mailbox learns which it was. For an account
  // still to be confirmed, ConfirmationFor replaces this beginning altogether.
  std::string text = "Hello,\n\nsomebody wants to confirm your address for the club, ";
  if (!account) text += "but there is no account with it. Perhaps you used another address?\n";
  else if (std::get<1>(*account)) text += "but that is done already. You can sign in.\n";
  else text = ConfirmationFor(change, std::get<0>(*account));
  SendTo(change, {address, "Please confirm your address", text, !account});
  change.Keep();
}

void Identity::Confirm(const std::string& token, std::string address) {
  if (!address.empty()) Read(address);
  store::Change change(accounts_->database);
  const std::int64_t account = Accounts::OpenedBy(change, Token::Confirmation, token);
  if (!change.Run("UPDATE accounts SET is_confirmed = 1 WHERE id = ? AND ? IN ('', address)", account, address))
    throw Refusal{"CodeMismatchException"};
  change.Keep();  // the token stays for its day: who opens the page twice reads the same
}

Tokens Identity::SignIn(std::string address, const std::string& password) {
  Read(address);
  if (!Guesses::Count(accounts_->database, address)) throw Refusal{"TooManyFailedAttemptsException"};
  const auto account =
      store::Change(accounts_->database)
          .First<std::int64_t, std::string, bool>("SELECT id, password, is_confirmed FROM accounts WHERE address = ?", address);
  // An unknown address goes on with an empty hash to the same comparison, as leaving early would
  // tell that there is no account.
  const auto [id, hash, isConfirmed] = account.value_or(std::tuple(0, "", false));
  if (!SlowHash::Matches(password, hash)) throw Refusal{"NotAuthorizedException"};
  store::Change change(accounts_->database);
  // The password may have been changed while the hash was compared. Without this look the old one
  // would still get tokens, after SetPassword had thrown the others out.
  if (!change.First<int>("SELECT 1 FROM accounts WHERE id = ? AND password = ?", id, hash)) throw Refusal{"NotAuthorizedException"};
  Guesses::Forget(change, address);
  if (!isConfirmed) {
    // Kept although a refusal follows: the password was right, so the cleared guesses must stay
    // cleared.
    change.Keep();
    throw Refusal{"UserNotConfirmedException"};
  }
  const Tokens tokens{Accounts::Give(change, Token::Access, id), Accounts::Give(change, Token::Refresh, id)};
  change.Keep();
  return tokens;
}

std::string Identity::Refresh(const std::string& token) {
  store::Change change(accounts_->database);
  // The refresh token is neither used up nor lengthened: 30 days after signing in one needs the
  // password again.
  const std::string access = Accounts::Give(change, Token::Access, Accounts::OpenedBy(change, Token::Refresh, token));
  change.Keep();
  return access;
}

void Identity::ForgetPassword(std::string address) {
  Read(address);
  const std::string code = NewCode(), hash = SlowHash::Of(code);
  store::Change change(accounts_->database);
  // For an unknown address the SELECT gives no row and Run gives 0. For a known one the row
  // replaces an earlier code, with tries back at 0, so only the newest code works.
  const bool isKnown =
      change.Run("INSERT OR REPLACE INTO codes(account, hash, ends) SELECT id, ?, unixepoch() + ? FROM accounts WHERE address = ?", hash,
                 kCodeLasts, address);
  std::string text = "Hello,\n\nsomebody asked for a new password for the club. ";
  if (isKnown)
    text += "If it was you, please type this code in the game within ten minutes:\n\n    " + code + "\n\nIf not, nothing changes.\n";
  else text += "There is no account with your address. Perhaps you used another one?\n";
  SendTo(change, {address, "Your new password", text, !isKnown});
  change.Keep();
}

void Identity::SetForgotten(std::string address, const std::string& password, const std::string& code) {
  Read(address);
  CheckNew(password);
  std::string hash;
  {  // the try counts before it is made: a thousand at once are five, too
    store::Change change(accounts_->database);
    // One statement counts the try and fetches the hash, so two at once can't both see the same
    // number. Tries 0 to 4 pass and become 1 to 5; the sixth finds no row, and the hash stays
    // empty.
    const auto kept = change.First<std::string>(
        "UPDATE codes SET tries = tries + 1 "
        "WHERE account = (SELECT id FROM accounts WHERE address = ?) AND tries < ? AND ends > unixepoch() RETURNING hash",
        address, kMostTries);
    if (kept) hash = std::get<0>(*kept);
    change.Keep();
  }
  if (!SlowHash::Matches(code, hash)) throw Refusal{"CodeMismatchException"};
  const std::string newHash = SlowHash::Of(password);
  store::Change change(accounts_->database);
  // Deleting is what uses up the code: of two who come with the right one, only the first gets a
  // row. A newer code has another hash and stays untouched.
  const auto account = change.First<std::int64_t>("DELETE FROM codes WHERE hash = ? RETURNING account", hash);
  if (!account) throw Refusal{"CodeMismatchException"};
  SetPassword(change, std::get<0>(*account), newHash);
  change.Run("UPDATE accounts SET is_confirmed = 1 WHERE id = ?", std::get<0>(*account));  // the code came to the address
  Guesses::Forget(change, address);
  change.Keep();
}

// Whoever got in with the old one is out. Devices stay: all they may do is read and set the consents.
void Identity::SetPassword(store::Change& change, std::int64_t account, const std::string& hash) {
  change.Run("UPDATE accounts SET password = ? WHERE id = ?", hash, account);
  // Tokens of every kind go, so the one who changed the password has to sign in again, too.
  change.Run("DELETE FROM tokens WHERE account = ?", account);
}

void Identity::ChangePassword(const std::string& token, const std::string& before, const std::string& after) {
  CheckNew(after);
  // Run before and after the slow hashes. The second time the token must still open the same
  // account with the same stored hash, else a password set in the meantime would be overwritten.
  const auto read = [&](store::Change& change) {
    const std::int64_t account = Accounts::OpenedBy(change, Token::Access, token);
    return *change.First<std::int64_t, std::string>("SELECT id, password FROM accounts WHERE id = ?", account);
  };
  const auto account = [&] {
    store::Change change(accounts_->database);
    return read(change);
  }();
  if (!SlowHash::Matches(before, std::get<1>(account))) throw Refusal{"NotAuthorizedException"};
  const std::string hash = SlowHash::Of(after);
  store::Change change(accounts_->database);
  if (read(change) != account) throw Refusal{"NotAuthorizedException"};
  SetPassword(change, std::get<0>(account), hash);
  change.Keep();
}

Profile Identity::Whose(const std::string& token) {
  store::Change change(accounts_->database);
  const auto [name, address, isConfirmed] = *change.First<std::string, std::string, bool>(
      "SELECT pseudo, address, is_confirmed FROM accounts WHERE id = ?", Accounts::OpenedBy(change, Token::Access, token));
  return {name, address, isConfirmed};
}

void Identity::Revoke(const std::string& token) {
  store::Change change(accounts_->database);
  // Any token of the account will do, whatever its kind. An unknown one makes the subselect NULL,
  // which equals nothing, so no row goes and the caller hears no complaint.
  change.Run("DELETE FROM tokens WHERE account = (SELECT account FROM tokens WHERE digest = ?)", Digest(token));
  change.Keep();
}

void Identity::Delete(const std::string& token) { accounts_->Delete(token); }

}  // namespace service::accounts
