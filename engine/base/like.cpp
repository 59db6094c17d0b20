#include "engine/base/like.h"

#include <set>

namespace engine {

Json WithLike(Json content, const std::function<Json(const std::string& name)>& named) {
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
