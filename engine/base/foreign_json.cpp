// Apart from json.cpp, which also the makers of content use.
#include <stdexcept>

#include "engine/base/json.h"

namespace engine {

Json ParseForeignJson(std::string_view text) try {
  const auto look = [](int depth, Json::parse_event_t, Json&) {
    if (depth > 64) throw std::length_error("it nests too deeply");
    return true;
  };
  return Json::parse(text, look, false);
} catch (const std::length_error&) {
  return Json(Json::value_t::discarded);
}

}  // namespace engine
