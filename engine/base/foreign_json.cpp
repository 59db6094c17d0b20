#include "engine/base/json.h"

namespace engine {

static bool IsDeep(std::string_view text) {
  constexpr int kDeepest = 64;
  bool isQuoted = false;
  int depth = 0;
  for (std::size_t i = 0; i < text.size(); ++i) {
    const char c = text[i];
    if (c == '"') isQuoted = !isQuoted;
    else if (isQuoted) i += c == '\\';
    else if (c == '[' || c == '{') {
      if (++depth > kDeepest) return true;
    } else if (c == ']' || c == '}') --depth;
  }
  return false;
}

// Looked through beforehand: asked while it reads, the library goes through all earlier neighbours again after each object.
Json ParseForeignJson(std::string_view text) {
  return IsDeep(text) ? Json(Json::value_t::discarded) : Json::parse(text, nullptr, false);
}

}  // namespace engine
