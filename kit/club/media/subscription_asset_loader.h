#pragma once
// SubscriptionAssetLoader: fetches the club's files, unpacks its packages and turns pictures into textures. Links may be paths, which lead
// to the club's own service. Only small things happen on the main thread.

#include <filesystem>
#include <functional>
#include <memory>
#include <set>
#include <string>

#include "engine/base/ref.h"
#include "engine/draw/texture.h"

namespace Quillon::Subscription::Assets {

class SubscriptionAssetLoader {
 public:
  using Path = std::filesystem::path;
  using OnTexture = std::function<void(std::shared_ptr<engine::Texture>)>;  // gets none when there is no readable picture
  using OnFolder = std::function<void(bool isWhole, const Path& folder)>;

  static bool IsLoading(const std::string& link) { return loadingAssets.contains(link); }
  static void PreloadAsset(const std::string& link, const Path& folder);  // unless it is there already, or on its way
  static Path GetFilePath(const std::string& link, const Path& folder);
  static bool IsValidImage(const Path& file);  // as its first bytes say
  static std::shared_ptr<engine::Texture> LoadTexture(const Path& file);
  static void LoadTextureAsync(const Path& file, OnTexture then);

  // The package becomes the folder `folder`/`mediaFileName` without its extension, whole or not at all.
  static void LoadPackage(const std::string& link, const std::string& mediaFileName, const Path& folder, OnFolder then);
  static Path GetPathForMediaExtraction(const std::string& mediaFileName, const Path& folder) {
    return folder / Path(mediaFileName).replace_extension();
  }

  static void Forget() { loadingAssets.clear(); }

 private:
  static void DownloadAsset(const std::string& link, const Path& file);
  static void ExtractMedia(const std::string& mediaFileName, const Path& folder, const Path& archive, OnFolder then);
  static inline std::set<std::string> loadingAssets;
};

}  // namespace Quillon::Subscription::Assets
