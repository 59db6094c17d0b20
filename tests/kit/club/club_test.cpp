/*
 * Runs the club through whole starts and stops of the main loop and checks what ends up ready,
 * shown, cached and unpacked on disk. The host given to UseHost decides where answers come from:
 * the fixture's own content, a TestServer with one written answer, or a FaultyService that spoils
 * chosen paths. The data folder outlives MainLoop::Stop(), so a second Start within a test sees
 * what the first one left. Loading goes on across frames, so results are looked at only after
 * Until() or Settle(), and a run is stopped before the next one starts.
 */
#include "kit/club/account/authentication_config.h"
#include "kit/club/club_world.h"

#include "engine/draw/png.h"
#include "kit/club/media/game_screenshot_assets.h"
#include "kit/club/texts/subscription_localization.h"
#include "kit/core/app_config.h"
#include "kit/core/subscription_facade.h"
#include "support/full_disk.h"

using namespace Quillon::Subscription;

namespace engine {

// Goes through three starts in the same folder: one with nothing stored, one with everything
// stored, and one with a newer package.
TEST_F(ClubWorld, WithoutANetworkEveryTabGetsReadyByItself) {
  Start("first");
  EXPECT_FALSE(Root::TabReady(Tab::Profile));
  ASSERT_TRUE(Until(AreAllTabsReady));
  // Until() may run up to 3000 frames while answers take real time. If each frame moved game time
  // on by a full step, timeouts counted in game time would run out before an answer could come.
  EXPECT_LT(Time::Unscaled(), 5) << "the clock must not run away from the answers";
  EXPECT_TRUE(Config::isLoadedFromServer);
  EXPECT_TRUE(Quillon::SubscriptionFacade::ConfigIsLoaded());
  EXPECT_TRUE(Config::subscriptionEnabledOnPlatform());
  EXPECT_EQ(Cached().substr(0, 1), "{");
  // The catalogue lists four apps, and the one with id 1 has the bundle id that UseHost sets. It
  // is left out, so 4 - 1 = 3 remain.
  EXPECT_EQ(Media::GamesTab()->apps.size(), 3u) << "this game is no other game";
  EXPECT_TRUE(std::filesystem::exists(Media::QuillClubTab()->TopBanner().GetVideoLocalPath(true)));
  EXPECT_FALSE(std::filesystem::exists(folder / "data/service")) << "what the service keeps is no part of the game's data";
  ASSERT_TRUE(Settle());

  // A second start asks for nothing that is here.
  const auto games = Media::GamesPath();
  // The games folder holds one unpacked package, so the first entry of the iterator is that
  // package. Its path must be the same after the second start; a new one would mean that the
  // archive was unpacked again.
  MainLoop::Stop();
  const auto before = std::filesystem::directory_iterator(games)->path();
  Start("first");
  ASSERT_TRUE(Until(AreAllTabsReady) && Settle());
  EXPECT_EQ(std::filesystem::directory_iterator(games)->path(), before);

  // A newer package replaces the old one; what a killed run left aside is gone.
  MainLoop::Stop();
  // Puts down what a run that ended in the middle of unpacking would leave. The start below has to
  // clear it away, which the check for an empty incoming folder shows.
  Files::Write(Media::IncomingPath() / "games_1/half.png", "half");
  // The package's version follows from the time of its file, so an hour ahead makes the same
  // archive count as newer than the unpacked one.
  std::filesystem::last_write_time(folder / "content/club/games.zip",
                                   std::filesystem::file_time_type::clock::now() + std::chrono::hours(1));
  Start("first");
  ASSERT_TRUE(Until(AreAllTabsReady) && Settle());
  // Settle() looks at the record's flags and at what is awaited, not at background tasks. These
  // have to end before the folders are counted, or the old package might still be there.
  Tasks::FinishAll();
  EXPECT_NE(std::filesystem::directory_iterator(games)->path(), before);
  EXPECT_EQ(std::distance(std::filesystem::directory_iterator(games), {}), 1);
  EXPECT_TRUE(std::filesystem::is_empty(Media::IncomingPath()));
  // The message is put together only when the check fails, so front() is never called on an empty
  // list.
  EXPECT_TRUE(problems.empty()) << problems.front();
}

// Each row gives the versions that the server and the cache offer, the text that must win, and
// whether the server's record ends up in the cache. A tie goes to the server, and parts are
// compared as numbers: 1.10 beats 1.9. A server's 0.9 loses to the shipped 1.0 and is still
// written, because no newer cached copy stands against it; 1.3 is not written over a cached 1.4.
TEST_F(ClubWorld, TheNewestCopyCountsAndOnlyRecordsAreKept) {
  const struct {
    std::string server, cached, expected;
    bool isWritten;
  } cases[] = {{"1.3", "1.4", "cached 1.4", false},  {"1.4", "1.4", "server 1.4", true}, {"0.9", "", "shipped 1.0", true},
               {"1.10", "1.9", "server 1.10", true}, {"", "1.2", "cached 1.2", false},   {"", "0.2", "shipped 1.0", false},
               {"", "", "shipped 1.0", false}};
  Write("subscription_games_data.json", Record("1.0", R"(,"translations":{"btn_play":"shipped 1.0"})"));
  for (const auto& one : cases) {
    SCOPED_TRACE(one.server + " " + one.cached);
    // Writes the origin and the version into the text of a button, so the text on show tells which
    // record won: record("server", "1.4") shows "server 1.4".
    const auto record = [](const std::string& from, const std::string& version) {
      return Record(version, R"(,"translations":{"btn_play":")" + from + " " + version + "\"}");
    };
    TestServer server([&](const TestServer::Request& request) -> TestServer::Answer {
      // A request with another path or another bundle id gets a 404, so the rows in which the
      // server wins also check how the record is asked for.
      if (!request.path.starts_with("/api/v2/get_data?bundle_id=com.quillon.pets.free&app_version=")) return {.status = 404};
      // The failing server still sends a well-formed record with version 9.9. If the status were
      // ignored, that record would beat all others and the row would fail.
      return {.status = one.server.empty() ? 500 : 200, .body = record("server", one.server.empty() ? "9.9" : one.server)};
    });
    // Without this the record cached by the row before would take part in this one.
    std::filesystem::remove_all(folder / "data");
    if (!one.cached.empty()) Files::Write(folder / "data/games_data.json", record("cached", one.cached));
    UseHost(server.Url(""));
    Start("first");
    ASSERT_TRUE(Settle());
    EXPECT_EQ(Localization::SubscriptionLocalizationManager::GetUIValue("btn_play"), one.expected);
    EXPECT_EQ(Config::isLoadedFromServer, !one.server.empty());
    EXPECT_EQ(Cached() == record("server", one.server), one.isWritten);
    MainLoop::Stop();
  }
}

// Where passwords go is decided by a record that nobody could change on its way, also in later runs.
TEST_F(ClubWorld, OnlySafeRecordsNameOtherServers) {
  // One endpoint is a full address that names a host, the other only a path. The path is taken in
  // both rounds, the full address only in the second.
  const std::string record = Record("2.0", R"(,"firebase_endpoints":{"silent_sign_in":"http://localhost/steal","link_accounts":"/linkAccounts"})");
  TestServer server([&](const TestServer::Request&) { return TestServer::Answer{.body = record}; });
  TestServer gone([](const TestServer::Request&) { return TestServer::Answer{.status = 500}; });
  // Both rounds talk to the same server, but the first spells its host in another way, and that
  // alone decides whether the full address is taken. The data folder is not emptied in between, so
  // in the second round version 2.0 meets a cached 2.0 and has to win the tie to change the
  // result.
  for (const bool isSafe : {false, true}) {
    SCOPED_TRACE(isSafe);
    // The second address only answers with 500, so that start lives on the cached record. It must
    // come to the same decision as the start that received the record, although the cached text is
    // equal in both rounds.
    for (const std::string& url : {isSafe ? server.Url("") : Replace(server.Url(""), "127.0.0.1", "0.0.0.0"), gone.Url("")}) {
      UseHost(url);
      Start("first");
      ASSERT_TRUE(Settle());
      EXPECT_EQ(Quillon::AuthenticationConfig::db_connector_silent_sign_in, isSafe ? "http://localhost/steal" : "");
      EXPECT_EQ(Quillon::AuthenticationConfig::db_connector_link_accounts, "/linkAccounts");
      EXPECT_EQ(Cached(), record);
      MainLoop::Stop();
    }
  }
}

TEST_F(ClubWorld, AGameNewerThanItsServerHasAllTabs) {
  FaultyService service(folder / "service", folder / "content");
  // Raises the shipped record from the fixture's 1.0 to 7.0. The tabs must get ready even though
  // the game brings such a high version itself.
  Write("subscription_games_data.json", Record("7.0"));
  UseHost(service.Address());
  Start("first");
  EXPECT_TRUE(Until(AreAllTabsReady));
}

// Versions are times of one server's files, and another's may have been made long before.
TEST_F(ClubWorld, MediaOfAnotherServerReplaceTheOldOnesOnceTheyAreWhole) {
  // Makes one full run against a server and returns the first game's title and whatever follows
  // the picture's signature in the top banner. Shipped banners consist of the signature alone, so
  // they give "Pet Shop, " with nothing after the comma, while changed ones give "Elsewhere,
  // elsewhere".
  const auto visit = [&](const std::string& url) {
    UseHost(url);
    Start("first");
    EXPECT_TRUE(Until(AreAllTabsReady) && Settle());
    const auto banner = Media::QuillClubTab()->TopBanner().GetVideoLocalPath(true);
    EXPECT_TRUE(std::filesystem::exists(banner));
    const std::string seen = Media::GamesTab()->apps.front()->title + ", " + Files::Read(banner).value_or("").substr(kPicture.size());
    MainLoop::Stop();
    return seen;
  };
  ASSERT_EQ(visit(""), "Pet Shop, ");
  const auto shipped = folder / "content", other = folder / "other";
  std::filesystem::copy(shipped, other, std::filesystem::copy_options::recursive);
  // Package() writes into the shipped content, so the archive is made there and then moved over
  // the copy in the other folder. From here on the shipped content has no games.zip until it is
  // copied back near the end.
  Package("games.zip", {{"config.json", R"({"apps":[{"id":2,"title":"Elsewhere"}]})"}});
  std::filesystem::rename(shipped / "club/games.zip", other / "club/games.zip");
  for (const auto& banner : std::filesystem::directory_iterator(other / "club/banners")) Files::Write(banner, kPicture + "elsewhere");
  // Makes the other server's files a hundred days old. If only times were compared, they would
  // look older than what is unpacked and would never be taken.
  for (const auto& file : std::filesystem::recursive_directory_iterator(other / "club"))
    std::filesystem::last_write_time(file, std::filesystem::file_time_type::clock::now() - std::chrono::days(100));
  FaultyService service(folder / "service", other);
  // With all media cut off, the visit must go on showing the first server's files instead of
  // dropping them at the change of host.
  service.faults = {{"/media/", FaultyService::Cut}};
  EXPECT_EQ(visit(service.Address()), "Pet Shop, ") << "better than nothing";
  service.faults.clear();
  for (int i = 0; i < 2; ++i) EXPECT_EQ(visit(service.Address()), "Elsewhere, elsewhere");
  // One request was cut off in the visit before, one succeeded in the first round of the loop, and
  // the second round found the package on disk: 1 + 1 + 0 = 2.
  EXPECT_EQ(service.Asked("/media/games"), 2) << "what is here is fetched no more";
  std::filesystem::copy(other / "club/games.zip", shipped / "club/games.zip");
  // The title comes from the package just copied back, while the shipped banners were never
  // changed, so nothing follows the comma.
  EXPECT_EQ(visit(""), "Elsewhere, ") << "back with our own service";
}

// Whatever goes wrong on the way: what is here stays whole, play goes on, and the next try succeeds.
TEST_F(ClubWorld, FaultsOfTheNetworkHarmNothing) {
  using Fault = FaultyService::Fault;
  const std::string kRecord = "/api/v2/get_data", kGames = "/media/games", kBanner = "/media/phone_top";
  // Lists for each request the faults that make sense for it. Each pair gets a first start with
  // the fault and then a try without it.
  const std::pair<std::string, std::vector<Fault>> table[] = {{kRecord, {Fault::Cut, Fault::Error, Fault::WrongJson, Fault::Nonsense}},
                                                              {kGames, {Fault::Cut, Fault::Error, Fault::HalfArchive, Fault::WrongJson}},
                                                              {kBanner, {Fault::Cut, Fault::Error}}};
  FaultyService service(folder / "service", folder / "content");
  UseHost(service.Address());
  for (const auto& [path, faults] : table)
    for (const Fault fault : faults) {
      SCOPED_TRACE(path + " " + std::to_string(fault));
      // Every fault has to meet a start with nothing stored, or files from the pair before would
      // hide it.
      std::filesystem::remove_all(folder / "data");
      service.faults = {{path, fault}};
      Start("first");
      ASSERT_TRUE(Settle());
      // The record counts as loaded even when the server's answer is spoilt, because the shipped
      // one takes its place. Only isLoadedFromServer tells the two apart.
      EXPECT_TRUE(Config::isLoaded);
      EXPECT_EQ(Config::isLoadedFromServer, path != kRecord);
      // Of the three, only a missing banner leaves the games tab ready. A spoilt package takes
      // away its content, and without the server's record the tab doesn't get ready either.
      EXPECT_EQ(Root::TabReady(Tab::Games), path == kBanner);
      EXPECT_EQ(Cached().empty(), path == kRecord) << "only a whole record is kept";
      service.faults.clear();
      // A failed record can be asked for again within the same run. For media the test stops and
      // starts anew, and the new run has to fetch what the last one couldn't.
      if (path == kRecord) Config::TryLoadingConfig();  // a wish for a tab does
      else MainLoop::Stop(), Start("first");
      ASSERT_TRUE(Until(AreAllTabsReady) && Settle());
      MainLoop::Stop();
    }
}

TEST_F(ClubWorld, ASlowNetworkOnlyTakesLonger) {
  FaultyService service(folder / "service", folder / "content");
  // A single slash is part of every request's path, so the record, the packages and the banners
  // are all slow. Together they still have to arrive within the 3000 rounds of Until().
  service.faults = {{"/", FaultyService::Slow}};
  UseHost(service.Address());
  Start("first");
  ASSERT_TRUE(Until(AreAllTabsReady) && Settle());
  EXPECT_TRUE(Config::isLoadedFromServer);
}

TEST_F(ClubWorld, AFullDiskHarmsNothing) {
  // Makes one run with a service of its own and returns how many games are on show, or 0 when
  // there is no games tab at all. The loop is stopped before the service goes out of scope.
  const auto countGames = [&] {
    const FaultyService service(folder / "service", folder / "content");
    UseHost(service.Address());
    Start("first");
    EXPECT_TRUE(Settle());
    const std::size_t games = Media::GamesTab() ? Media::GamesTab()->apps.size() : 0;
    MainLoop::Stop();
    return games;
  };
  // Packs a new catalogue and moves the time of its file ahead, so it counts as newer than the
  // package unpacked before, however quickly the test runs.
  const auto change = [&](const std::string& catalogue, int hours) {
    Package("games.zip", {{"config.json", catalogue}});
    const auto archive = folder / "content/club/games.zip";
    std::filesystem::last_write_time(archive, std::filesystem::last_write_time(archive) + std::chrono::hours(hours));
  };
  EXPECT_EQ(countGames(), 3);
  const std::string record = Cached();
  change(R"({"apps":[{"id":2,"title":"Pet Shop"}]})", 1);
  {
    // The disk is full only while this object lives, so the last start, after the block, has room
    // again.
    const FullDisk full;
    countGames();
    EXPECT_EQ(Cached(), record);
    // The package with the highest version is the one in use. A folder with a new number but no
    // config.json would hide the older, whole package behind it.
    EXPECT_TRUE(Files::Read(Media::GamesPath() / ("games_" + std::to_string(Media::GetHighestLocalDirectoryVersion(Media::GamesPath()))) /
                            "config.json")
                    .has_value())
        << "half a package must not count as the newest";
  }
  EXPECT_EQ(countGames(), 1) << "the next start succeeds";
}

TEST_F(ClubWorld, ATabOpensOnceItIsReadyUnlessThePlayerPlaysOn) {
  FaultyService service(folder / "service", folder / "content");
  // Without the server's record no tab gets ready, so each wish in the first half of this test has
  // to wait.
  service.faults = {{"/api", FaultyService::Error}};
  UseHost(service.Address());
  Start("first");
  ASSERT_TRUE(Settle());
  int unavailable = 0, played = 0;
  Tracked listener;
  Root::OpenTabUnavailableView.Answer(listener, [&] { ++unavailable; });
  Root::PlayButtonClicked.Add(listener, [&] { ++played; });
  const auto open = [](Tab tab) { Root::Open(tab, SubscriptionButtonPlacement::intro, "test"); };
  Root* root = Scenes::Persistent().Get<Root>();
  ASSERT_TRUE(root);

  open(Tab::Games);
  EXPECT_EQ(Root::LoadingTab(), Tab::Games);
  ASSERT_TRUE(Until([&] { return unavailable == 1; })) << "after 7 seconds the club gives up";
  EXPECT_EQ(Root::LoadingTab(), Tab::None);

  std::function<void(bool)> gate;
  // Keeps the gate's continuation instead of calling it, so the test decides when the question is
  // answered and what happens in the meantime.
  Root::OpenParentalGate.Answer(listener, [&](std::function<void(bool)> then) { gate = std::move(then); });
  // The wish for Games is waiting when the one for Profile goes to the gate. A no at the gate must
  // drop only the second: Games is still loading afterwards and gets its own answer, the second
  // call of the unavailable view.
  open(Tab::Games);
  open(Tab::Profile);
  gate(false);
  Frames(2);
  EXPECT_EQ(Root::LoadingTab(), Tab::Games);
  ASSERT_TRUE(Until([&] { return unavailable == 2; })) << "a child that fails at the gate still gets an answer to its first wish";
  Root::OpenParentalGate.Answer(listener, {});

  open(Tab::Games);
  // Pressing Play takes back the wish for Games. Once the service works again and the tabs get
  // ready, nothing may open.
  root->NavigationBarButtonClicked(Tab::Play);
  EXPECT_EQ(played, 1);
  service.faults.clear();
  Config::TryLoadingConfig();
  ASSERT_TRUE(Until(AreAllTabsReady) && Settle());
  EXPECT_FALSE(Root::IsOpen()) << "a tab that comes late must not cover the game";

  open(Tab::Games);
  EXPECT_EQ(Root::CurrentlyOpenTab(), Tab::Games);
  root->BackgroundOverlayClicked();
  EXPECT_TRUE(Root::IsOpen()) << "an open tab is not closed by a tap beside it";

  open(Tab::Profile);
  EXPECT_EQ(Root::CurrentlyOpenTab(), Tab::Games) << "without a gate nobody gets through";
  Root::OpenParentalGate.Answer(listener, [&](std::function<void(bool)> then) { gate = std::move(then); });
  open(Tab::Profile);
  gate(true);
  Frames(2);
  EXPECT_EQ(Root::CurrentlyOpenTab(), Tab::Profile);
  // Going back to Games first means that Profile has to be asked for at the gate again. Play then
  // closes the club with the question still open, and the late yes must not open it anew.
  root->NavigationBarButtonClicked(Tab::Games);
  open(Tab::Profile);
  root->NavigationBarButtonClicked(Tab::Play);
  gate(true);
  Frames(2);
  EXPECT_FALSE(Root::IsOpen());
  EXPECT_EQ(Root::CurrentlyOpenTab(), Tab::None);
}

TEST_F(ClubWorld, PagesShareTheirPictures) {
  Start("first");
  ASSERT_TRUE(Until(AreAllTabsReady) && Settle());
  using Kind = Assets::GamesTabAssetType;
  const auto games = Media::GamesTab();
  const auto shop = games->GetGameByID(2), hats = games->GetGameByID(3);
  const PictureBytes white(4, 255);
  // The packed icon is only a signature that can't be decoded. It is overwritten with a real
  // picture of one white pixel, four bytes of 255, before anything loads it.
  WritePng(std::filesystem::directory_iterator(Media::GamesPath())->path() / "icon.png", {1, 1, white});

  Tracked page;
  int ready = 0;
  const Assets::GamesTabAssets::Then then{page, [&] { ++ready; }};
  games->LoadMainPageAssets(then);
  games->LoadSearchViewGameAssets(then);
  // Asking for a page's pictures makes the tab unready until they have been read.
  EXPECT_FALSE(Root::TabReady(Tab::Games));
  ASSERT_TRUE(Until([&] { return ready == 2; }));
  // A weak pointer doesn't keep the texture alive, so lock() shows whether a page still holds it.
  // Both games name icon.png and must get the same texture.
  const std::weak_ptr<Texture> icon = games->GetTexture(*shop, Kind::Icon);
  EXPECT_TRUE(icon.lock());
  EXPECT_EQ(icon.lock(), games->GetTexture(*hats, Kind::Icon));
  EXPECT_FALSE(games->GetTexture(*hats, Kind::Updated)) << "a missing file is no picture";
  games->UnloadMainPageAssets();
  EXPECT_TRUE(icon.lock()) << "the search still shows it";
  games->UnloadSearchViewGameAssets();
  EXPECT_FALSE(icon.lock());
  // An unload without a load before it must not be counted, or the next load and unload would no
  // longer balance.
  games->UnloadSearchViewGameAssets();  // once too often
  games->LoadSearchViewGameAssets(then);
  games->UnloadSearchViewGameAssets();  // before it is there
  // The callback comes even for a load that was given up, so whoever waits for it isn't left
  // hanging. The picture itself is not kept.
  ASSERT_TRUE(Until([&] { return ready == 3; }));
  EXPECT_FALSE(games->GetTexture(*shop, Kind::Icon));

  // Screenshots come when somebody looks at the game.
  std::vector<bool> flags;
  shop->ScreenshotZipLoadingChanged.Add(page, [&](bool on) { flags.push_back(on); });
  const auto& screenshots = *games->ScreenshotAssets();
  EXPECT_TRUE(screenshots.GetScreenshotAssetPaths(*shop).empty());
  games->LoadGameDetailsViewAssets(shop, then);
  ASSERT_TRUE(Until([&] { return flags.size() == 2; }));
  // The flag goes on once when the archive is fetched and off once when it is there. The later
  // look at the same game finds the two shots on disk, so the count stays at 2.
  EXPECT_EQ(flags, (std::vector{true, false}));
  EXPECT_EQ(screenshots.GetScreenshotAssetPaths(*shop).size(), 2u);
  games->UnloadGameDetailsViewAssets(shop);
  games->LoadGameDetailsViewAssets(shop, then);
  games->LoadGameDetailsViewAssets(hats, then);  // has none
  ASSERT_TRUE(Settle());
  EXPECT_EQ(flags.size(), 2u);
}

TEST_F(ClubWorld, TheSearchPutsTheBestFirst) {
  const auto games = Assets::GamesTabAssets::ManualConstructor(folder, kCatalogue, nullptr);
  const auto found = [&](const std::string& term) {
    std::string titles;
    for (const auto& game : games->GetSearchedGameResults(term)) titles += game->title + ";";
    return titles;
  };
  // An exact title beats even a top game, and the exclamation mark is ignored. Hats is found
  // through its subtitle, and this game itself is left out.
  EXPECT_EQ(found("Pet Shop!"), "Pet Shop;Pet Show;Hats;");
  EXPECT_EQ(found("pet"), "Pet Show;Pet Shop;Hats;") << "a top game first, then the closest title";
  // Fewer than three letters find nothing. "pet-shop" finds nothing although "Pet Shop!" does, so
  // a hyphen doesn't stand for a space.
  for (const char* nothing : {"", "  ", "p", "pe", "pet-shop", "!!!", "\u00fc\u00fc\u00fc"}) EXPECT_EQ(found(nothing), "") << nothing;
  // Two empty strings have the length 0 and must count as equal instead of leading to a division
  // by zero.
  EXPECT_FLOAT_EQ(Assets::GamesTabAssets::CalculateStringSimilarity("", ""), 1);
  // One letter is changed and one added, 2 steps over the longer length of 6. Letters are counted,
  // not bytes: in UTF-8 the umlaut takes two bytes, which would make it 3 steps.
  EXPECT_FLOAT_EQ(Assets::GamesTabAssets::CalculateStringSimilarity("k\u00e4tze", "katzen"), 1 - 2.0f / 6);
}

}  // namespace engine
