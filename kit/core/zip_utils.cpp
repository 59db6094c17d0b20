/*
 * Packs folders into archives and unpacks them from a file or from bytes in memory. engine::Zip
 * does the work and writes what went wrong into a string; a string left empty counts as success,
 * anything else is logged and becomes false.
 */
#include "kit/core/zip_utils.h"

namespace Quillon::Utils {

// 512 * 1,048,576 = 536,870,912 bytes, handed to both ways of unpacking as their limit.
constexpr std::uint64_t kMostBytes = 512u << 20;

static bool Report(const char* what, const std::string& problem) {
  if (!problem.empty()) engine::Log::Error(what + problem);
  return problem.empty();
}

bool ZipUtils::Zip(const std::filesystem::path& source_folder, const std::filesystem::path& destination_zip) {
  std::string problem;
  engine::Zip::Pack(source_folder, destination_zip, &problem);
  return Report("ZipUtils::Zip, Failed zipping folder with message: ", problem);
}
bool ZipUtils::Extract(const std::filesystem::path& archive, const std::filesystem::path& destination_folder) {
  std::string problem;
  engine::Zip::Unpack(archive, destination_folder, kMostBytes, &problem);
  return Report("ZipUtils::Extract, Failed unzipping archive with message: ", problem);
}
bool ZipUtils::ExtractBytes(std::string_view archive, const std::filesystem::path& destination_folder) {
  std::string problem;
  engine::Zip::UnpackBytes(archive, destination_folder, kMostBytes, &problem);
  return Report("ZipUtils::Extract, Failed unzipping archive with message: ", problem);
}

}  // namespace Quillon::Utils
