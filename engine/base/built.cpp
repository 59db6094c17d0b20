// Apart from the other files, as it alone is compiled anew in every checkout.

#include "engine/base/files.h"

namespace engine {

std::filesystem::path Files::Built() {
  std::error_code none;
  const auto beside = std::filesystem::read_symlink("/proc/self/exe", none).parent_path() / "content";
  return std::filesystem::is_directory(beside, none) ? beside : std::filesystem::path(PETS_CONTENT);
}

}  // namespace engine
