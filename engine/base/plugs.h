#pragma once
// Where the frame loop and the scenes plug into the base, which knows neither.

#include <functional>
#include <string>
#include <string_view>

namespace engine {

struct Plugs {
  // Asked by Platform::Quit; the frame loop ends the program after the frame.
  static std::function<void()> quit;
  // Calls a named operation of a named object with a text; false when there is no such object or operation.
  static std::function<bool(std::string_view object, std::string_view operation, const std::string& text)> deliver;
};

}  // namespace engine
