#pragma once
// Snapshots: saved games that testers share. Their logins are their own and open no parent's account; whoever runs the service makes them:
//
//   club-service --data DIR --tester NAME      the password is read from standard input

#include <filesystem>
#include <optional>
#include <string>
#include <vector>

#include "service/store/database.h"

namespace service::snapshots {

struct Listed {
  std::string name, made;  // made: universal time, "2026-12-24 17:05:09"
  std::string permission;  // opens this one for a few minutes
};

// Names are whatever testers call their games; no file is named after them.
class Snapshots {
 public:
  explicit Snapshots(const std::filesystem::path& folder);

  void SetTester(const std::string& name, const std::string& password);  // he needn't wait after wrong guesses any more
  std::optional<std::string> LogIn(const std::string& name, const std::string& password);  // a token
  bool IsLoggedIn(const std::string& token);

  void Keep(const std::string& bundle, const std::string& name, const std::string& archive);
  std::vector<Listed> List(const std::string& bundle);
  std::optional<std::string> Open(const std::string& permission);  // the archive
  bool Delete(const std::string& bundle, const std::string& name);

 private:
  std::filesystem::path ArchiveOf(std::int64_t id) const { return folder_ / (std::to_string(id) + ".zip"); }
  const std::filesystem::path folder_;
  store::Database database_;
};

}  // namespace service::snapshots
