#pragma once
// SubscriptionAssets: the media that the club's server publishes, kept below subscription/ in the data folder: the package of the maker's
// games, the banners of the club's tab and each game's screenshots. A file's name holds its version, and only a higher one is fetched.
// Versions are times of one server: where another one serves the club now, what is here counts as older than all he has.
// Nothing is used before it is whole: packages are fetched and unpacked aside ("incoming") and take their place by one renaming.

#include <filesystem>
#include <memory>
#include <set>
#include <string>

#include "engine/base/signal.h"
#include "kit/club/data/subscription_data.h"
#include "kit/club/media/game_screenshot_assets.h"
#include "kit/club/media/games_tab_assets.h"

namespace Quillon::Subscription::Assets {

class SubscriptionAssets {
 public:
  using Path = std::filesystem::path;
  static constexpr const char *SUBSCRIPTION_FILES_FOLDER_NAME = "subscription", *QUILLCLUB_TAB_FOLDER_NAME = "quillclub",
                              *GAMES_TAB_FOLDER_NAME = "games", *GAME_SCREENSHOTS_FOLDER_NAME = "screenshots",
                              *GAMES_CONFIG_FILE_NAME = "config.json";
  static constexpr int kNoVersion = std::numeric_limits<int>::min();  // nothing of the kind is here

  static Path SubscriptionFilesPath();
  static Path GamesPath() { return SubscriptionFilesPath() / GAMES_TAB_FOLDER_NAME; }
  static Path QuillclubPath() { return SubscriptionFilesPath() / QUILLCLUB_TAB_FOLDER_NAME; }
  static Path GameScreenshotsPath() { return SubscriptionFilesPath() / GAME_SCREENSHOTS_FOLDER_NAME; }
  static Path IncomingPath() { return SubscriptionFilesPath() / "incoming"; }

  // Brings everything up to date with this record; on a repeated call, too.
  static void Init(const SubscriptionData& data);

  // The banners for this kind of screen, once the record is here; again when the screen has become another kind.
  static void TryLoadQuillclubTabAssets();

  // What the tabs show; none until it is there. A new catalogue replaces the old one, so whoever shows it holds it.
  static const std::shared_ptr<GamesTabAssets>& GamesTab() { return gamesTab; }
  static const std::optional<QuillClubTabAssets>& QuillClubTab() { return quillclubTab; }
  static const std::shared_ptr<GameScreenshotAssets>& ScreenshotAssets() { return gameScreenshotAssets; }

  // "top_banner_3.png": version 3 of "top_banner_". The first part between underscores that is a whole number counts; -1 without one.
  static int GetFileVersion(const std::string& fileName);
  static std::string GetFileNameWithoutVersion(const std::string& fileName);
  static std::string GetFileNameFromLink(const std::string& link);
  static int GetHighestLocalFileVersion(const Path& folder, const std::string& fileName);
  static int GetHighestLocalDirectoryVersion(const Path& folder);
  static Path GetHighestVersionFilePath(const std::string& link, const Path& folder);
  static bool IsMediaFileDownloadInProgress(const std::string& fileName) { return downloadingMedia.contains(fileName); }

  static void Forget();  // at the program's end

 private:
  static void AgeMediaOfAnother();
  static void TryLoadGamesTabAssets(const std::string& link);
  static void OnGamesPackage(const std::string& name, bool isWhole, const Path& folder);
  static void LoadNewestGamesTabConfig();
  static bool ParseGamesTabConfig(const Path& config);

  static inline std::set<std::string> downloadingMedia;
  static inline std::shared_ptr<GamesTabAssets> gamesTab;
  static inline std::optional<QuillClubTabAssets> quillclubTab;
  static inline std::shared_ptr<GameScreenshotAssets> gameScreenshotAssets;
};

}  // namespace Quillon::Subscription::Assets
