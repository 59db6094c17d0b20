/*
 * Lists a shipped folder and its subfolders as sorted names. The ending is compared with its dot,
 * so ".json" matches and "json" does not.
 */
#include "engine/base/content_names.h"

#include <algorithm>

#include "engine/base/files.h"

namespace engine {

std::vector<std::string> NamesIn(const std::string& folder, const std::string& ending) {
  std::vector<std::string> names;
  std::error_code none;
  const auto root = Files::Shipped() / folder;
  // With `none` passed, a folder that is missing gives an empty list instead of an exception.
  for (const auto& entry : std::filesystem::recursive_directory_iterator(root, none))
    if (entry.path().extension() == ending) names.push_back(entry.path().lexically_relative(root).replace_extension().string());
  std::sort(names.begin(), names.end());
  return names;
}

}  // namespace engine
