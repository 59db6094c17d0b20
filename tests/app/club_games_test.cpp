// A parent looks at the other games before the child plays on: from the start screen to a game's page and back into the room.

#include "engine/play/driver.h"
#include "game/core/session/game_manager.h"
#include "kit/club/games/games_tab.h"
#include "kit/club/subscription_root.h"
#include "support/session.h"

using namespace Quillon::Subscription;

// Taps its way from the list of games to one game's details, back, into the search and out to the
// room. Whatever fills or opens over several frames is awaited before the next tap, as a tap that
// comes too early would meet nothing.
TEST(ClubGames, FromTheStartToTheDetailsOfAGameAndBackIntoTheRoom) {
  const TemporaryFolder data("club-games");
  Session([&] {
    engine::Driver play(
        {.draw = false, .scene = "DogRoom", .seed = 5, .data = data, .width = 1600, .height = 900});
    play.Wait(1.6f);
    ASSERT_TRUE(play.WaitUntil([] { return SubscriptionRoot::TabReady(ContentTabType::Games); }, 60));
    play.Tap("Club/Frame/Bar/Games");
    const auto* tab = engine::Scenes::Persistent().Get<UI::GamesTab>();
    ASSERT_TRUE(tab);
    ASSERT_TRUE(play.WaitUntil([&] { return tab->mainView->topGamesGroup->Views().Count() > 0; }, 60));
    play.Frames(2);
    play.TapAt({250, 600});  // the first large picture
    ASSERT_TRUE(play.WaitUntil([&] { return tab->detailsView->IsShown(); }, 60));
    // The list is switched off while the details are shown, and Back has to switch it on again.
    EXPECT_FALSE(tab->mainView->object().IsActive());
    play.Tap("Club/Tabs/Games/Details/Content/Back");
    EXPECT_TRUE(tab->mainView->object().IsActive());
    play.Tap("Club/Tabs/Games/Main/Content/Header/Search/Button");
    ASSERT_TRUE(play.WaitUntil([&] { return tab->searchView->IsShown(); }, 60));
    play.Type("tram");
    EXPECT_EQ(tab->searchView->searchedGamesGroup->Views().Count(), 1);

    // The room has stood still behind the club. Leaving has to end the pause within two seconds
    // and leave no tab open.
    EXPECT_TRUE(GameManager::instance->IsGamePaused());
    play.Tap("Club/Frame/Bar/PlayButton");
    EXPECT_TRUE(play.WaitUntil([] { return !GameManager::instance->IsGamePaused(); }, 2));
    EXPECT_EQ(SubscriptionRoot::CurrentlyOpenTab(), ContentTabType::None);
  });
}
