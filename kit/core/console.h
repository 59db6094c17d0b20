#pragma once
// Console: how everything below the developers' tools speaks to their console. In a player's game there is none, and all of this does
// nothing.

#include <string>

#include "engine/base/question.h"

namespace engine {
class Object;
}

namespace Quillon {

struct Console {
  // A page of the package's own, made from a template; none without a console.
  static inline engine::Question<engine::Object*(const std::string& name, const std::string& pageTemplate)> AddTab;
  static inline engine::Question<bool()> IsOpen;
  static inline engine::Question<void(const std::string& text)> ShowError;  // on the screen, while the console is open
  static inline engine::Question<void(const std::string& network, const std::string& type, bool reward_given)> UpdateLastAdInfo;
};

}  // namespace Quillon
