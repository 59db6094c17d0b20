#pragma once
// Links: addresses with which the system opens the program, at its start (--link) and while it runs.

#include <string>

#include "engine/base/signal.h"

namespace engine {

struct Links {
  static inline std::string openedWith;  // empty without one
  static inline constinit Signal<const std::string&> onLink;
};

}  // namespace engine
