#pragma once
// What content holds of one kind, found by looking: a list of everything that is kept by hand forgets something.

#include <string>
#include <vector>

namespace engine {

// The names of all files of this kind in a shipped folder and the folders below it, in order and without their ending: "wardrobe/podium".
std::vector<std::string> NamesIn(const std::string& folder, const std::string& ending = ".json");

}  // namespace engine
