#pragma once
// What is wrong with the content, one line each: "art/room/ball.svg:12: ..." The build says it and goes on.

#include <string>
#include <vector>

namespace forge {

struct Problems {
  std::vector<std::string> lines;
  bool unusable = false;  // the game can't do without what is missing
  void Add(const std::string& place, const std::string& text) { lines.push_back(place + ": " + text); }
};

}  // namespace forge
