#include "kit/club/media/subscription_assets.h"

#include "engine/base/stages.h"
#include "engine/engine.h"
#include "engine/net/address.h"
#include "kit/club/data/subscription_data_config.h"
#include "kit/club/media/subscription_asset_loader.h"
#include "kit/core/kit_settings.h"

namespace Quillon::Subscription::Assets {

namespace fs = std::filesystem;

static std::vector<fs::path> EntriesOf(const fs::path& folder) {
  std::vector<fs::path> entries;
  std::error_code missing;
  for (const auto& entry : fs::directory_iterator(folder, missing)) entries.push_back(entry.path());
  std::ranges::sort(entries);
  return entries;
}
static void Log(const std::string& text) { engine::Log::Message("[SUBSCRIPTION ASSETS] " + text); }

// --- names and versions -------------------------------------------------------------------------

fs::path SubscriptionAssets::SubscriptionFilesPath() { return engine::Files::Persistent() / SUBSCRIPTION_FILES_FOLDER_NAME; }

int SubscriptionAssets::GetFileVersion(const std::string& fileName) {
  for (const std::string& part : engine::Split(Path(fileName).stem().string(), '_'))
    if (const auto number = engine::ParseWhole(part); number && *number != -1 && std::in_range<int>(*number))
      return static_cast<int>(*number);
  return -1;
}

// Without the folder, but with the extension.
std::string SubscriptionAssets::GetFileNameWithoutVersion(const std::string& fileName) {
  return engine::Replace(Path(fileName).filename().string(), std::to_string(GetFileVersion(fileName)), "");
}

std::string SubscriptionAssets::GetFileNameFromLink(const std::string& link) {
  const std::string path = link.substr(0, link.find_first_of("?#"));
  const Path name = Path(engine::PercentDecode(path.substr(path.rfind('/') + 1))).filename();  // never leads out of a folder
  return name == "." || name == ".." ? "" : name.string();
}

static std::string AssetOf(const std::string& fileName) {
  return fs::path(SubscriptionAssets::GetFileNameWithoutVersion(fileName)).stem().string();
}

int SubscriptionAssets::GetHighestLocalFileVersion(const Path& folder, const std::string& fileName) {
  int highest = kNoVersion;
  for (const Path& file : EntriesOf(folder))
    if (fs::is_regular_file(file) && file.extension() != ".part" && AssetOf(file.filename()) == AssetOf(fileName))
      highest = std::max(highest, GetFileVersion(file.filename()));
  return highest;
}

int SubscriptionAssets::GetHighestLocalDirectoryVersion(const Path& folder) {
  int highest = kNoVersion;
  for (const Path& one : EntriesOf(folder))
    if (fs::is_directory(one) && !EntriesOf(one).empty()) highest = std::max(highest, GetFileVersion(one.filename()));
  return highest;
}

fs::path SubscriptionAssets::GetHighestVersionFilePath(const std::string& link, const Path& folder) {
  const std::string name = GetFileNameFromLink(link);
  return folder / engine::Replace(name, std::to_string(GetFileVersion(name)), std::to_string(GetHighestLocalFileVersion(folder, name)));
}

// --- bringing everything up to date -------------------------------------------------------------

// It loses its version, and stays until the new server's is whole. Our own service is one, whatever its port.
void SubscriptionAssets::AgeMediaOfAnother() {
  const Path note = SubscriptionFilesPath() / "server";
  const std::string& server = KitSettings::Get().club_url;
  if (engine::Files::Read(note).value_or("") == server) return;
  std::error_code problem;
  for (const Path& folder : {GamesPath(), QuillclubPath(), GameScreenshotsPath()})
    for (const Path& one : EntriesOf(folder)) {
      const std::string name = one.filename();
      const int version = folder == GameScreenshotsPath() ? GameScreenshotAssets::GetZipDataVersion(name) : GetFileVersion(name);
      const Path aged = folder / engine::Replace(name, "_" + std::to_string(version), "_-1");
      if (aged == one) continue;
      fs::remove_all(aged, problem);
      fs::rename(one, aged, problem);
    }
  engine::Files::Write(note, server);
}

void SubscriptionAssets::Init(const SubscriptionData& data) {
  if (data.app_info && data.app_info->asset_loading_disabled) return Log("Asset loading disabled. Aborting...");
  std::error_code problem;
  if (!gameScreenshotAssets) fs::remove_all(IncomingPath(), problem);  // what the last run could not finish
  for (const Path& folder : {GamesPath(), QuillclubPath(), GameScreenshotsPath()}) fs::create_directories(folder, problem);
  AgeMediaOfAnother();
  gameScreenshotAssets = std::make_shared<GameScreenshotAssets>(GameScreenshotsPath(), data.R2_url_endpoint, data.screenshot_files);
  TryLoadGamesTabAssets(data.media_files ? data.media_files->app_assets : "");
  quillclubTab = data.quillclub_main_page;
  TryLoadQuillclubTabAssets();
}

void SubscriptionAssets::TryLoadGamesTabAssets(const std::string& link) {
  const std::string name = GetFileNameFromLink(link);
  if (engine::Trim(name).empty()) {
    Log("Provided media file url is invalid. Aborting...");
    return LoadNewestGamesTabConfig();
  }
  const int local = GetHighestLocalDirectoryVersion(GamesPath()), server = GetFileVersion(name);
  if (local >= server) {
    Log(engine::Format("Local media file is up to date. Local version: {0}, server version: {1}. Aborting download...", local, server));
    return LoadNewestGamesTabConfig();
  }
  if (!downloadingMedia.insert(name).second) return;
  SubscriptionAssetLoader::LoadPackage(link, name, GamesPath(),
                                       [name](bool isWhole, const Path& folder) { OnGamesPackage(name, isWhole, folder); });
}

void SubscriptionAssets::OnGamesPackage(const std::string& name, bool isWhole, const Path& folder) {
  downloadingMedia.erase(name);
  const auto before = gamesTab;
  // A package without a catalogue must not count as the newest one.
  const bool isGood = isWhole && ParseGamesTabConfig(folder / GAMES_CONFIG_FILE_NAME);
  if (!gamesTab) LoadNewestGamesTabConfig();  // the old one serves on
  if (!isWhole) return;
  if (before && isGood) before->Replace();
  std::vector<Path> useless;
  for (const Path& other : EntriesOf(GamesPath()))
    if ((other == folder) != isGood && !(before && before->Folder() == other)) useless.push_back(other);
  engine::Tasks::Run([useless] {
    std::error_code problem;
    for (const Path& one : useless) fs::remove_all(one, problem);
  });
}

void SubscriptionAssets::LoadNewestGamesTabConfig() {
  std::vector<Path> folders = EntriesOf(GamesPath());
  if (folders.empty()) return Log("No cached subscription assets exist. Cached config was not loaded...");
  std::ranges::stable_sort(folders, std::greater(), [](const Path& folder) { return GetFileVersion(folder.filename()); });
  for (const Path& folder : folders)
    if (fs::exists(folder / GAMES_CONFIG_FILE_NAME) && ParseGamesTabConfig(folder / GAMES_CONFIG_FILE_NAME)) return;
}

bool SubscriptionAssets::ParseGamesTabConfig(const Path& config) {
  const auto text = engine::Files::Read(config);
  auto catalogue = text ? GamesTabAssets::ManualConstructor(config.parent_path(), *text, gameScreenshotAssets) : nullptr;
  if (!catalogue) return engine::Log::Warning("[SUBSCRIPTION ASSETS] There is no catalogue", config.string()), false;
  gamesTab = std::move(catalogue);
  return true;
}

// Banners of another screen go at once, and those that a newer one has replaced.
void SubscriptionAssets::TryLoadQuillclubTabAssets() {
  if (!quillclubTab) return;
  std::set<std::string> kept;
  for (const QuillClubTabVisualAsset* banner : {&quillclubTab->TopBanner(), &quillclubTab->MidBanner(), &quillclubTab->BenefitsBanner()})
    for (const std::string& link : {banner->default_asset, banner->subscribed_asset}) {
      const std::string name = GetFileNameFromLink(link);
      if (name.empty()) continue;
      const int local = GetHighestLocalFileVersion(QuillclubPath(), name), server = GetFileVersion(name);
      kept.insert(GetHighestVersionFilePath(link, QuillclubPath()).filename().string());
      if (local >= server) continue;
      kept.insert(name);
      SubscriptionAssetLoader::PreloadAsset(link, QuillclubPath());
    }
  std::error_code problem;
  for (const Path& file : EntriesOf(QuillclubPath())) {
    const Path whole = file.extension() == ".part" ? file.stem() : file.filename();  // a download that is under way
    if (!kept.contains(whole.string())) fs::remove(file, problem);
  }
}

AT_MOMENT(Stop, [] { SubscriptionAssets::Forget(); });
void SubscriptionAssets::Forget() {
  gamesTab = nullptr, quillclubTab.reset(), gameScreenshotAssets = nullptr, downloadingMedia.clear();
  SubscriptionAssetLoader::Forget();
}

}  // namespace Quillon::Subscription::Assets
