/*
 * Wraps SQLite so that errors become Problem and handles close themselves. A Change locks the
 * Database's mutex, has Opened open the file and bring its tables up to date if that hasn't
 * happened yet, and begins a transaction; its queries run as Statements, and it ends with Keep or
 * a rollback. One connection serves all threads in turn, so Opened may only be called with the
 * mutex held.
 */
#include "service/store/database.h"

#include <sqlite3.h>

namespace service::store {

// The message belongs to the connection, so it is copied into the Problem before the handle is
// closed.
[[noreturn]] static void Fail(sqlite3* file) { throw Problem(file ? sqlite3_errmsg(file) : "no memory for a database"); }

static void Execute(sqlite3* file, const std::string& sql) {
  if (sqlite3_exec(file, sql.c_str(), nullptr, nullptr, nullptr) != SQLITE_OK) Fail(file);
}

void Database::Close::operator()(sqlite3* file) const { sqlite3_close(file); }

sqlite3* Database::Opened() {
  if (file_) return file_.get();
  std::filesystem::create_directories(path_.parent_path());
  std::filesystem::permissions(path_.parent_path(), std::filesystem::perms::owner_all);  // it is about people
  sqlite3* opened = nullptr;
  const int result = sqlite3_open_v2(path_.c_str(), &opened, SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE | SQLITE_OPEN_NOMUTEX, nullptr);
  // Owned before the result is looked at: SQLite can give a handle even when opening fails, and it
  // must be closed. file_ is set only after every step has worked.
  std::unique_ptr<sqlite3, Close> file(opened);
  if (result != SQLITE_OK) Fail(opened);
  sqlite3_busy_timeout(opened, 5000);  // another program may have the file open, too
  // SQLite has foreign keys off unless each connection asks for them, and ignores the request
  // inside a transaction, so this comes before TakeSteps. Without it ON DELETE CASCADE would do
  // nothing.
  Execute(opened, "PRAGMA journal_mode = WAL; PRAGMA foreign_keys = ON; PRAGMA secure_delete = ON");
  TakeSteps(opened);
  file_ = std::move(file);
  return opened;
}

void Database::ForgetHistory() {
  std::scoped_lock lock(mutex_);
  Execute(Opened(), "PRAGMA wal_checkpoint(TRUNCATE)");
}

static std::size_t VersionOf(sqlite3* file) {
  Statement asking(file, "PRAGMA user_version");
  asking.Next();
  return std::get<0>(asking.Row<std::size_t>());
}

// All or none: who closes the file without a COMMIT has changed nothing.
void Database::TakeSteps(sqlite3* file) const {
  Execute(file, "BEGIN IMMEDIATE");
  // Read under the write lock, so that two programs can't both take the same steps. A new file has
  // version 0: with two steps it runs both and becomes 2; when a third is added, only steps_[2]
  // runs.
  const std::size_t version = VersionOf(file);
  if (version > steps_.size()) throw Problem(path_.string() + " was written by a newer version");
  for (std::size_t i = version; i < steps_.size(); ++i) Execute(file, steps_[i]);
  if (version < steps_.size()) Execute(file, "PRAGMA user_version = " + std::to_string(steps_.size()));
  Execute(file, "COMMIT");
}

void Statement::End::operator()(sqlite3_stmt* statement) const { sqlite3_finalize(statement); }

Statement::Statement(sqlite3* file, std::string_view sql) {
  sqlite3_stmt* statement = nullptr;
  if (sqlite3_prepare_v2(file, sql.data(), static_cast<int>(sql.size()), &statement, nullptr) != SQLITE_OK) Fail(file);
  statement_.reset(statement);
}
void Statement::BindOne(int place, std::int64_t value) {
  if (sqlite3_bind_int64(statement_.get(), place, value) != SQLITE_OK) Fail(sqlite3_db_handle(statement_.get()));
}
void Statement::BindOne(int place, std::string_view value) {
  const char* text = value.empty() ? "" : value.data();  // no address would mean NULL
  // SQLITE_TRANSIENT has SQLite copy the text at once, so the caller's string needn't outlive this
  // call.
  if (sqlite3_bind_text(statement_.get(), place, text, static_cast<int>(value.size()), SQLITE_TRANSIENT) != SQLITE_OK)
    Fail(sqlite3_db_handle(statement_.get()));
}
bool Statement::Next() {
  const int result = sqlite3_step(statement_.get());
  if (result != SQLITE_ROW && result != SQLITE_DONE) Fail(sqlite3_db_handle(statement_.get()));
  return result == SQLITE_ROW;
}
// Columns count from 0, the places of bound values from 1.
std::int64_t Statement::Number(int column) const { return sqlite3_column_int64(statement_.get(), column); }
std::string Statement::Text(int column) const {
  // NULL comes back as an empty string. The length is asked after the text, as fetching the text
  // may convert the value.
  const auto* text = reinterpret_cast<const char*>(sqlite3_column_text(statement_.get(), column));
  return text ? std::string(text, static_cast<std::size_t>(sqlite3_column_bytes(statement_.get(), column))) : "";
}

// Immediate: whoever begins by reading could otherwise be refused later when he writes.
Change::Change(Database& database) : lock_(database.mutex_), file_(database.Opened()) { Execute(file_, "BEGIN IMMEDIATE"); }
Change::~Change() {
  // Not through Execute, which could throw out of a destructor. The mutex is released only after
  // this, when lock_ goes.
  if (!isKept_) sqlite3_exec(file_, "ROLLBACK", nullptr, nullptr, nullptr);  // fails only where SQLite has rolled back by itself
}
void Change::Keep() {
  Execute(file_, "COMMIT");
  // Set only once COMMIT has worked; if it throws, the destructor still rolls back.
  isKept_ = true;
}
int Change::Touched() const { return sqlite3_changes(file_); }
// SQLite remembers this per connection; the lock keeps other threads' inserts from coming between.
std::int64_t Change::NewId() const { return sqlite3_last_insert_rowid(file_); }

}  // namespace service::store
