#pragma once
// GameScreenshotAssets: the screenshots of the maker's games. They are large and few are looked at, so each game has a package of its own,
// fetched when somebody opens its page: the server first tells where a package is, then it is downloaded. The newest stays on the disk.

#include <filesystem>
#include <memory>
#include <string>
#include <vector>

#include "engine/base/fields.h"

namespace Quillon::Subscription::Assets {

struct GamesTabGame;

class GameScreenshotAssets : public std::enable_shared_from_this<GameScreenshotAssets> {
 public:
  struct GameZipGETResponse {
    bool success = false;
    std::string url;
    int duration = 0;  // how long the address holds; it is used at once
    FIELDS(success, url, duration)
  };

  // `gameScreenshotData`: the newest package of each game, "12_3" for the third version of game 12.
  GameScreenshotAssets(std::filesystem::path screenshotsPath, std::string urlGeneratorLink, std::vector<std::string> gameScreenshotData);

  // The game's flag ScreenshotZipLoading falls when its newest pictures are there, or can't be had.
  void LoadScreenshotZipFile(const std::shared_ptr<GamesTabGame>& game);
  std::vector<std::filesystem::path> GetScreenshotAssetPaths(const GamesTabGame& game) const;  // in the order of their names

  std::string GetDownloadedZipData(int gameID) const;  // what the server has; "" for none
  std::string GetSavedZipData(int gameID) const;       // the newest folder here
  static int GetZipDataVersion(const std::string& data);
  std::string FormZipFileGetRequestURL(const std::string& zipName) const;

  std::filesystem::path ScreenshotsPath;

 private:
  void OnAddress(const std::shared_ptr<GamesTabGame>& game, const std::string& package, const std::string& answer);
  std::vector<std::string> SavedOf(int gameID) const;
  void DeleteOldZipVersions(int gameID) const;
  std::string urlGeneratorLink;
  std::vector<std::string> gameScreenshotData;
};

}  // namespace Quillon::Subscription::Assets
