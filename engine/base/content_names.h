#pragma once
// What content holds of one kind, found by looking: a list of everything that is kept by hand forgets something.

#include <algorithm>
#include <vector>

#include "engine/base/files.h"

namespace engine {

// The names of all files of this kind in a shipped folder and the folders below it, in order and without their ending: "wardrobe/podium".
inline std::vector<std::string> NamesIn(const std::string& folder, const std::string& ending = ".json") {
  std::vector<std::string> names;
  std::error_code none;
  const auto root = Files::Shipped() / folder;
  for (const auto& entry : std::filesystem::recursive_directory_iterator(root, none))
    if (entry.path().extension() == ending) names.push_back(entry.path().lexically_relative(root).replace_extension().string());
  std::sort(names.begin(), names.end());
  return names;
}

}  // namespace engine
