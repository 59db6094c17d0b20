/*
 * Unpacks a shipped archive into a new temporary folder and hands out a shared bundle that reads
 * from it; the folder goes with the last holder. Both ways of loading run through Open, which
 * gives null on failure.
 */
#include "kit/core/misc/asset_bundles.h"

#include <cstdlib>

#include "kit/core/zip_utils.h"

namespace Quillon {

namespace fs = std::filesystem;

AssetBundle::~AssetBundle() {
  std::error_code none;
  fs::remove_all(folder_, none);
}

// A name may come from outside: it leads nowhere but into `folder`.
static std::optional<fs::path> Below(const fs::path& folder, const std::string& name) {
  // Normalized first, so that "a/../../b" shows itself as "../b" and is refused, while "a/../b" is
  // simply "b".
  const fs::path inside = fs::path(name).lexically_normal();
  if (name.empty() || inside.is_absolute() || *inside.begin() == ".." || inside == ".") return std::nullopt;
  return folder / inside;
}

std::optional<std::string> AssetBundle::Read(const std::string& file) const {
  const auto path = Below(folder_, file);
  return path ? engine::Files::Read(*path) : std::nullopt;
}

static AssetBundlesWrapper::Bundle Open(const fs::path& shipped, const std::string& name) {
  const auto archive = Below(shipped / "AssetBundles" / "CustomPlatform", name);
  std::error_code none;
  if (!archive || !fs::is_regular_file(*archive, none)) {
    engine::Log::Error("There is no such asset bundle", name);
    return nullptr;
  }
  // mkdtemp writes the final name over the X's, so the string must be changeable.
  std::string folder = (fs::temp_directory_path() / "pets-bundle-XXXXXX").string();
  if (!mkdtemp(folder.data())) return nullptr;
  // The bundle owns the folder before anything is extracted, so a failed extraction is removed on
  // return.
  auto bundle = std::make_shared<const AssetBundle>(folder);
  return Utils::ZipUtils::Extract(*archive, bundle->Folder()) ? bundle : nullptr;
}

AssetBundlesWrapper::Bundle AssetBundlesWrapper::LoadAssetBundleSync(const std::string& name) {
  return Open(engine::Files::Shipped(), name);
}
void AssetBundlesWrapper::LoadAssetBundle(engine::Tracked& owner, const std::string& name, std::function<void(Bundle)> then) {
  const auto bundle = std::make_shared<Bundle>();
  engine::Tasks::Run(
      owner, [bundle, name, shipped = engine::Files::Shipped()] { *bundle = Open(shipped, name); },
      [bundle, then = std::move(then)] { then(*bundle); });
}

}  // namespace Quillon
