#pragma once
// Content that resembles other content only says what is different: { "like": "moodiCat", "colours": { ... } }. Breeds and tables do.

#include <functional>

#include "engine/base/json.h"

namespace engine {

// The whole of it; `named` finds what it is like, which may be like another in turn.
Json WithLike(Json content, const std::function<Json(const std::string& name)>& named);

}  // namespace engine
