#pragma once
// AssetBundlesWrapper: archives of files that are shipped with the app and only opened when somebody needs them.
//
//   if (const auto bundle = AssetBundlesWrapper::LoadAssetBundleSync("stickers")) text = bundle->Read("names.json");

#include <filesystem>
#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "engine/base/ref.h"

namespace Quillon {

// An opened archive. Its files are there for as long as somebody holds it.
class AssetBundle {
 public:
  explicit AssetBundle(std::filesystem::path folder) : folder_(std::move(folder)) {}
  ~AssetBundle();
  AssetBundle(const AssetBundle&) = delete;
  const std::filesystem::path& Folder() const { return folder_; }
  std::optional<std::string> Read(const std::string& file) const;

 private:
  std::filesystem::path folder_;
};

struct AssetBundlesWrapper {
  using Bundle = std::shared_ptr<const AssetBundle>;  // none when it cannot be loaded
  static Bundle LoadAssetBundleSync(const std::string& name);
  static void LoadAssetBundle(engine::Tracked& owner, const std::string& name, std::function<void(Bundle)> then);
};

}  // namespace Quillon
