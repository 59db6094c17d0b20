#pragma once
// GamesTabAssets: the catalogue of the maker's games, as it comes in the games' package: the games, the lists that the pages show, and the
// search. Pages ask for their pictures when they open and let go of them when they close; pages that show the same picture share it.

#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "engine/base/enum.h"
#include "engine/base/json.h"
#include "engine/base/signal.h"
#include "engine/draw/texture.h"

namespace Quillon::Subscription::Assets {

class GameScreenshotAssets;
class GamesTabAssets;

NAMED_ENUM(GamesTabAssetType, Icon = 0, Top = 1, New = 2, Updated = 3, Screenshot = 4)
NAMED_ENUM(GamesTabGroupType, All = 0, Top = 1, New = 2, Recommended = 3, Updated = 4)

struct GamesTabGame {
  int id = 0, app_id = 0;
  std::string bundle_id, title, subtitle, description, store_url;
  std::string large_icon, top_games_image, new_games_image, new_content_image;  // files of the package
  std::string new_content_title, new_content_description_short, new_content_description_long, new_content_accent_color;
  std::vector<int> similar_games;
  FIELDS(id, app_id, bundle_id, title, subtitle, description, store_url, large_icon, top_games_image, new_games_image, new_content_image,
         new_content_title, new_content_description_short, new_content_description_long, new_content_accent_color, similar_games)

  const std::string& GetAssetPathForType(GamesTabAssetType kind) const;       // "" where it has none
  std::shared_ptr<engine::Texture> GetTexture(GamesTabAssetType kind) const;  // none until its page has loaded it
  std::string ToString() const;

  bool ScreenshotZipLoading() const { return screenshotZipLoading; }
  void SetScreenshotZipLoading(bool isLoading) {
    if (std::exchange(screenshotZipLoading, isLoading) != isLoading) ScreenshotZipLoadingChanged(isLoading);
  }
  engine::Signal<bool> ScreenshotZipLoadingChanged;

 private:
  friend class GamesTabAssets;
  std::weak_ptr<const GamesTabAssets> catalogue;
  bool screenshotZipLoading = false;
};
using Game = std::shared_ptr<GamesTabGame>;  // pages hold games that a newer catalogue has replaced meanwhile

class GamesTabAssets : public std::enable_shared_from_this<GamesTabAssets> {
 public:
  using Path = std::filesystem::path;
  // None when the text is no catalogue.
  static std::shared_ptr<GamesTabAssets> ManualConstructor(const Path& rootDataPath, const std::string& rawConfigText,
                                                           std::shared_ptr<GameScreenshotAssets> screenshotAssets);

  GamesTabAssets() = default;
  ~GamesTabAssets();
  // A newer one takes its place. Whoever still shows this one may need more of its pictures, so its folder goes together with it.
  void Replace() { isReplaced = true; }
  const Path& Folder() const { return DataRootPath; }

  std::vector<Game> apps;
  std::vector<int> top_games_short, top_games_full, new_games_short, new_games_full, recommended_for_you_short, recommended_for_you_full,
      new_content, all_quillclub_games_short, all_quillclub_games_full;
  FIELDS(apps, top_games_short, top_games_full, new_games_short, new_games_full, recommended_for_you_short, recommended_for_you_full,
         new_content, all_quillclub_games_short, all_quillclub_games_full)

  Game GetGameByID(int id) const;
  std::vector<Game> GetGamesFromIDs(const std::vector<int>& ids) const;  // unknown ones are left out
  const std::vector<int>& GetGameIDsForGroupType(GamesTabGroupType type, bool fullList) const;

  // Each page calls the pair that belongs to it. `then` runs once no picture of the catalogue is on its way any more, unless its owner has
  // ended by then.
  struct Then {
    engine::Tracked& owner;
    std::function<void()> call;
  };
  void LoadMainPageAssets(const Then& then);
  void LoadGameDetailsViewAssets(const Game& game, const Then& then);  // fetches its screenshots, too
  void LoadMoreGamesViewAssets(GamesTabGroupType type, const Then& then);
  void LoadSearchViewGameAssets(const Then& then);
  void UnloadMainPageAssets();
  void UnloadGameDetailsViewAssets(const Game& game);
  void UnloadMoreGamesViewAssets(GamesTabGroupType type);
  void UnloadSearchViewGameAssets();

  std::shared_ptr<engine::Texture> GetTexture(const GamesTabGame& game, GamesTabAssetType kind) const;  // none until a page has loaded it
  void TryLoadAsset(const Game& game, GamesTabAssetType kind);
  void TryUnloadAsset(const Game& game, GamesTabAssetType kind);
  bool IsLoading() const { return !loading.empty(); }
  const std::shared_ptr<GameScreenshotAssets>& ScreenshotAssets() const { return screenshotAssets; }

  // The best first. Words of three letters and more count, in the title ten times as much as in the line below it.
  std::vector<Game> GetSearchedGameResults(const std::string& searchTerm) const;
  static float CalculateStringSimilarity(const std::string& a, const std::string& b);  // 0..1
  static int ComputeLevenshteinDistance(const std::u16string& a, const std::u16string& b);

 private:
  using Request = std::pair<Game, GamesTabAssetType>;
  std::vector<Request> OfMainPage() const;
  std::vector<Request> OfDetails(const Game& game) const;
  std::vector<Request> OfList(GamesTabGroupType type) const;
  std::vector<Request> OfSearch() const;
  void Load(const std::vector<Request>& requests, const Then& then);
  void Unload(const std::vector<Request>& requests);
  void OnRead(const Path& path, std::shared_ptr<engine::Texture> texture);

  struct Shared {
    std::shared_ptr<engine::Texture> texture;  // none while it is read, or when it can't be
    int count = 0;                             // pages that show it
  };
  std::map<Path, Shared> references;
  std::set<Path> loading;
  engine::Signal<> allLoaded;
  Path DataRootPath;
  bool isReplaced = false;
  std::shared_ptr<GameScreenshotAssets> screenshotAssets;
};

}  // namespace Quillon::Subscription::Assets

template <>
struct engine::JsonForm<Quillon::Subscription::Assets::Game> {
  static void Write(Json& out, const Quillon::Subscription::Assets::Game& game) { WriteJson(out, *game); }
  static void Read(const Json& in, Quillon::Subscription::Assets::Game& game, ReadContext& context) {
    game = std::make_shared<Quillon::Subscription::Assets::GamesTabGame>();
    ReadJson(in, *game, context);
  }
};
