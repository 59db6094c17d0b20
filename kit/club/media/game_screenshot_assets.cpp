/*
 * Keeps game screenshots as folders named like the server's packages. A load compares the saved
 * version with the listed one, asks for the package's address, downloads it and then deletes older
 * folders. The game's loading flag goes up before the request and falls on each way out, because a
 * further load returns at once while it stands. The callbacks hold this object through
 * shared_from_this, so a shared_ptr must own it.
 */
#include "kit/club/media/game_screenshot_assets.h"

#include "engine/engine.h"
#include "kit/club/club_host.h"
#include "kit/club/media/games_tab_assets.h"
#include "kit/club/media/subscription_asset_loader.h"

namespace Quillon::Subscription::Assets {

namespace fs = std::filesystem;

GameScreenshotAssets::GameScreenshotAssets(fs::path screenshotsPath, std::string urlGenerator, std::vector<std::string> data)
    : ScreenshotsPath(std::move(screenshotsPath)), urlGeneratorLink(std::move(urlGenerator)), gameScreenshotData(std::move(data)) {}

// --- which packages there are -------------------------------------------------------------------

static bool IsOf(const std::string& package, int gameID) { return package.starts_with(std::to_string(gameID) + "_"); }

int GameScreenshotAssets::GetZipDataVersion(const std::string& data) {
  const auto parts = engine::Split(data, '_');
  // Needs exactly two parts and a number that fits an int: "12_3" gives 3, while "12" and "" give
  // -1, which thus also stands for no package.
  const auto version = parts.size() == 2 ? engine::ParseWhole(parts[1]) : std::nullopt;
  return version && std::in_range<int>(*version) ? static_cast<int>(*version) : -1;
}

std::string GameScreenshotAssets::GetDownloadedZipData(int gameID) const {
  // IsOf compares with the underscore, so game 1 doesn't take "12_3".
  const auto found = std::ranges::find_if(gameScreenshotData, [gameID](const std::string& package) { return IsOf(package, gameID); });
  return found == gameScreenshotData.end() ? "" : *found;
}

std::vector<std::string> GameScreenshotAssets::SavedOf(int gameID) const {
  std::vector<std::string> saved;
  std::error_code missing;
  // With the error code, a folder that doesn't exist yet gives an empty loop instead of an
  // exception.
  for (const auto& entry : fs::directory_iterator(ScreenshotsPath, missing))
    if (entry.is_directory(missing) && IsOf(entry.path().filename(), gameID)) saved.push_back(entry.path().filename());
  // By number and not by name, so "12_10" comes before "12_9". GetSavedZipData and
  // DeleteOldZipVersions rely on the newest being first.
  std::ranges::sort(saved, std::greater(), GetZipDataVersion);
  return saved;
}

std::string GameScreenshotAssets::GetSavedZipData(int gameID) const {
  const auto saved = SavedOf(gameID);
  return saved.empty() ? "" : saved.front();
}

std::vector<fs::path> GameScreenshotAssets::GetScreenshotAssetPaths(const GamesTabGame& game) const {
  std::vector<fs::path> files;
  const std::string package = GetSavedZipData(game.id);
  std::error_code missing;
  // An empty name would list ScreenshotsPath itself, with the folders of other games.
  if (!package.empty())
    for (const auto& entry : fs::directory_iterator(ScreenshotsPath / package, missing)) files.push_back(entry.path());
  std::ranges::sort(files);
  return files;
}

// --- fetching -----------------------------------------------------------------------------------

std::string GameScreenshotAssets::FormZipFileGetRequestURL(const std::string& zipName) const {
  return urlGeneratorLink + "?method=screenshots&file=" + zipName;
}

void GameScreenshotAssets::LoadScreenshotZipFile(const std::shared_ptr<GamesTabGame>& game) {
  if (game->ScreenshotZipLoading()) return;
  const std::string package = GetDownloadedZipData(game->id);
  // Saved 3 against listed 3 stops here, against listed 4 goes on. With neither there, -1 against
  // -1 stops too.
  if (GetZipDataVersion(GetSavedZipData(game->id)) >= GetZipDataVersion(package)) return;
  game->SetScreenshotZipLoading(true);
  const std::string url = FormZipFileGetRequestURL(package);
  const auto awaiting = std::make_shared<engine::Awaiting>();
  engine::Http::Send(engine::Program(), engine::HttpRequest::Get(ClubHost::Url(url)),
                     [=, self = shared_from_this()](const engine::HttpAnswer& answer) {
                       // Named so that [=] captures it and it lives as long as this callback.
                       static_cast<void>(awaiting);
                       if (answer.IsSuccess()) return self->OnAddress(game, package, answer.body);
                       engine::Log::Warning("[SCREENSHOT ASSETS] Game screenshot GET method failed from url: '" + url + "'...");
                       if (!answer.error.empty()) engine::Log::Warning(answer.error);
                       game->SetScreenshotZipLoading(false);
                     });
}

void GameScreenshotAssets::OnAddress(const std::shared_ptr<GamesTabGame>& game, const std::string& package, const std::string& answer) {
  GameZipGETResponse where;
  if (!engine::FromJsonText(answer, where) || !where.success || engine::Trim(where.url).empty())
    return game->SetScreenshotZipLoading(false);
  SubscriptionAssetLoader::LoadPackage(where.url, package, ScreenshotsPath, [=, self = shared_from_this()](bool isWhole, const fs::path&) {
    // Old folders go only once the new package is whole; after a failure the earlier pictures
    // remain.
    if (isWhole) self->DeleteOldZipVersions(game->id);
    else engine::Log::Warning("[SCREENSHOT ASSETS] Failed downloading games screenshot zip file from '" + where.url + "'...");
    game->SetScreenshotZipLoading(false);
  });
}

void GameScreenshotAssets::DeleteOldZipVersions(int gameID) const {
  std::error_code problem;
  const auto saved = SavedOf(gameID);
  // Starts at 1, since the newest stands at 0.
  for (std::size_t i = 1; i < saved.size(); ++i) fs::remove_all(ScreenshotsPath / saved[i], problem);
}

}  // namespace Quillon::Subscription::Assets
