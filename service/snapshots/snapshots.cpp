/*
 * Keeps testers, their sessions and their shared archives: rows in SQLite, the archives as files
 * in the same folder, named by row id. LogIn turns a password into a token that IsLoggedIn accepts
 * until it ends. List hands out a permission for each snapshot, and Open takes that in place of a
 * login. Keep, List and Delete don't ask who calls, so the caller checks IsLoggedIn first. Archive
 * files are touched only while a Change is open, so no two methods of one object get at them at
 * once.
 */
#include "service/snapshots/snapshots.h"

#include <stdexcept>

#include "engine/base/files.h"
#include "service/accounts/guesses.h"
#include "service/accounts/secrets.h"

namespace service::snapshots {

using accounts::Digest;
using accounts::Guesses;
using accounts::NewToken;
using accounts::SlowHash;

// AUTOINCREMENT keeps the id of a deleted snapshot from being given out again, so a new archive
// doesn't take the file name of an old one.
static const std::vector<std::string> kTables{R"(
  CREATE TABLE testers(id INTEGER PRIMARY KEY, name TEXT NOT NULL UNIQUE, password TEXT NOT NULL);
  CREATE TABLE sessions(
    digest TEXT PRIMARY KEY,
    tester INTEGER NOT NULL REFERENCES testers ON DELETE CASCADE,
    ends INTEGER NOT NULL) WITHOUT ROWID;
  CREATE TABLE snapshots(
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    bundle TEXT NOT NULL,
    name TEXT NOT NULL,
    made INTEGER NOT NULL DEFAULT (unixepoch()),
    UNIQUE(bundle, name));
  CREATE TABLE permissions(
    digest TEXT PRIMARY KEY,
    snapshot INTEGER NOT NULL REFERENCES snapshots ON DELETE CASCADE,
    ends INTEGER NOT NULL) WITHOUT ROWID;
)",
                                              Guesses::kTable};

Snapshots::Snapshots(const std::filesystem::path& folder) : folder_(folder), database_(folder / "snapshots.db", kTables) {}

// --- testers ------------------------------------------------------------------------------------

// A new password ends what was opened with the old one.
void Snapshots::SetTester(const std::string& name, const std::string& password) {
  // Hashed before the Change begins, or everybody else would wait for the database meanwhile.
  const std::string kept = SlowHash::Of(password);
  store::Change change(database_);
  // Deleted and inserted instead of updated: the cascade takes the tester's sessions along.
  change.Run("DELETE FROM testers WHERE name = ?", name);
  change.Run("INSERT INTO testers(name, password) VALUES(?, ?)", name, kept);
  Guesses::Forget(change, name);
  change.Keep();
}

std::optional<std::string> Snapshots::LogIn(const std::string& name, const std::string& password) {
  if (!Guesses::Count(database_, name)) return std::nullopt;
  // Read in a Change of its own that ends before the slow hash, which so holds nobody up.
  std::optional<std::tuple<std::int64_t, std::string>> tester;
  {
    store::Change change(database_);
    tester = change.First<std::int64_t, std::string>("SELECT id, password FROM testers WHERE name = ?", name);
  }
  // An unknown name goes through Matches, too, and is then refused by !tester whatever the
  // outcome.
  if (!SlowHash::Matches(password, tester ? std::get<1>(*tester) : "") || !tester) return std::nullopt;
  store::Change change(database_);
  Guesses::Forget(change, name);
  change.Run("DELETE FROM sessions WHERE ends <= unixepoch()");
  const std::string token = NewToken();
  // Good for 43200 seconds, 12 hours. The table holds only the digest; the token itself goes to
  // the caller alone.
  change.Run("INSERT INTO sessions(digest, tester, ends) VALUES(?, ?, unixepoch() + 43200)", Digest(token), std::get<0>(*tester));
  change.Keep();
  return token;
}

bool Snapshots::IsLoggedIn(const std::string& token) {
  store::Change change(database_);
  return change.First<std::int64_t>("SELECT tester FROM sessions WHERE digest = ? AND ends > unixepoch()", Digest(token)).has_value();
}

// --- snapshots ----------------------------------------------------------------------------------

static std::optional<std::int64_t> Find(store::Change& change, const std::string& bundle, const std::string& name) {
  const auto row = change.First<std::int64_t>("SELECT id FROM snapshots WHERE bundle = ? AND name = ?", bundle, name);
  return row ? std::optional(std::get<0>(*row)) : std::nullopt;
}

// The old one stays until the new one is whole.
void Snapshots::Keep(const std::string& bundle, const std::string& name, const std::string& archive) {
  store::Change change(database_);
  const auto old = Find(change, bundle, name);
  // The old row goes first, or UNIQUE(bundle, name) would refuse the new one. With 7 as the old
  // and highest id, the new row gets 8: 8.zip is written, the change is kept, and only then 7.zip
  // goes. If writing fails, the rollback brings row 7 back, and its file was never touched.
  if (old) change.Run("DELETE FROM snapshots WHERE id = ?", *old);
  change.Run("INSERT INTO snapshots(bundle, name) VALUES(?, ?)", bundle, name);
  if (!engine::Files::Write(ArchiveOf(change.NewId()), archive)) throw std::runtime_error("there is no room for a snapshot");
  change.Keep();
  if (old) engine::Files::Delete(ArchiveOf(*old));
}

std::vector<Listed> Snapshots::List(const std::string& bundle) {
  store::Change change(database_);
  change.Run("DELETE FROM permissions WHERE ends <= unixepoch()");
  std::vector<Listed> all;
  for (const auto& [id, name, made] : change.Rows<std::int64_t, std::string, std::string>(
           "SELECT id, name, datetime(made, 'unixepoch') FROM snapshots WHERE bundle = ? ORDER BY id", bundle)) {
    all.push_back({name, made, NewToken()});
    // Inserting within the loop is fine, as Rows has read everything beforehand. Each listing
    // makes new permissions, good for 600 seconds; earlier ones run on until their own end.
    change.Run("INSERT INTO permissions(digest, snapshot, ends) VALUES(?, ?, unixepoch() + 600)", Digest(all.back().permission), id);
  }
  change.Keep();
  return all;
}

std::optional<std::string> Snapshots::Open(const std::string& permission) {
  store::Change change(database_);
  const auto row =
      change.First<std::int64_t>("SELECT snapshot FROM permissions WHERE digest = ? AND ends > unixepoch()", Digest(permission));
  // Read while the Change still holds the lock, so that Delete or Keep can't remove the file in
  // between. A permission isn't used up by this.
  return row ? engine::Files::Read(ArchiveOf(std::get<0>(*row))) : std::nullopt;
}

bool Snapshots::Delete(const std::string& bundle, const std::string& name) {
  store::Change change(database_);
  const auto id = Find(change, bundle, name);
  if (!id) return false;
  change.Run("DELETE FROM snapshots WHERE id = ?", *id);
  // Kept before the file goes, since a rollback could bring back the row but not the archive.
  change.Keep();
  return engine::Files::Delete(ArchiveOf(*id));
}

}  // namespace service::snapshots
