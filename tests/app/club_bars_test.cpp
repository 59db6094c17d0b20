// The club's bar as one meets it in the game: it opens over the start screen and over a room, leads to its tabs, and lets the child play on.

#include "engine/draw/window.h"
#include "engine/play/driver.h"
#include "game/core/session/game_manager.h"
#include "kit/club/bars/navigation_bar.h"
#include "kit/club/bars/navigation_bar_button.h"
#include "kit/club/ui/layout/bar_room.h"
#include "kit/core/indicators.h"
#include "support/session.h"

using namespace Quillon::Subscription;
using Quillon::Indicators::IndicatorManager, Quillon::Indicators::IndicatorType;

namespace {

// Each test gets a folder of its own, and the sessions it starts one after another share it.
class ClubBars : public testing::Test {
 protected:
  const TemporaryFolder data{"club-bars"};

  // Starts the dogs' room in a window of the given size and waits until the start screen stands
  // there. The game is still paused then, so a test that wants the room has to tap the play button
  // first.
  void Play(const std::function<void(engine::Driver&)>& play, int width = 1600, int height = 900) {
    Session([&] {
      engine::Driver driver(
          {.draw = false, .scene = "DogRoom", .seed = 5, .data = data, .width = width, .height = height});
      driver.Wait(1.6f);
      play(driver);
    });
  }
};

bool IsPaused() { return GameManager::instance->IsGamePaused(); }
// Takes two opposite corners as the smallest and largest point and drops the depth. This holds for
// elements that are not rotated.
Box2 OnScreen(const Object& element) {
  const auto corners = element.Rectangle()->WorldCorners();
  return {Vec2(corners[0]), Vec2(corners[2])};
}

}  // namespace

// The same walk in a wide and in an upright window, since the bar is laid out differently in each.
TEST_F(ClubBars, FromTheStartThroughTheTabsBackIntoTheGame) {
  for (const auto& [width, height] : {std::pair(1600, 900), std::pair(900, 1600)})
    Play(
        [&](engine::Driver& play) {
          const auto isOpen = [](ContentTabType tab) { return SubscriptionRoot::CurrentlyOpenTab() == tab; };
          const Object &playButton = *play.Find("Club/Frame/Bar/PlayButton/Scaler"), &mask = *play.Find("Club/Frame/Bar/Mask");
          // Noted while the play button is the chosen one, so that it can be seen to shrink when a
          // tab takes its place.
          const float chosen = playButton.LocalScale().x;
          EXPECT_TRUE(play.Find("Club/Switches/Root/Holder")->IsActive());

          play.Tap("Club/Frame/Bar/QuillJam");
          play.Wait(0.5f);
          ASSERT_TRUE(isOpen(ContentTabType::QuillJam));
          EXPECT_TRUE(play.Find("Club/Tabs/QuillJam Tab/Content/Soon")->IsActive()) << "there is no page yet";
          EXPECT_LT(playButton.LocalScale().x, chosen);
          const Vec3 chosenPlace = play.Find("Club/Frame/Bar/QuillJam")->Position();
          // The bar runs down the wide window and across the upright one. The smaller of the two
          // distances is taken, so the check fits both layouts.
          EXPECT_LT(std::min(std::abs(mask.Position().x - chosenPlace.x), std::abs(mask.Position().y - chosenPlace.y)), 1);
          EXPECT_FALSE(play.Find("Club/Switches/Root/Holder")->IsActive());

          // Loading may take a while, so the tab gets up to a minute before it is tapped.
          ASSERT_TRUE(play.WaitUntil([] { return SubscriptionRoot::TabReady(ContentTabType::QuillClub); }, 60));
          play.Tap("Club/Frame/Bar/Club");
          play.Tap("Club/Frame/Bar/QuillJam");
          // The three taps follow without a wait between them, and the last one has to win.
          play.Tap("Club/Frame/Bar/Club");  // small hands try everything
          play.Frames(2);
          EXPECT_TRUE(isOpen(ContentTabType::QuillClub));

          EXPECT_TRUE(IsPaused());
          play.Tap("Club/Frame/Bar/PlayButton");
          EXPECT_TRUE(play.WaitUntil([] { return !IsPaused(); }, 2));
          play.Wait(1);
          EXPECT_FALSE(play.Find("Club/Frame/Bar")->IsActive());
          EXPECT_TRUE(isOpen(ContentTabType::None));
          // The room reserved for the bar keeps its size although the bar itself is gone.
          EXPECT_GT(BarRoom::Size(), 0);
        },
        width, height);
}

TEST_F(ClubBars, TheMenuButtonOpensTheClubOverTheRoomAndEverythingComesBack) {
  Play([](engine::Driver& play) {
    play.Tap("Club/Frame/Bar/PlayButton");
    ASSERT_TRUE(play.WaitUntil([] { return !IsPaused(); }, 2));
    play.Wait(1);
    const Object& pause = *play.Find("HUD/Frame/Pause");
    // The resting place, noted while the club is closed, to compare with after it has closed
    // again.
    const Vec3 place = pause.Position();
    play.Tap("HUD/Frame/Club/Menu");
    play.Wait(1);
    EXPECT_TRUE(SubscriptionRoot::IsOpen());
    // The window is 1600 wide, so the button has to be moved out past its right edge completely.
    EXPECT_GE(OnScreen(pause).min.x, 1600) << "it would lie under the bar";

    const bool sounds = IndicatorManager::GetController(IndicatorType::Sounds).Value();
    play.Tap("Club/Switches/Root/Holder/Sounds");
    EXPECT_NE(IndicatorManager::GetController(IndicatorType::Sounds).Value(), sounds);
    // A second tap puts the setting back as it was.
    play.Tap("Club/Switches/Root/Holder/Sounds");

    play.TapAt({800, 200});  // beside everything: back to the game
    play.Wait(1);
    EXPECT_FALSE(SubscriptionRoot::IsOpen());
    // Half a unit is allowed for the end of the movement.
    EXPECT_LT(glm::distance(pause.Position(), place), 0.5f);
    EXPECT_FALSE(IsPaused());
    play.Tap("HUD/Frame/Pause");
    play.Wait(0.5f);
    EXPECT_TRUE(IsPaused()) << "nothing of the club lies over the game any more";
    play.Tap("Club/Frame/Bar/PlayButton");
    // Checked without waiting: the club counts as closed from the tap on, even if the bar still
    // needs time to leave.
    EXPECT_FALSE(SubscriptionRoot::IsOpen());
  });
}

// The layout is chosen when the club opens. Turning the window during play shows at the next
// opening, while turning it with the club open changes nothing until it is closed and opened
// again.
TEST_F(ClubBars, AreMadeForTheWindowThatThereIsWhenTheClubOpens) {
  Play([](engine::Driver& play) {
    // In an upright window the bar lies across it, so it is wider than it is tall.
    const auto isUpright = [&] {
      const Vec2 bar = OnScreen(*play.Find("Club/Frame/Bar")).Size();
      return bar.x > bar.y;
    };
    // The wait covers both the end of the pause and the bar's way out, so the next step meets the
    // running game.
    const auto playOn = [&] {
      play.Tap("Club/Frame/Bar/PlayButton");
      play.Wait(1.5f);
    };
    playOn();
    engine::Window::Resize(900, 1600);
    play.Wait(0.5f);
    play.Tap("HUD/Frame/Pause");
    play.Wait(1.5f);
    EXPECT_TRUE(isUpright());
    engine::Window::Resize(1200, 900);
    play.Wait(0.5f);
    EXPECT_TRUE(SubscriptionRoot::PortraitMode) << "nothing changes under the finger";
    playOn();
    play.Tap("HUD/Frame/Pause");
    play.Wait(1.5f);
    EXPECT_FALSE(isUpright());
    // 1200 by 900 is 4 to 3, which counts as a tablet's shape.
    EXPECT_TRUE(SubscriptionRoot::TabletMode);
    playOn();
    EXPECT_FALSE(IsPaused());
  });
}
