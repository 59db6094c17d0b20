/*
 * Slows down guessing: Count books each try that it lets through as wrong before it is made, and
 * Forget clears the name once the right password or code came.
 */
#include "service/accounts/guesses.h"

#include <algorithm>

#include "service/accounts/secrets.h"

namespace service::accounts {

static constexpr int kFree = 5, kLongestWait = 15 * 60;  // seconds

bool Guesses::Count(store::Database& database, const std::string& name) {
  const std::string digest = Digest(name);
  store::Change change(database);
  change.Run("DELETE FROM guesses WHERE last <= unixepoch() - 86400");
  const auto [wrong, since] =
      change.First<int, int>("SELECT wrong, unixepoch() - last FROM guesses WHERE address = ?", digest).value_or(std::tuple(0, 0));
  // The first five tries are free. With wrong at 5 the wait is 1 second, at 8 it is 8, and from 15
  // on 1 << 10 = 1024 is cut to 900.
  const int wait = wrong < kFree ? 0 : std::min(kLongestWait, 1 << std::min(wrong - kFree, 10));
  if (since < wait) return false;
  change.Run("INSERT OR REPLACE INTO guesses(address, wrong, last) VALUES(?, ?, unixepoch())", digest, wrong + 1);
  change.Keep();
  return true;
}

void Guesses::Forget(store::Change& change, const std::string& name) {
  change.Run("DELETE FROM guesses WHERE address = ?", Digest(name));
}

}  // namespace service::accounts
