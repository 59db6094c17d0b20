/*
 * Turns names in content into loaded tables and keeps the list of table types. TableRecord::Load
 * calls ReadTable, which reads the named file, lets WithLike fetch further tables through the same
 * reader, and has the type's form fill the record from the result. Load functions enter the list
 * through TableTypes::Add.
 */
#include "engine/base/asset.h"

#include <cassert>

#include "engine/base/files.h"
#include "engine/base/like.h"
#include "engine/base/log.h"

namespace engine {

void FileContext::Problem(const std::string& text) { Log::Error(text, where.empty() ? file_ : file_ + ": " + Where().substr(1)); }

// Null counts as the empty name, so it means no asset and is no problem. Otherwise the pointer
// leads into `in` and lasts no longer than it.
const std::string* AssetName(const Json& in, ReadContext& context) {
  static const std::string none;
  if (in.is_null()) return &none;
  if (!in.is_string()) context.Problem("expected a name");
  return in.get_ptr<const std::string*>();
}
void ReportMissingAsset(const std::string& name, std::string_view type, ReadContext& context) {
  context.Problem("there is no " + std::string(type) + " named " + TextOf(name));
}

bool ReadTable(std::string_view type, const std::string& name, void* record, FieldReader::Form form) {
  const auto fileOf = [type](const std::string& table) { return Files::Shipped() / "tables" / type / (table + ".json"); };
  const auto read = [&](const std::string& table) {
    std::string problem = "There is no such table";
    const auto text = Files::Read(fileOf(table));
    Json json = text ? ParseJson(*text, &problem) : Json(Json::value_t::discarded);
    if (json.is_discarded()) Log::Error(table == name ? problem : "like \"" + table + "\": " + problem, fileOf(name).string());
    return json;
  };
  Json json = read(name);
  if (json.is_discarded()) return false;
  FileContext context("tables/" + std::string(type) + "/" + name + ".json");
  // Problems that the form finds go to the context and leave the result true; false means that the
  // table itself could not be read or parsed.
  form(WithLike(std::move(json), read), record, context);
  return true;
}

namespace {
std::map<std::string, TableTypes::Load, std::less<>>& KnownTables() {
  // Made on the first call, as Add runs while static members in other files are being initialized,
  // in no fixed order.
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
