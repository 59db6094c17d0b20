// A parent looks for a game in the club, with a finger and the keys: the search, the game's page, its pictures and the way to the store.

#include "engine/play/driver.h"
#include "game/core/session/game_manager.h"
#include "kit/club/games/games_tab.h"
#include "kit/club/subscription_root.h"
#include "support/session.h"

using namespace Quillon::Subscription;

namespace {

const std::string kPages = "Club/Tabs/Games/";

Vec2 MiddleOf(const Object& element) {
  const auto corners = element.Rectangle()->WorldCorners();
  return Vec2(corners[0] + corners[2]) / 2.0f;
}

void LookForAGame(engine::Driver& play) {
  play.Wait(1.6f);
  ASSERT_TRUE(play.WaitUntil([] { return SubscriptionRoot::TabReady(ContentTabType::Games); }, 60));
  play.Tap("Club/Frame/Bar/Games");
  ASSERT_TRUE(play.WaitUntil([] { return SubscriptionRoot::CurrentlyOpenTab() == ContentTabType::Games; }, 10));
  auto& tab = *engine::Scenes::Persistent().Get<UI::GamesTab>();
  ASSERT_TRUE(play.WaitUntil([&] { return tab.mainView->topGamesGroup->Views().Count() > 0; }, 60));

  play.Tap(kPages + "Main/Content/Header/Search/Button");
  ASSERT_TRUE(play.WaitUntil([&] { return tab.searchView->IsShown(); }, 60));
  play.Type("tram");
  play.Frames(2);
  const auto& found = tab.searchView->searchedGamesGroup->Views();
  ASSERT_EQ(found.Count(), 1);
  play.TapAt(MiddleOf(found[0].object()));
  ASSERT_TRUE(play.WaitUntil([&] { return tab.detailsView->IsShown(); }, 60));
  auto& strip = *tab.detailsView->screenshotGroup;
  ASSERT_TRUE(play.WaitUntil([&] { return strip.GetCurrentScreenshots().size() == 7; }, 60));

  // The way to the store is for grown-ups.
  std::string opened;
  engine::Tracked listener;
  engine::Log::onLine.Add(listener, [&](const engine::LogLine& line) {
    if (line.text.starts_with("Would open ")) opened = line.text;
  });
  std::function<void(bool)> gate;
  SubscriptionRoot::OpenParentalGate.Answer(listener, [&](std::function<void(bool)> then) { gate = std::move(then); });
  play.Tap(kPages + "Details/Content/Scroll/Column/Game/Room/Download");
  ASSERT_TRUE(gate);
  gate(false);
  EXPECT_EQ(opened, "");
  gate(true);
  EXPECT_TRUE(opened.ends_with("/store/tulip-tram")) << opened;

  // Upright drags move the page, also on the pictures; sideways ones the pictures alone.
  const Object &page = *tab.detailsView->rootScrollRect->content, &row = *strip.scrollRect->content;
  play.DragTo({700, 250}, {720, 700});
  play.Wait(1.5f);
  EXPECT_GT(page.Rectangle()->position.y, 300);
  const float height = page.Rectangle()->position.y;
  const Vec2 onStrip = MiddleOf(strip.object());
  play.DragTo(onStrip, onStrip - Vec2(300, 40));
  play.Wait(1.5f);
  EXPECT_LT(row.Rectangle()->position.x, -200);
  EXPECT_EQ(page.Rectangle()->position.y, height);

  play.TapAt(MiddleOf(strip.object().GetAllInChildren<UI::GameScreenshotView>().at(2)->object()));
  play.Wait(0.3f);
  auto& pictures = *tab.imageCarouselView;
  ASSERT_TRUE(pictures.object().IsActive());
  EXPECT_EQ(pictures.FocusedViewID(), 2);
  play.DragTo({900, 450}, {400, 430});
  play.Wait(0.7f);
  EXPECT_EQ(pictures.FocusedViewID(), 3);
  play.Tap(kPages + "Pictures/Content/Close");
  EXPECT_FALSE(pictures.object().IsActive());
  play.Tap(kPages + "Details/Content/Back");
  EXPECT_FALSE(tab.detailsView->IsShown());
  EXPECT_EQ(tab.searchView->searchField->value, "tram") << "the search is as it was";
  play.Tap(kPages + "Search/Content/Header/Field/Clear");
  EXPECT_EQ(tab.searchView->searchField->value, "");
  EXPECT_TRUE(tab.searchView->searchField->HasFocus());

  play.Tap("Club/Frame/Bar/PlayButton");
  EXPECT_TRUE(play.WaitUntil([] { return !GameManager::instance->IsGamePaused(); }, 2));
  EXPECT_FALSE(tab.object().IsActiveInHierarchy());
}

}  // namespace

TEST(ClubGames, AParentFindsAGameAndTheChildPlaysOn) {
  const TemporaryFolder data("club-games");
  Session([&] {
    engine::Driver play(
        {.draw = false, .scene = "DogRoom", .seed = 5, .data = data, .content = PETS_CONTENT, .width = 1600, .height = 900});
    LookForAGame(play);
  });
}
