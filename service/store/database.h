#pragma once
// Database: what a corner of the service keeps in a file of its own, with SQLite. Whoever reads or writes opens a Change: it has the
// database to itself, and all that was done in it counts together once it is kept, or not at all.
//
//   store::Database database(place.data / "toys/toys.db", {"CREATE TABLE toys(id INTEGER PRIMARY KEY, name TEXT NOT NULL)"});
//
//   store::Change change(database);
//   change.Run("INSERT INTO toys(name) VALUES(?)", name);
//   for (const auto& [id, name] : change.Rows<std::int64_t, std::string>("SELECT id, name FROM toys")) ...
//   change.Keep();
//
// The first Change opens the file, in a folder that only its owner may read; where that fails, the next one tries again.
// Values only ever travel beside the SQL, never in it. Whatever goes wrong (a full disk, a broken rule) throws store::Problem, and the
// database is as it was before.

#include <cstdint>
#include <filesystem>
#include <memory>
#include <mutex>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <tuple>
#include <vector>

struct sqlite3;
struct sqlite3_stmt;

namespace service::store {

struct Problem : std::runtime_error {
  using runtime_error::runtime_error;
};

class Database {
 public:
  // Each step is SQL that brings the file from one version to the next. Old steps stay as they are: a new version adds one.
  Database(std::filesystem::path path, std::vector<std::string> steps) : path_(std::move(path)), steps_(std::move(steps)) {}
  void ForgetHistory();  // what was deleted can still be read in the journal until then

 private:
  friend class Change;
  sqlite3* Opened();
  void TakeSteps(sqlite3* file) const;
  struct Close {
    void operator()(sqlite3* file) const;
  };
  const std::filesystem::path path_;
  const std::vector<std::string> steps_;
  std::mutex mutex_;
  std::unique_ptr<sqlite3, Close> file_;
};

// One question or order, with its values.
class Statement {
 public:
  Statement(sqlite3* file, std::string_view sql);
  template <class... Values>
  void Bind(const Values&... values) {
    int place = 0;
    (BindOne(++place, values), ...);
  }
  bool Next();  // to the next row; false after the last
  template <class... Columns>
  std::tuple<Columns...> Row() const {
    return [&]<int... Places>(std::integer_sequence<int, Places...>) { return std::tuple<Columns...>(Read<Columns>(Places)...); }
    (std::make_integer_sequence<int, sizeof...(Columns)>());
  }

 private:
  void BindOne(int place, std::int64_t value);
  void BindOne(int place, std::string_view value);
  template <class Value>
  Value Read(int column) const {
    if constexpr (std::is_same_v<Value, std::string>) return Text(column);
    else return static_cast<Value>(Number(column));
  }
  std::int64_t Number(int column) const;
  std::string Text(int column) const;
  struct End {
    void operator()(sqlite3_stmt* statement) const;
  };
  std::unique_ptr<sqlite3_stmt, End> statement_;
};

class Change {
 public:
  explicit Change(Database& database);
  ~Change();
  Change(const Change&) = delete;
  void Keep();

  // How many rows it touched.
  template <class... Values>
  int Run(std::string_view sql, const Values&... values) {
    Statement statement(file_, sql);
    statement.Bind(values...);
    while (statement.Next()) {
    }
    return Touched();
  }
  template <class... Columns, class... Values>
  std::vector<std::tuple<Columns...>> Rows(std::string_view sql, const Values&... values) {
    Statement statement(file_, sql);
    statement.Bind(values...);
    std::vector<std::tuple<Columns...>> rows;
    while (statement.Next()) rows.push_back(statement.template Row<Columns...>());
    return rows;
  }
  template <class... Columns, class... Values>
  std::optional<std::tuple<Columns...>> First(std::string_view sql, const Values&... values) {
    Statement statement(file_, sql);
    statement.Bind(values...);
    if (!statement.Next()) return std::nullopt;
    return statement.template Row<Columns...>();
  }
  std::int64_t NewId() const;  // of the row that was inserted last

 private:
  int Touched() const;
  std::unique_lock<std::mutex> lock_;
  sqlite3* file_;
  bool isKept_ = false;
};

}  // namespace service::store
