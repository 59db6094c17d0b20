#pragma once
// Guesses: how often somebody tried a password in vain, counted for every name alike, known or not. Whoever forgets is patient with himself
// a few times. Then each wrong password is followed by twice the wait, up to a quarter of an hour.

#include <string>

#include "service/store/database.h"

namespace service::accounts {

struct Guesses {
  // A step of the database that they are counted in.
  static constexpr const char* kTable =
      "CREATE TABLE guesses(address TEXT PRIMARY KEY, wrong INTEGER NOT NULL, last INTEGER NOT NULL) WITHOUT ROWID";
  // Before the password is looked at: a thousand guesses at once are a thousand, too. False: it is too early for another one.
  static bool Count(store::Database& database, const std::string& name);
  static void Forget(store::Change& change, const std::string& name);
};

}  // namespace service::accounts
