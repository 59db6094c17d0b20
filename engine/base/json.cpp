/*
 * Turns text into Json values and back, and holds the parts of reading that need not be made anew
 * for each type. ReadFields drives a FieldReader: HasFields first, then a Read for each described
 * field, then ReportUnknown, which relies on the names those Reads have collected. Problems go to
 * the ReadContext, whose `where` grows on entering a field and shrinks on leaving it. A value of
 * the wrong kind is reported, and reading goes on with the next field.
 */
#include "engine/base/json.h"

#include <charconv>
#include <set>
#include <sstream>

namespace engine {

Json ParseJson(std::string_view text, std::string* problem) {
  if (text.starts_with("\xEF\xBB\xBF")) text.remove_prefix(3);
  try {
    return Json::parse(text, nullptr, true, true);
  } catch (const Json::exception& error) {
    // The message lives only as long as the caught exception, so its text is copied into *problem
    // here. Everything up to the first "] " is cut off; without one the whole message stays.
    const std::string_view text = error.what();  // "[json.exception...] parse error at line 2, column 9: ..."
    if (problem) *problem = text.substr(text.find("] ") == text.npos ? 0 : text.find("] ") + 2);
    return Json(Json::value_t::discarded);
  }
}

std::vector<std::string> KeysTwice(const std::string& text) {
  std::vector<std::string> problems;
  std::vector<std::set<std::string>> open;  // the keys so far of each object that has not ended yet
  std::istringstream in(text);
  const auto look = [&](int, Json::parse_event_t event, Json& value) {
    if (event == Json::parse_event_t::object_start) open.emplace_back();
    if (event == Json::parse_event_t::object_end) open.pop_back();
    // A key comes after the start of its object, so `open` has an entry here. A failed insert
    // means that the innermost object has had this key before.
    if (event != Json::parse_event_t::key || open.back().insert(value.get<std::string>()).second) return true;
    const auto line = 1 + std::count(text.begin(), text.begin() + in.tellg(), '\n');
    problems.push_back("line " + std::to_string(line) + ": " + TextOf(value) + " stands twice in one object");
    return true;
  };
  // Only what the callback collects matters. Broken text throws nothing but ends the parse, so
  // slips behind the break are not found.
  static_cast<void>(Json::parse(in, look, false, true));
  return problems;
}

// Bytes that are not valid UTF-8 are replaced; by default the library would throw on them.
std::string TextOf(const Json& json, int indent) { return json.dump(indent, ' ', false, Json::error_handler_t::replace); }

// Goes through the shortest digits that give the same float back: 0.1f cast straight to double
// would be written as 0.10000000149011612, this way as 0.1.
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

bool FieldReader::HasFields() const {
  if (!in_.is_object()) context_.Problem("expected an object with fields");
  return in_.is_object();
}
void FieldReader::Read(const char* name, bool isNeeded, void* field, Form form) {
  if (context_.WantsUnknownFields()) known_.push_back(name);
  auto at = in_.find(name);
  // An old name counts only while the present one is missing; once one is found, later aliases are
  // passed over.
  for (auto& [old, now] : aliases_)
    if (at == in_.end() && now == name) at = in_.find(old);
  const bool isThere = at != in_.end();
  if (!isThere && !isNeeded) return;
  context_.where.emplace_back(name);
  // empty() holds for null, [] and {}, but not for "", hence the comparison; 0 and false count as
  // filled in.
  if (isNeeded && context_.WantsNeededFields() && (!isThere || at->empty() || *at == ""))  // an empty value is as good as none
    context_.Problem("this is needed, and left out");
  if (isThere) form(*at, field, context_);
  context_.where.pop_back();
}
void FieldReader::ReportUnknown() const {
  if (!context_.WantsUnknownFields()) return;
  for (auto& [name, value] : in_.items()) {
    const bool isOld = std::any_of(aliases_.begin(), aliases_.end(), [&](const Alias& alias) { return alias.first == name; });
    if (!isOld && std::find(known_.begin(), known_.end(), name) == known_.end()) context_.UnknownField(name);
  }
}

void ReportUnknownValue(const Json& in, std::string_view type, ReadContext& context) {
  context.Problem("unknown value " + TextOf(in) + " of " + std::string(type));
}

void JsonForm<bool>::Read(const Json& in, bool& value, ReadContext& context) {
  if (in.is_boolean()) value = in.get<bool>();
  else if (in.is_number()) value = in.get<double>() != 0;
  else context.Problem("expected true or false");
}
void JsonForm<std::string>::Read(const Json& in, std::string& value, ReadContext& context) {
  if (in.is_string()) value = in.get<std::string>();
  else if (in.is_null()) value.clear();
  else context.Problem("expected a text");
}
void JsonForm<Color>::Read(const Json& in, Color& value, ReadContext& context) {
  if (in.is_string()) {
    const auto& text = in.get_ref<const std::string&>();
    if ((text.size() != 7 && text.size() != 9) || text[0] != '#' || text.find_first_not_of("0123456789abcdefABCDEF", 1) != text.npos)
      context.Problem("expected a colour like \"#ffcb45\", not " + TextOf(in));
    value = Color::FromHex(text.c_str());
  } else {
    // Starting from the present colour lets a short list keep the rest: [1, 0, 0] leaves alpha as
    // it was.
    Vec4 v(value.r, value.g, value.b, value.a);
    ReadJson(in, v, context);
    value = {v.x, v.y, v.z, v.w};
  }
}
// These belong to the extern templates in json.h: a type listed there but not here would fail to
// link.
template struct JsonForm<int>;
template struct JsonForm<float>;
template struct JsonForm<std::vector<std::string>>;
template struct JsonVector<2, Vec2>;
template struct JsonVector<3, Vec3>;
template struct JsonVector<4, Vec4>;

}  // namespace engine
