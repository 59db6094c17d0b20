/*
 * Builds the catalogue of games from JSON and shares its textures between pages. A page's loading
 * and unloading get their requests from the same function, so the counts raised by one are lowered
 * by the other; each load needs its unload with the same type or game. references holds a count
 * and a texture for a path, and loading the paths whose read hasn't ended. The first request for a
 * path starts the read, OnRead stores the result, and the last read to end calls whoever waits in
 * allLoaded.
 */
#include "kit/club/media/games_tab_assets.h"

#include "engine/engine.h"
#include "kit/club/data/subscription_data_config.h"
#include "kit/club/media/game_screenshot_assets.h"
#include "kit/club/media/subscription_asset_loader.h"
#include "kit/core/system_utils.h"

namespace Quillon::Subscription::Assets {

using Kind = GamesTabAssetType;
using Ids = std::vector<int>;

// --- one game -----------------------------------------------------------------------------------

const std::string& GamesTabGame::GetAssetPathForType(Kind kind) const {
  // Static, because a reference is returned. Screenshots have no path of their own here and get
  // this empty text, which loading and unloading pass over.
  static const std::string none;
  switch (kind) {
    case Kind::Icon: return large_icon;
    case Kind::Top: return top_games_image;
    case Kind::New: return new_games_image;
    case Kind::Updated: return new_content_image;
    case Kind::Screenshot: break;
  }
  return none;
}

std::shared_ptr<engine::Texture> GamesTabGame::GetTexture(Kind kind) const {
  // A game may outlive its catalogue; it then has no pictures.
  const auto all = catalogue.lock();
  return all ? all->GetTexture(*this, kind) : nullptr;
}

std::string GamesTabGame::ToString() const {
  std::string text;
  EachField(*this, [&](const std::string& name, const auto& value) {
    // Decided while compiling, since fields of other types couldn't be joined to the text.
    if constexpr (std::is_same_v<std::decay_t<decltype(value)>, std::string>)
      if (name != "bundle_id") text += name + ": " + value + "\n";
  });
  return text + engine::Format("{0}: {1}", "similar_games", static_cast<int>(similar_games.size()));
}

// --- the catalogue ------------------------------------------------------------------------------

std::shared_ptr<GamesTabAssets> GamesTabAssets::ManualConstructor(const Path& rootDataPath, const std::string& rawConfigText,
                                                                  std::shared_ptr<GameScreenshotAssets> screenshotAssets) {
  const engine::Json json = engine::ParseJson(rawConfigText);
  // Anything but a JSON object gives null, so the caller has to test the result.
  if (!json.is_object()) return nullptr;
  auto catalogue = std::make_shared<GamesTabAssets>();
  engine::ReadContext context;
  engine::ReadJson(json, *catalogue, context);
  // The way back is weak: the catalogue owns its games, and a strong pointer would keep both alive
  // for good.
  for (const Game& game : catalogue->apps) game->catalogue = catalogue;
  catalogue->DataRootPath = rootDataPath;
  catalogue->screenshotAssets = std::move(screenshotAssets);
  // Without settings, the app's own game is left out as well.
  if (const auto& settings = SubscriptionDataConfig::settings; !settings || !settings->show_current_game_in_games_tab) {
    auto& apps = catalogue->apps;
    const auto isThisApp = [own = SystemUtils::GetBundleID()](const Game& game) { return game->bundle_id == own; };
    // Removes just the last match. base() of a reverse iterator points one behind its element,
    // hence the next(): for a match at index 5 it leads back to 5 and not to 6. Lists of ids may
    // still name the game, but GetGamesFromIDs skips it.
    if (const auto last = std::find_if(apps.rbegin(), apps.rend(), isThisApp); last != apps.rend()) apps.erase(std::next(last).base());
  }
  return catalogue;
}

GamesTabAssets::~GamesTabAssets() {
  // Only a replaced catalogue takes its folder along; otherwise the pictures stay on the disk.
  if (!isReplaced) return;
  // The task gets a copy of the path, as this object may be gone when it runs.
  engine::Tasks::Run([folder = DataRootPath] {
    std::error_code problem;
    std::filesystem::remove_all(folder, problem);
  });
}

Game GamesTabAssets::GetGameByID(int id) const {
  const auto found = std::ranges::find(apps, id, [](const Game& game) { return game->id; });
  return found == apps.end() ? nullptr : *found;
}

std::vector<Game> GamesTabAssets::GetGamesFromIDs(const Ids& ids) const {
  std::vector<Game> games;
  // Unknown ids are left out, so the result can be shorter than the list; the order stays.
  for (const int id : ids)
    if (Game game = GetGameByID(id)) games.push_back(std::move(game));
  return games;
}

const Ids& GamesTabAssets::GetGameIDsForGroupType(GamesTabGroupType type, bool fullList) const {
  static const Ids none;
  switch (type) {
    case GamesTabGroupType::All: return fullList ? all_quillclub_games_full : all_quillclub_games_short;
    case GamesTabGroupType::Top: return fullList ? top_games_full : top_games_short;
    case GamesTabGroupType::New: return fullList ? new_games_full : new_games_short;
    case GamesTabGroupType::Recommended: return fullList ? recommended_for_you_full : recommended_for_you_short;
    // There is one list of news, so fullList changes nothing here.
    case GamesTabGroupType::Updated: return new_content;
  }
  return none;
}

// --- pictures -----------------------------------------------------------------------------------

std::shared_ptr<engine::Texture> GamesTabAssets::GetTexture(const GamesTabGame& game, Kind kind) const {
  // An entry whose read hasn't ended holds no texture yet, so null can mean not requested or not
  // there yet.
  const auto found = references.find(DataRootPath / game.GetAssetPathForType(kind));
  return found == references.end() ? nullptr : found->second.texture;
}

void GamesTabAssets::TryLoadAsset(const Game& game, Kind kind) {
  if (!game || engine::Trim(game->GetAssetPathForType(kind)).empty()) return;
  const Path path = DataRootPath / game->GetAssetPathForType(kind);
  // A path already known only gets a higher count: two requests make one read, and it takes two
  // unloads to let go.
  const auto [shared, isNew] = references.try_emplace(path);
  ++shared->second.count;
  if (!isNew) return;
  // Entered before the read starts, so that OnRead finds it however soon the answer comes.
  loading.insert(path);
  // A weak pointer, so that a read under way doesn't keep the catalogue alive; a late answer is
  // dropped.
  SubscriptionAssetLoader::LoadTextureAsync(path, [path, self = weak_from_this()](std::shared_ptr<engine::Texture> texture) {
    if (const auto catalogue = self.lock()) catalogue->OnRead(path, std::move(texture));
  });
}

void GamesTabAssets::OnRead(const Path& path, std::shared_ptr<engine::Texture> texture) {
  loading.erase(path);
  // The entry is sure to be there, because TryUnloadAsset leaves it in place while its path is in
  // loading. Whoever changes that has to test for the end here.
  const auto shared = references.find(path);
  if (shared->second.count > 0) shared->second.texture = std::move(texture);
  else references.erase(shared);  // its page has closed meanwhile
  if (!loading.empty()) return;
  // Emptied before the call, so that a listener can start another load and wait anew without being
  // called in this round.
  const engine::Signal<> waiting = std::exchange(allLoaded, {});
  waiting();
}

void GamesTabAssets::TryUnloadAsset(const Game& game, Kind kind) {
  if (!game || engine::Trim(game->GetAssetPathForType(kind)).empty()) return;
  const Path path = DataRootPath / game->GetAssetPathForType(kind);
  const auto shared = references.find(path);
  if (shared == references.end() || shared->second.count == 0)
    return engine::Log::Message("[GAMES TAB ASSETS] Tried unloading asset '" + path.string() +
                                "' which is not in references list. Aborting...");
  // At zero, a path still being read keeps its entry for OnRead to settle. If a page asks again
  // meanwhile, the count rises to 1 and the same read serves it.
  if (--shared->second.count == 0 && !loading.contains(path)) references.erase(shared);
}

// --- pages --------------------------------------------------------------------------------------

std::vector<GamesTabAssets::Request> GamesTabAssets::OfMainPage() const {
  std::vector<Request> all;
  const auto add = [&](const Ids& ids, Kind own) {
    for (const Game& game : GetGamesFromIDs(ids)) {
      all.emplace_back(game, Kind::Icon);
      // Icon lists would otherwise ask for the same picture twice. A game standing in several
      // lists is still requested for each, which the unloading mirrors.
      if (own != Kind::Icon) all.emplace_back(game, own);
    }
  };
  add(all_quillclub_games_short, Kind::Icon);
  add(recommended_for_you_short, Kind::Icon);
  add(new_content, Kind::Updated);
  add(top_games_short, Kind::Top);
  add(new_games_short, Kind::New);
  return all;
}
std::vector<GamesTabAssets::Request> GamesTabAssets::OfDetails(const Game& game) const {
  // Without a game there is nothing to load, yet Load still sees to the caller's callback.
  if (!game) return {};
  std::vector<Request> all{{game, Kind::Icon}, {game, Kind::Updated}};
  for (const Game& similar : GetGamesFromIDs(game->similar_games)) all.emplace_back(similar, Kind::Icon);
  return all;
}
std::vector<GamesTabAssets::Request> GamesTabAssets::OfList(GamesTabGroupType type) const {
  static const std::map<GamesTabGroupType, Kind> kOwn = {
      {GamesTabGroupType::Top, Kind::Top}, {GamesTabGroupType::New, Kind::New}, {GamesTabGroupType::Updated, Kind::Updated}};
  // All and Recommended have no entry and load icons only.
  const auto own = kOwn.find(type);
  std::vector<Request> all;
  for (const Game& game : GetGamesFromIDs(GetGameIDsForGroupType(type, true))) {
    all.emplace_back(game, Kind::Icon);
    if (own != kOwn.end()) all.emplace_back(game, own->second);
  }
  return all;
}
std::vector<GamesTabAssets::Request> GamesTabAssets::OfSearch() const {
  std::vector<Request> all;
  for (const Game& game : apps) all.emplace_back(game, Kind::Icon);
  return all;
}

void GamesTabAssets::Load(const std::vector<Request>& requests, const Then& then) {
  for (const auto& [game, kind] : requests) TryLoadAsset(game, kind);
  if (!then.call) return;
  // Asked after the requests are made. It waits for any read of the catalogue, other pages'
  // included; if none is under way, the callback runs before Load returns.
  if (IsLoading()) allLoaded.Add(then.owner, then.call);
  else then.call();
}
void GamesTabAssets::Unload(const std::vector<Request>& requests) {
  for (const auto& [game, kind] : requests) TryUnloadAsset(game, kind);
}

void GamesTabAssets::LoadMainPageAssets(const Then& then) { Load(OfMainPage(), then); }
void GamesTabAssets::LoadMoreGamesViewAssets(GamesTabGroupType type, const Then& then) { Load(OfList(type), then); }
void GamesTabAssets::LoadSearchViewGameAssets(const Then& then) { Load(OfSearch(), then); }
void GamesTabAssets::LoadGameDetailsViewAssets(const Game& game, const Then& then) {
  // Screenshots go their own way: the callback waits for textures only, while the package reports
  // through the game's flag.
  if (game && screenshotAssets) screenshotAssets->LoadScreenshotZipFile(game);
  Load(OfDetails(game), then);
}
void GamesTabAssets::UnloadMainPageAssets() { Unload(OfMainPage()); }
void GamesTabAssets::UnloadMoreGamesViewAssets(GamesTabGroupType type) { Unload(OfList(type)); }
void GamesTabAssets::UnloadSearchViewGameAssets() { Unload(OfSearch()); }
void GamesTabAssets::UnloadGameDetailsViewAssets(const Game& game) { Unload(OfDetails(game)); }

}  // namespace Quillon::Subscription::Assets
