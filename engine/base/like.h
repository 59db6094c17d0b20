#pragma once
// Content that resembles other content only says what is different: { "like": "moodiCat", "colours": { ... } }. Breeds and tables do.

#include <set>

#include "engine/base/json.h"

namespace engine {

// The whole of it; `named` finds what it is like, which may be like another in turn.
template <class Find>
Json WithLike(Json content, const Find& named) {
  std::set<std::string> met;
  for (auto like = content.find("like"); like != content.end() && like->is_string(); like = content.find("like")) {
    const std::string name = *like;
    if (!met.insert(name).second) break;  // a circle: "like" stays, and is reported as a field that nobody knows
    content.erase(like);
    Json whole = named(name);
    whole.merge_patch(content);
    content = std::move(whole);
  }
  return content;
}

}  // namespace engine
