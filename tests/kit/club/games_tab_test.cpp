// The games' tab with the real catalogue and the real looks, moved by a finger.

#include "kit/club/games/games_tab.h"
#include "engine/input/inject.h"
#include "kit/club/club_world.h"
#include "support/real_content.h"
#include "support/test_server.h"

using namespace Quillon::Subscription;
using namespace Quillon::Subscription::UI;

namespace engine {

// Drives the games' tab in a simulated world and checks what it shows, what it gives back and how
// it answers a finger. The fixture writes a first scene, starts it and waits until the tab reports
// ready, so its tests begin with a catalogue in hand. They open the tab through Root and then
// reach its views through the tab object, while injected pointer samples and counted frames move
// things along. The last test does without this fixture: it serves packages from its own server
// and swaps whole catalogues.
class GamesTabWorld : public ClubWorld {
 protected:
  GamesTabWorld() {
    UseRealContent(folder / "content");
    Write("scenes/first.json", R"({ "objects": [ { "name": "Kit", "components": { "Quillon": {} } },
        { "name": "Tools", "components": { "QuillTools": {} } }, { "name": "Club", "components": { "SubscriptionDataConfig": {} } } ] })");
  }
  void SetUp() override {
    Start("first");
    ASSERT_TRUE(Until([] { return Root::TabReady(Tab::Games); }));
    games = Media::GamesTab();
  }

  void Open() { Root::Open(Tab::Games, SubscriptionButtonPlacement::none, "test"); }
  // The first call has to come after Open(). The found tab is kept, so the search runs again only
  // when the Ref is empty.
  GamesTab& TheTab() {
    if (!tab) tab = Scenes::Persistent().Get<GamesTab>();  // is found while it is shown
    return *tab;
  }
  GamesTabMainView& Main() { return *TheTab().mainView; }
  // Waits rather than merely asks: the world runs on until the top row has a tile or Until gives
  // up.
  bool IsFilled() {
    return Until([&] { return Main().topGamesGroup->Views().Count() > 0; });
  }
  // Adds one for each texture still held, so a game can count up to four times. Zero means that
  // every picture of these four kinds has been given back.
  int PicturesLeft() const {
    int count = 0;
    for (const auto& game : games->apps)
      for (int kind = 0; kind < 4; ++kind) count += game->GetTexture(static_cast<Assets::GamesTabAssetType>(kind)) != nullptr;
    return count;
  }
  // Presses at seven evenly spaced points, the first at the start and the last at the end, with
  // frames after each; {-150, 90} goes in steps of {-25, 15}. The release repeats the last point,
  // so lifting the finger adds no movement.
  void Swipe(Vec2 from, Vec2 way) {
    for (int i = 0; i <= 6; ++i) InjectPointer(0, from + way * (static_cast<float>(i) / 6), true), Frames();
    InjectPointer(0, from + way, false), Frames();
  }
  // Corners 0 and 2 lie opposite each other, so their mean is the centre.
  static Vec2 MiddleOf(const Object& element) {
    const auto corners = element.Rectangle()->WorldCorners();
    return Vec2(corners[0] + corners[2]) / 2.0f;
  }
  // Joins the titles in tile order, so one comparison checks both which games are there and how
  // they are sorted.
  static std::string Shown(const BaseGamesGroup& row) {
    std::string all;
    for (const auto& tile : row.Views().Views()) all += tile->Game->title + ";";
    return all;
  }

  Catalogue games;
  Ref<GamesTab> tab;
};

TEST_F(GamesTabWorld, RowsShowTheirCategoriesAndPagesOpenAboveThem) {
  Open();
  ASSERT_TRUE(IsFilled());
  GamesTabMainView& main = Main();
  EXPECT_EQ(Shown(*main.topGamesGroup), "Tulip Tram;Puddle Post;Wobble Pancakes;Comet Carrots;Teacup Harbour;");
  // Tulip Tram stands in the top row too: a game may belong to several categories.
  EXPECT_EQ(Shown(*main.newContentGameGroup), "Snip Snip Cloud;Mumblemole;Oompah Meadow;Tulip Tram;");
  EXPECT_EQ(main.allGamesGroup->Views().Count(), 10);
  for (const auto& tile : main.topGamesGroup->Views().Views()) {
    const Vec2 picture = tile->image->object().Rectangle()->Local().Size();
    EXPECT_NEAR(picture.x / picture.y, 2, 0.02f) << "pictures keep their shape";
  }

  TheTab().MoreGamesButtonClicked(*main.topGamesGroup);
  ASSERT_TRUE(Until([&] { return TheTab().moreView->IsShown(); }));
  EXPECT_FALSE(main.object().IsActive());
  TheTab().GameClicked(games->GetGameByID(9));
  ASSERT_TRUE(Until([&] { return TheTab().detailsView->IsShown(); }));
  // Clicked while the details of game 9 are still open. The single Hide() below must lead back to
  // the page of more games, not to game 9.
  TheTab().GameClicked(games->GetGameByID(1));  // one that is like it
  Frames(3);
  TheTab().detailsView->Hide();
  EXPECT_TRUE(TheTab().moreView->IsShown());
  EXPECT_FALSE(main.object().IsActive());
  TheTab().moreView->Hide();
  EXPECT_TRUE(main.object().IsActive());
  TheTab().TryOpenSearchView();
  ASSERT_TRUE(Until([&] { return TheTab().searchView->IsShown(); }));
  // Closes with the search still open, which is what the last check of this test relies on.
  Root::Close();
  ASSERT_TRUE(Settle());
  EXPECT_EQ(PicturesLeft(), 0);
  Open();
  ASSERT_TRUE(IsFilled());
  EXPECT_TRUE(main.object().IsActive());
  EXPECT_FALSE(TheTab().searchView->IsShown()) << "every visit begins on the main page";
}

// Whenever one leaves, everything is given back.
TEST_F(GamesTabWorld, AHundredVisitsLeaveNothingBehind) {
  Open();
  ASSERT_TRUE(IsFilled());
  // Other pages keep hidden tiles for their next filling; whether one of them opens here depends on how fast its pictures come.
  const auto objects = [&] { return Main().object().GetAllInChildren<Rectangle>(true).size(); };
  // Taken once the rows are filled, so that the later count compares one filled page with another.
  const std::size_t before = objects();
  for (int visit = 0; visit < 100; ++visit) {
    Root::Close();
    // Zero to two frames closed and, below, zero to three frames open: the mixture also covers
    // closing and opening with no frame between them.
    Frames(visit % 3);
    Open();
    Frames(visit % 4);
    // The division comes first, so the ids run from 1 to 10 and start again: visit 45 gives 1 + 9
    // % 10 = 10, visit 50 gives 1 + 10 % 10 = 1.
    if (visit % 5 == 0) TheTab().GameClicked(games->GetGameByID(1 + visit / 5 % 10));  // not there yet when the tab closes
    if (visit % 7 == 0) TheTab().MoreGamesButtonClicked(*Main().newGamesGroup);
  }
  Root::Close();
  ASSERT_TRUE(Settle());
  EXPECT_EQ(PicturesLeft(), 0);
  Open();
  ASSERT_TRUE(IsFilled() && Settle());
  EXPECT_EQ(Main().topGamesGroup->Views().Count(), 5) << "no tile twice";
  EXPECT_EQ(objects(), before);
  // The message is only built when the check fails, so front() is not called on an empty list.
  EXPECT_TRUE(problems.empty()) << problems.front();
}

TEST_F(GamesTabWorld, AFingerMovesTheRowOrThePageButNeverBoth) {
  Open();
  ASSERT_TRUE(IsFilled());
  Frames(3);
  GamesTabMainView& main = Main();
  const Object &page = *main.rootScrollRect->content, &row = *main.topGamesGroup->scrollRect->content;
  // Packs the row's x and the page's y into one value, the only two coordinates a drag may change
  // here.
  const auto places = [&] { return Vec2(row.Rectangle()->position.x, page.Rectangle()->position.y); };
  const struct {
    Vec2 way;
    // The longer axis decides, and an exact diagonal such as {-120, 120} goes to the page.
    bool movesRow, movesPage;
  } cases[] = {{{-150, 90}, true, false}, {{-90, 150}, false, true}, {{-120, 120}, false, true}};
  for (const auto& one : cases) {
    SCOPED_TRACE(one.way.x);
    const Vec2 before = places();
    Swipe({700, 600}, one.way);
    EXPECT_EQ(places().x != before.x, one.movesRow);
    EXPECT_EQ(places().y != before.y, one.movesPage);
    // Lets any glide after the release run out; otherwise it would count as movement in the next
    // case.
    Frames(120);
  }
  EXPECT_FALSE(TheTab().detailsView->IsShown()) << "a drag is no tap";

  // A shortcut leads to its row; a finger stops it on its way.
  main.ShortcutClicked(Assets::GamesTabGroupType::New);
  Frames(40);
  const auto corners = main.newGamesGroup->object().Rectangle()->WorldCorners(),
             view = main.rootScrollRect->object().Rectangle()->WorldCorners();
  // Dividing by the world scale turns the gap into the page's own units, so the 40 does not depend
  // on the size of the screen.
  EXPECT_NEAR((view[1].y - corners[1].y) / main.object().WorldScale().y, 40, 1);
  main.ShortcutClicked(Assets::GamesTabGroupType::All);
  // Few enough frames that the page is still on its way when the finger comes down.
  Frames(6);
  InjectPointer(0, {700, 300}, true), Frames(2);
  const float stopped = places().y;
  Frames(20);
  EXPECT_NEAR(places().y, stopped, 0.5f);
  InjectPointer(0, {700, 300}, false), Frames();
}

TEST_F(GamesTabWorld, ARowWithMoreToComeGlidesBackOnceItIsSeen) {
  Open();
  ASSERT_TRUE(IsFilled());
  BaseGamesGroup& row = *Main().recommendedGamesGroup;
  const auto place = [&] { return row.scrollRect->content->Rectangle()->position.x; };
  Frames(5);
  EXPECT_EQ(place(), 0) << "nobody has seen it yet";
  Main().ShortcutClicked(row.type);
  // Once the row is past -300 the touch catches it on its way back to 0, which is why it must come
  // to rest left of -100.
  ASSERT_TRUE(Until([&] { return place() < -300; }));
  InjectPointer(0, MiddleOf(row.scrollRect->object()), true), Frames(2);
  const float stopped = place();
  EXPECT_LT(stopped, -100);
  Frames(20);
  EXPECT_EQ(place(), stopped) << "a touch stops it";
  InjectPointer(0, {0, 0}, false), Frames();
}

// A newer catalogue may arrive while somebody looks at the old one, who may still open pages of it.
TEST_F(ClubWorld, AReplacedCatalogueKeepsItsPicturesWhileItIsShown) {
  Package("one.zip", {{"config.json", kCatalogue}, {"icon.png", kPicture}});
  const std::string package = *Files::Read(folder / "content/club/one.zip");
  TestServer server([&](const TestServer::Request& request) -> TestServer::Answer {
    if (request.path.starts_with("/media/games_")) return {.body = package};
    return {.status = 404};
  });
  UseHost(server.Url(""));
  Start("first");
  ASSERT_TRUE(Settle());
  // Takes the old catalogue first, because a different one is the only sign that the update has
  // arrived. That handle lives until the lambda returns, so FinishAll() in here cannot yet clear
  // away the old folder; callers that count folders afterwards run it once more. A failed
  // ASSERT_TRUE leaves the lambda, not the test.
  const auto update = [&](const std::string& name) {
    const auto before = Media::GamesTab();
    Assets::SubscriptionData data;
    data.media_files = Assets::MediaFiles{.app_assets = "/media/" + name};
    Media::Init(data);
    ASSERT_TRUE(Until([&] { return Media::GamesTab() != before; }));
    Tasks::FinishAll();
  };
  const auto folders = [] { return std::distance(std::filesystem::directory_iterator(Media::GamesPath()), {}); };
  update("games_1.zip");
  auto shown = Media::GamesTab();
  update("games_2.zip");
  EXPECT_TRUE(std::filesystem::exists(shown->Folder() / "icon.png"));
  EXPECT_EQ(folders(), 2);
  // Lets go of the last handle to the first catalogue. Its folder goes in a task, hence
  // FinishAll() before counting.
  shown = nullptr;
  Tasks::FinishAll();
  EXPECT_EQ(folders(), 1);
  update("games_3.zip");
  Tasks::FinishAll();
  EXPECT_EQ(folders(), 1) << "nobody looked";
}

}  // namespace engine
