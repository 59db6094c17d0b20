#include "kit/club/media/subscription_asset_loader.h"

#include <fstream>

#include "engine/draw/picture.h"
#include "engine/engine.h"
#include "kit/club/club_host.h"
#include "kit/club/media/subscription_assets.h"
#include "kit/core/zip_utils.h"

namespace Quillon::Subscription::Assets {

namespace fs = std::filesystem;

// Headless runs wait for what is on its way.
static engine::HttpRequest DownloadTo(const std::string& link, const fs::path& file) {
  engine::HttpRequest request = engine::HttpRequest::Download(ClubHost::Url(link));
  request.toFile = file;
  return request;
}

// --- single files -------------------------------------------------------------------------------

fs::path SubscriptionAssetLoader::GetFilePath(const std::string& link, const Path& folder) {
  return folder / SubscriptionAssets::GetFileNameFromLink(link);
}

void SubscriptionAssetLoader::PreloadAsset(const std::string& link, const Path& folder) {
  if (SubscriptionAssets::GetFileNameFromLink(link).empty() || IsLoading(link)) return;
  if (const Path file = GetFilePath(link, folder); !IsValidImage(file)) DownloadAsset(link, file);
}

void SubscriptionAssetLoader::DownloadAsset(const std::string& link, const Path& file) {
  loadingAssets.insert(link);
  const auto awaiting = std::make_shared<engine::Awaiting>();
  engine::Http::Send(engine::Program(), DownloadTo(link, file), [link, awaiting](const engine::HttpAnswer& answer) {
    if (!answer.IsSuccess()) engine::Log::Warning("[SUBSCRIPTION ASSETS] " + answer.error, link);
    loadingAssets.erase(link);
  });
}

bool SubscriptionAssetLoader::IsValidImage(const Path& file) {
  std::ifstream in(file, std::ios::binary);
  char first[8] = {};
  in.read(first, sizeof first);
  return engine::KindOfPicture({first, static_cast<std::size_t>(in.gcount())}) != engine::PictureKind::None;
}

// --- textures -----------------------------------------------------------------------------------

static engine::Pixels ReadPicture(const fs::path& file) {
  const auto bytes = engine::Files::Read(file);
  engine::Pixels pixels = bytes ? engine::DecodePicture(*bytes) : engine::Pixels();
  if (bytes && pixels.IsEmpty()) engine::Log::Warning("[SUBSCRIPTION ASSETS] Could not read texture: " + file.string());
  return pixels;
}

std::shared_ptr<engine::Texture> SubscriptionAssetLoader::LoadTexture(const Path& file) {
  const engine::Pixels pixels = ReadPicture(file);
  return pixels.IsEmpty() ? nullptr : engine::Texture::FromPixels(pixels.width, pixels.height, pixels.rgba.data());
}

// A page asks for dozens of pictures at once: the card gets a few a frame.
static engine::Routine HandOver(std::shared_ptr<engine::Texture> texture, SubscriptionAssetLoader::OnTexture then) {
  const engine::Awaiting awaiting;
  const auto isReady = [&texture] { return texture->PrepareAhead(); };
  if (!isReady()) co_await engine::Until(isReady);
  then(std::move(texture));
}

void SubscriptionAssetLoader::LoadTextureAsync(const Path& file, OnTexture then) {
  const auto pixels = std::make_shared<engine::Pixels>();
  const auto awaiting = std::make_shared<engine::Awaiting>();
  const auto onRead = [pixels, awaiting, then = std::move(then)] {
    if (pixels->IsEmpty()) return then(nullptr);
    auto texture = engine::Texture::Later(pixels->width, pixels->height, [pixels] {
      return engine::Texture::Contents{std::move(pixels->rgba), true};
    });
    engine::Routines::Start(engine::Program(), HandOver(std::move(texture), then));
  };
  engine::Tasks::Run(
      engine::Program(), [pixels, file] { *pixels = ReadPicture(file); }, onRead);
}

// --- packages -----------------------------------------------------------------------------------

void SubscriptionAssetLoader::LoadPackage(const std::string& link, const std::string& mediaFileName, const Path& folder, OnFolder then) {
  const Path archive = SubscriptionAssets::IncomingPath() / Path(mediaFileName).replace_extension("zip");
  const auto awaiting = std::make_shared<engine::Awaiting>();
  engine::Http::Send(engine::Program(), DownloadTo(link, archive), [=](const engine::HttpAnswer& answer) {
    static_cast<void>(awaiting);
    if (answer.IsSuccess()) return ExtractMedia(mediaFileName, folder, archive, then);
    engine::Log::Warning("[SUBSCRIPTION ASSETS] Failed downloading media file from url: '" + link + "'...");
    if (!answer.error.empty()) engine::Log::Warning(answer.error);
    then(false, {});
  });
}

// On a worker. A package takes its place only when all of it is there, and so replaces what a broken disk may have left.
static bool Unpack(const fs::path& archive, const fs::path& place) {
  std::error_code problem;
  const fs::path aside = fs::path(archive).replace_extension();
  fs::remove_all(aside, problem);
  bool isWhole = Utils::ZipUtils::Extract(archive, aside);
  if (isWhole) {
    fs::remove_all(place, problem);
    fs::create_directories(place.parent_path(), problem);
    fs::rename(aside, place, problem);
    isWhole = !problem;
  }
  fs::remove_all(aside, problem);
  fs::remove(archive, problem);
  return isWhole;
}

void SubscriptionAssetLoader::ExtractMedia(const std::string& mediaFileName, const Path& folder, const Path& archive, OnFolder then) {
  const Path place = GetPathForMediaExtraction(mediaFileName, folder);
  const auto isWhole = std::make_shared<bool>(false);
  const auto awaiting = std::make_shared<engine::Awaiting>();
  engine::Tasks::Run(
      engine::Program(), [=] { *isWhole = Unpack(archive, place); },
      [=] {
        const std::string what = "downloaded media file '" + mediaFileName + "' to '" + place.string() + "'";
        if (*isWhole) engine::Log::Message("[SUBSCRIPTION ASSETS] Successfully extracted " + what);
        else engine::Log::Warning("[SUBSCRIPTION ASSETS] Failed extracting " + what);
        static_cast<void>(awaiting);
        then(*isWhole, place);
      });
}

}  // namespace Quillon::Subscription::Assets
