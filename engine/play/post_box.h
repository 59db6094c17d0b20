#pragma once
// PostBox: a second start of the game finds that it runs already. The link that it was opened with must not be lost: it goes to the running
// game, which hears it like any other (Links::onLink).

#include <string>

namespace engine {

struct PostBox {
  static void Open();  // by whoever holds the data folder
  static bool Send(const std::string& link);
};

}  // namespace engine
