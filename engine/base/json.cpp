#include "engine/base/json.h"

#include <charconv>

namespace engine {

Json ParseJson(std::string_view text, std::string* problem) {
  if (text.starts_with("\xEF\xBB\xBF")) text.remove_prefix(3);
  try {
    return Json::parse(text, nullptr, true, true);
  } catch (const Json::exception& error) {
    const std::string_view text = error.what();  // "[json.exception...] parse error at line 2, column 9: ..."
    if (problem) *problem = text.substr(text.find("] ") == text.npos ? 0 : text.find("] ") + 2);
    return Json(Json::value_t::discarded);
  }
}

double ShortestDouble(float value) {
  if (!std::isfinite(value)) return value;
  char digits[32];
  const auto end = std::to_chars(digits, digits + sizeof digits, value).ptr;
  double exact = value;
  std::from_chars(digits, end, exact);
  return exact;
}

void ReadContext::EnterPlace(std::size_t index) { where.push_back("[" + std::to_string(index) + "]"); }
std::string ReadContext::Where() const {
  std::string place;
  for (const std::string& part : where) place += (part.starts_with('[') ? "" : ".") + part;
  return place;
}

void ReadContext::UnknownField(const std::string& name) { Problem("there is no field \"" + name + "\""); }

void ReportUnknownFields(const Json& in, const std::vector<std::string_view>& known, ReadContext& context) {
  for (auto& [name, value] : in.items())
    if (std::find(known.begin(), known.end(), name) == known.end()) context.UnknownField(name);
}

void ReportIfLeftOut(const Json* value, ReadContext& context) {
  if (!value || value->empty() || *value == "") context.Problem("this is needed, and left out");
}

}  // namespace engine
