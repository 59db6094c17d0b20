#pragma once
// Background: what covers the whole game lets it rest, just as a hidden window does.

namespace engine {

struct Background {
  static void Rest(bool rests);  // pause hooks, then no frames; resume hooks
};

}  // namespace engine
