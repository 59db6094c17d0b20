#pragma once
// ZipUtils: archives of folders. Archives come from the net, so extracting refuses what leaves the folder, links, absurd sizes
// and files that exist already. Touches nothing else and may run on any thread.

#include <filesystem>
#include <string_view>

namespace Quillon::Utils {

struct ZipUtils {
  static bool Zip(const std::filesystem::path& source_folder, const std::filesystem::path& destination_zip);
  static bool Extract(const std::filesystem::path& archive, const std::filesystem::path& destination_folder);
  static bool ExtractBytes(std::string_view archive, const std::filesystem::path& destination_folder);
};

}  // namespace Quillon::Utils
