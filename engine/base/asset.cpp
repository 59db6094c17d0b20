#include "engine/base/asset.h"

#include <cassert>

#include "engine/base/files.h"
#include "engine/base/like.h"
#include "engine/base/log.h"

namespace engine {

void FileContext::Problem(const std::string& text) { Log::Error(text, where.empty() ? file_ : file_ + ": " + Where().substr(1)); }

bool ReadTableText(std::string_view type, const std::string& name, Json& out) {
  const auto fileOf = [type](const std::string& table) { return Files::Shipped() / "tables" / type / (table + ".json"); };
  const auto read = [&](const std::string& table) {
    std::string problem = "There is no such table";
    const auto text = Files::Read(fileOf(table));
    Json json = text ? ParseJson(*text, &problem) : Json(Json::value_t::discarded);
    if (json.is_discarded()) Log::Error(table == name ? problem : "like \"" + table + "\": " + problem, fileOf(name).string());
    return json;
  };
  out = read(name);
  if (out.is_discarded()) return false;
  out = WithLike(std::move(out), read);
  return true;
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
