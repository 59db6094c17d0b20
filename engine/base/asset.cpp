#include "engine/base/asset.h"

#include <cassert>

#include "engine/base/files.h"
#include "engine/base/log.h"

namespace engine {

void FileContext::Problem(const std::string& text) { Log::Error(text, where.empty() ? file_ : file_ + ": " + Where().substr(1)); }

bool ReadTableText(std::string_view type, const std::string& name, Json& out) {
  const auto file = Files::Shipped() / "tables" / type / (name + ".json");
  const auto text = Files::Read(file);
  if (!text) {
    Log::Error("There is no such table", file.string());
    return false;
  }
  std::string problem;
  out = ParseJson(*text, &problem);
  if (!out.is_discarded()) return true;
  Log::Error(problem, file.string());
  return false;
}

namespace {
std::map<std::string, TableTypes::Load, std::less<>>& KnownTables() {
  static auto* known = new std::map<std::string, TableTypes::Load, std::less<>>;
  return *known;
}
}  // namespace

bool TableTypes::Add(std::string_view type, Load load) {
  const bool isNew = KnownTables().emplace(type, load).second;
  assert(isNew);  // two types of one name would share a folder, and the check would read it as one of them
  return isNew;
}
const std::map<std::string, TableTypes::Load, std::less<>>& TableTypes::All() { return KnownTables(); }

}  // namespace engine
