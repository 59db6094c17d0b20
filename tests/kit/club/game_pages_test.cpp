// The pages of one game, of its pictures and of the search, as they are drawn, with a small catalogue and a finger.

#include "engine/draw/png.h"
#include "engine/input/inject.h"
#include "kit/club/data/subscription_data_config.h"
#include "kit/club/games/details/games_tab_details_view.h"
#include "kit/club/games/details/games_tab_image_carousel_view.h"
#include "kit/club/games/details/games_tab_more_view.h"
#include "kit/club/games/search/games_tab_search_view.h"
#include "kit/club/links/leaving_popup.h"
#include "kit/club/links/links.h"
#include "kit/club/media/game_screenshot_assets.h"
#include "support/real_content.h"
#include "support/world.h"

using namespace Quillon::Subscription;
using namespace Quillon::Subscription::UI;

namespace engine {

// Makes single pages from their templates on a bare canvas, without starting the club. The
// catalogue is built by hand and the screenshots are read from a folder that the tests fill.
class GamePages : public World {
 protected:
  static bool Comes(const std::function<bool()>& condition) {  // from the disk
    for (int i = 0; i < 3000 && !condition(); ++i) Frames(), usleep(500);
    return condition();
  }
  void SetUp() override {
    UseRealContent(folder / "content");
    Start();
    canvas = &Object::Create("Canvas");
    canvas->Add<Canvas>();
    // The settings are normally filled by the record, which isn't loaded here, so they have to be
    // created before a page asks for them.
    SubscriptionDataConfig::settings.emplace().game_details_view_large_screenshots_enabled = true;
    const auto shots = std::make_shared<Assets::GameScreenshotAssets>(folder / "shots", "", std::vector<std::string>());
    games = Assets::GamesTabAssets::ManualConstructor(folder, kCatalogue, shots);
  }
  void TearDown() override {
    World::TearDown();
    // The settings are static and would otherwise reach the next test. Problems are checked last,
    // so those reported while the world is taken down count as well.
    SubscriptionDataConfig::settings.reset();
    EXPECT_TRUE(problems.empty()) << problems.front();
  }
  template <class Page>
  Page& Make(const std::string& name) {
    return *Templates::Make("club/games/" + name, canvas)->Get<Page>();
  }
  void Picture(const std::string& name, int width, int height) {
    WritePng(folder / "shots" / name, {width, height, PictureBytes(static_cast<std::size_t>(width * height * 4), 255)});
  }
  void Swipe(Vec2 from, Vec2 to) {
    // The finger goes down and moves in six positions, one for each frame, and is then lifted at
    // the end. From (800, 500) to (400, 480) it moves by 80 to the left and 4 in height per frame,
    // so it is a drag and not a tap.
    for (int i = 0; i <= 5; ++i) InjectPointer(0, Lerp(from, to, static_cast<float>(i) / 5), true), Frames();
    InjectPointer(0, to, false), Frames();
  }

  // Game 1 lists itself among its similar games, and game 4 has no icon. Neither may show up as a
  // tile in those places.
  static constexpr const char* kCatalogue = R"({"apps":[
      {"id":1,"title":"Pet Shop","subtitle":"Buy a hat","description":"Hats!","large_icon":"icon.png","similar_games":[2,1,3]},
      {"id":2,"title":"Hats","subtitle":"For every pet","large_icon":"icon.png"},
      {"id":3,"title":"\u00c4pfel","subtitle":"Petals","large_icon":"icon.png"},
      {"id":4,"title":"Pets without an icon"}], "recommended_for_you_short":[2,3]})";
  Object* canvas = nullptr;
  Catalogue games;
};

TEST_F(GamePages, ASwipeGoesOnByOnePicture) {
  auto& view = Make<GamesTabImageCarouselView>("pictures");
  const auto texture = Texture::Later(1600, 900, {});
  // The pictures keep their places and the holder moves: with picture n in focus it stands at -n *
  // step, where a step is one picture's width and the spacing.
  const auto strip = [&] { return view.contentHolder->object().LocalPosition().x; };
  const auto children = [&] { return view.contentHolder->object().GetAllInChildren<ImageCarouselChildView>(); };
  const auto scales = [&] {
    std::string all;
    for (const auto* child : children()) all += Format("{0:0.0} ", child->object().LocalScale().x);
    return all;
  };
  view.Setup({}, 0);
  EXPECT_FALSE(view.object().IsActive());

  view.Setup(std::vector(5, texture), 2);
  Frames();
  const Vec2 size = children().at(0)->root->size;
  EXPECT_NEAR(size.x / size.y, 16.0f / 9, 0.001f);
  EXPECT_LE(size.x, view.dynamicContainer->Local().Size().x - 2 * view.horizontalPadding + 0.01f);
  const float step = size.x + view.spacing;
  for (std::size_t i = 0; i < 5; ++i) EXPECT_NEAR(children().at(i)->object().LocalPosition().x, step * static_cast<float>(i), 0.1f);
  EXPECT_NEAR(strip(), -2 * step, 0.1f);
  // Only the picture in focus has its full size, the others are drawn at 0.8.
  EXPECT_EQ(scales(), "0.8 0.8 1.0 0.8 0.8 ");

  const Vec2 middle(800, 500), left(400, 480);
  Swipe(middle, left);
  EXPECT_EQ(view.FocusedViewID(), 3) << "a finger to the left shows the next one";
  Frames(5);
  // Five frames after the swipe the strip is still moving. The second swipe must count from
  // picture 3, the new focus, and not from where the strip happens to be.
  const float underway = strip();
  Swipe(middle, left);
  EXPECT_EQ(view.FocusedViewID(), 4);
  EXPECT_LT(strip(), underway);
  Frames(40);
  EXPECT_NEAR(strip(), -4 * step, 0.1f);
  EXPECT_EQ(scales(), "0.8 0.8 0.8 0.8 1.0 ");
  Swipe(middle, left);
  EXPECT_EQ(view.FocusedViewID(), 4) << "the last one stays";
  // Starts a move back and closes the view in the middle of it. If the move lived on, it would
  // pull the new strip of two pictures away from 0.
  Swipe(left, middle);
  Frames(5);
  view.Close();
  view.Setup(std::vector(2, texture), 0);
  Frames(40);
  EXPECT_NEAR(strip(), 0, 0.1f) << "what was on its way is forgotten";
  EXPECT_EQ(scales(), "1.0 0.8 ");
}

TEST_F(GamePages, ScreenshotsTakeThePlacesThatWaitForThem) {
  auto& view = Make<GamesTabDetailsView>("details");
  auto& strip = *view.screenshotGroup;
  const auto game = games->GetGameByID(1);
  // Writes one sign for each tile: # for one with a picture, a dot for one that still waits.
  const auto tiles = [&] {
    std::string all;
    for (const auto& tile : strip.object().GetAllInChildren<GameScreenshotView>()) all += tile->Screenshot() ? "#" : ".";
    return all;
  };
  int emptied = 0;
  Tracked listener;
  ScreenshotClickEventArgs clicked;
  view.ScreenshotClicked.Add(listener, [&](const ScreenshotClickEventArgs& args) { clicked = args; });

  const struct {
    int pictures;
    std::string expected;
  } cases[] = {{0, ""}, {3, "###"}, {7, "#######"}};
  for (const auto& one : cases) {
    SCOPED_TRACE(one.pictures);
    std::filesystem::remove_all(folder / "shots");
    std::filesystem::create_directories(folder / "shots/1_1");
    // While the archive is loading, the page can't know how many pictures will come and shows five
    // waiting tiles. Afterwards there are as many as pictures: none, three, or more than the five.
    game->SetScreenshotZipLoading(true);
    view.Setup(games, game);
    // Added after Setup(), so it reports the next time the page is emptied. Of three fillings only
    // the first two are followed by another, which gives 2 at the end.
    view.OnDispose.Once(listener, [&] { ++emptied; });
    EXPECT_EQ(tiles(), ".....");
    for (int i = 0; i < one.pictures; ++i) Picture(Format("1_1/{0}.png", i), 16, 9);
    // The file that can't be read must neither get a tile nor keep the others from appearing.
    if (one.pictures > 0) Files::Write(folder / "shots/1_1/4-broken.png", "no picture");
    game->SetScreenshotZipLoading(false);
    EXPECT_TRUE(Comes([&] { return tiles() == one.expected; })) << tiles();
    EXPECT_EQ(strip.object().IsActive(), one.pictures > 0);
  }
  EXPECT_EQ(emptied, 2) << "filling it anew empties it once";

  // A tap on one of them hands over all.
  auto* second = strip.object().GetAllInChildren<GameScreenshotView>().at(1);
  second->button->Click();
  ASSERT_EQ(clicked.AllScreenshots.size(), 7u);
  EXPECT_EQ(clicked.ClickedScreenshot, clicked.AllScreenshots[1]);
  clicked = {};
  // With large screenshots turned off, a tap must not report anything, so the cleared arguments
  // stay empty.
  SubscriptionDataConfig::settings->game_details_view_large_screenshots_enabled = false;
  view.Setup(games, game);
  EXPECT_TRUE(Comes([&] { return tiles() == "#######"; })) << tiles();
  strip.object().GetAllInChildren<GameScreenshotView>().at(1)->button->Click();
  EXPECT_TRUE(clicked.AllScreenshots.empty());

  // A game isn't like itself; and what arrives after the page has closed changes nothing.
  std::string similar;
  for (const auto& tile : view.recommendedGamesGroup->Views().Views()) similar += tile->Game->title + ";";
  EXPECT_EQ(similar, "Hats;\u00c4pfel;");
  game->SetScreenshotZipLoading(true);
  view.Setup(games, game);
  view.Hide();
  game->SetScreenshotZipLoading(false);
  EXPECT_EQ(tiles(), "");

  // Nor does a picture that was being read when the page was filled anew.
  view.Setup(games, game);
  game->SetScreenshotZipLoading(true);
  view.Setup(games, game);
  EXPECT_TRUE(Comes([] { return !Awaiting::IsAnybody(); }));
  EXPECT_EQ(tiles(), ".....");
}

TEST_F(GamePages, TheSearchAnswersFromTheThirdLetterOn) {
  auto& view = Make<GamesTabSearchView>("search");
  view.Setup(games);
  EXPECT_TRUE(view.searchField->HasFocus());
  // Each row gives what is typed, the titles found, the text that the notice of no results must
  // contain, and the layout's spacing and top padding. Rows with too little typed show neither
  // tiles nor a notice. Two umlauts are four bytes but only two letters, so they are too short.
  // Typing "pet" finds titles and subtitles, but not the game without an icon.
  const struct {
    std::string typed, found, nothing;
    float spacing, top;
  } cases[] = {{"pe", "", "", 0, 40},
               {"pet", "Pet Shop;\u00c4pfel;Hats;", "", 80, 60},
               {"PETAL", "\u00c4pfel;", "", 80, 60},
               {"pe", "", "", 0, 40},
               {"   ", "", "", 0, 40},
               {"a b", "", "a b", 40, 40},
               {"\u00e4\u00f6", "", "", 0, 40},
               {"\u00c4PFEL", "\u00c4pfel;", "", 80, 60},
               {"<b>x</b> {0}", "", "<b>x</b> {0}", 40, 40}};
  for (const auto& one : cases) {
    SCOPED_TRACE(one.typed);
    view.searchField->Set(one.typed);
    Frames();
    std::string found;
    // An inactive group may still hold the tiles of the row before, so these count only while it
    // is shown.
    if (view.searchedGamesGroup->object().IsActive())
      for (const auto& tile : view.searchedGamesGroup->Views().Views()) found += tile->Game->title + ";";
    EXPECT_EQ(found, one.found);
    const NoSearchResultsGroup& nothing = *view.noSearchResultsGroup;
    EXPECT_EQ(nothing.object().IsActive(), !one.nothing.empty());
    if (!one.nothing.empty()) {
      EXPECT_NE(nothing.noResultsText->text.find(one.nothing), std::string::npos);
    }
    EXPECT_FALSE(nothing.object().IsActive() && nothing.noResultsText->tags) << "what somebody typed is no markup";
    EXPECT_EQ(view.scrollVerticalLayout->spacing.y, one.spacing);
    EXPECT_EQ(view.scrollVerticalLayout->padding.w, one.top);
  }
  view.searchField->Set("pet");
  view.Hide();
  EXPECT_EQ(view.searchField->value, "");
  EXPECT_FALSE(view.searchField->HasFocus());
  // The same page is filled a second time. It must start with an empty search, and the two
  // recommended games must not become four tiles.
  view.Setup(games);
  EXPECT_FALSE(view.searchedGamesGroup->object().IsActive());
  EXPECT_EQ(view.recommendedGamesGroup->Views().Count(), 2) << "no tile twice";
}

// Whoever can add is let out, once.
TEST_F(GamePages, ALinkLeavesTheGameForGrownUps) {
  std::vector<std::string> opened;
  Tracked reader;
  // Here opening a link only writes a line to the log, so the lines are collected to see whether
  // and how often it happened.
  Log::onLine.Add(reader, [&](const LogLine& line) {
    if (line.text.starts_with("Would open ")) opened.push_back(line.text);
  });
  for (const bool isRight : {false, true}) {
    LinkOpener::AskAndOpen("https://example.org/shop", true);
    Frames(30);
    ParentalGate* gate = Scenes::Active().Get<ParentalGate>();
    ASSERT_TRUE(gate);
    int a = 0, b = 0;
    // The sum is read from the question as it is shown, since its numbers aren't known beforehand.
    ASSERT_EQ(std::sscanf(gate->questionObj->text.c_str(), "%d + %d", &a, &b), 2);
    for (const auto& button : gate->answersObj)
      if ((button->object().GetInChildren<Text>()->text == std::to_string(a + b)) == isRight) {
        gate->SubmitAnswer(button.get());
        break;
      }
    Frames(40);
    // The list is kept over both rounds. A wrong answer adds nothing, and the right one adds
    // exactly one line.
    EXPECT_EQ(opened.size(), isRight ? 1u : 0u);
    EXPECT_FALSE(Scenes::Active().Get<ParentalGate>(true)) << "the question stays over the club";
  }
}
}  // namespace engine
