// FindBunnies played by somebody who drags the fair about and taps anywhere, asks for help, pauses and turns the tablet.
#include <cstdlib>

#include "engine/draw/window.h"
#include "engine/play/driver.h"
#include "game/core/save/player_controller.h"
#include "game/core/save/saved_stats.h"
#include "game/core/session/scenes_management.h"
#include "game/core/stats.h"
#include "game/minigames/find_bunnies/camera_movement_controller.h"
#include "game/minigames/find_bunnies/level_manager.h"
#include "gtest/gtest.h"
#include "kit/analytics/quill_pulse_events_manager.h"
#include "support/session.h"

using FindBunnies::Bunny;
using FindBunnies::LevelManager;

namespace {

// One driver serves the whole test while levels are loaded one after another inside it.
class FindBunniesTest : public testing::Test {
 protected:
  FindBunniesTest() : data("find-bunnies"), play({.draw = false, .scene = "FindBunnies", .seed = 3, .data = data}) {
    play.Wait(1.6f);
    play.Tap("Club/Frame/Bar/PlayButton");
    play.Wait(1);
    // Counts events by name from here on, which lets a test demand that something was sent exactly
    // once.
    QuillPulseEventsManager::onSending.Add(life, [this](const QuillPulseEventsManager::Event& event) { ++sent[event.statName]; });
  }

  // Looked up anew on each call, because StartLevel replaces the manager; a reference kept across
  // it would point to the old one.
  static LevelManager& Game() { return *LevelManager::instance; }
  static FindBunnies::CameraMovementController& View() { return *FindBunnies::CameraMovementController::instance; }
  // The level is chosen through the saved number, so that has to be set before the scene loads.
  void StartLevel(int played) {
    SavedStats::SetStat(Stats::CURRENT_FIND_BUNNIES_LEVEL, played);
    const LevelManager* before = LevelManager::instance.get();
    ScenesManagement::instance->LoadScene("FindBunnies");
    // The old manager may still be there for some frames, so only a different address proves that
    // the new scene is up. The old pointer is compared, never followed.
    ASSERT_TRUE(play.WaitUntil([&] { return LevelManager::instance && LevelManager::instance.get() != before; }, 5));
    ASSERT_TRUE(play.WaitUntil([&] { return !View().GetBlockInput() && !ScenesManagement::instance->IsFading(); }, 10));
    play.Frames(3);
  }
  static bool HasWon() { return Game().winPanel->IsActive(); }
  // The middle of what peeps out, on the screen.
  static Vec2 Head(const Bunny& bunny) { return Vec2(Camera::Main()->WorldToScreen(bunny.hintParticles->Position())); }

  void BringIntoView(const Bunny& bunny) {
    const float width = engine::Screen::Size().x;
    // Done once the head is in the middle half of the screen: on one 2000 wide, between 500 and
    // 1500. Twelve drags are the limit, so an unreachable bunny cannot hang the test.
    for (int drags = 0; drags < 12 && std::abs(Head(bunny).x - width / 2) > width / 4; ++drags) {
      const float side = Head(bunny).x > width / 2 ? 1 : -1;
      const Vec2 middle(width / 2, engine::Screen::Size().y * 0.8f);
      // The finger pulls the fair along: for somebody on the right it moves 600 pixels from right
      // to left.
      play.DragTo(middle + Vec2(side * 300, 0), middle - Vec2(side * 300, 0));
      play.Wait(0.8f);
    }
  }

  // Taps anywhere, drags, asks the wand, pauses, turns the tablet; a third of the taps are good guesses.
  void PlayFor(int moves) {
    for (int move = 0; move < moves && !HasWon(); ++move) {
      // The size is read for each move, as an earlier one may have resized the window.
      const Vec2 screen = engine::Screen::Size(), place(Random::Range(0.15f, 0.8f) * screen.x, Random::Range(0.15f, 0.8f) * screen.y);
      if (!Game().IsGamePaused()) Time::SetScale(3);
      switch (Random::Range(0, 12)) {
        case 0: play.DragTo(place, {screen.x - place.x, place.y}, 0.1f); break;
        case 1: Game().OnHintClicked(); break;
        case 2: Game().PauseGame(); break;
        // At a height of 1080 this ranges from 4:3 to about 22:9.
        case 3: engine::Window::Resize(Random::Range(1440, 2640), 1080); break;
        case 4: View().ScrollToTheLeft(true); break;
        case 5: View().ScrollToTheRight(true); break;
        case 6:
        case 7:
        case 8: play.TapAt(Head(*Random::Pick(Game().BunniesInLevel()))); break;
        default: play.TapAt(place);
      }
      play.Frames(3);
      // A pause lasts three frames and is then lifted, or the remaining moves would do nothing.
      if (Game().IsGamePaused()) Game().UnpauseGame();
    }
    // Back to normal speed, so that waits in the calling test mean ordinary seconds again.
    Time::SetScale(1);
  }

  // The order matters: data is ready before play uses it and outlives it. The listener writes into
  // sent, so life, to which it is tied, comes last and is destroyed first.
  const TemporaryFolder data;
  engine::Driver play;
  std::map<std::string, int> sent;
  Tracked life;
};

}  // namespace

TEST_F(FindBunniesTest, EveryFriendOfEveryLevelIsFoundByDraggingAndTapping) {
  for (int level = 0; level < static_cast<int>(Game().levels.size()) && !HasFailure(); ++level) {
    SCOPED_TRACE("level " + std::to_string(level));
    StartLevel(level);
    // A copy, since the manager's own list shrinks as bunnies are found.
    const auto bunnies = Game().BunniesInLevel();
    const Vec2 hat(Camera::Main()->WorldToScreen(Game().bunnyTarget->Position()));
    // The gap grows with the screen: at a height of 1080 it is about 97 pixels.
    for (const auto& bunny : bunnies)
      EXPECT_GT(glm::distance(Head(*bunny), hat), engine::Screen::Size().y * 0.09f) << bunny->Name() << " is behind the hat";
    for (const auto& bunny : bunnies) {
      SCOPED_TRACE(bunny->Name());
      BringIntoView(*bunny);
      EXPECT_FALSE(bunny->WasClicked());  // a drag finds nobody
      play.TapAt(Head(*bunny));
      EXPECT_TRUE(bunny->WasClicked());
    }
    EXPECT_TRUE(play.WaitUntil([&] { return HasWon(); }, 10));
  }
}

TEST_F(FindBunniesTest, ATappedArrowTakesOneAGoodStepOn) {
  StartLevel(1);
  const auto x = [] { return View().object().Position().x; };
  // Going right first makes room for the step to the left, which is the one measured.
  play.Tap("HUD/Frame/Right Arrow");
  play.Wait(1);
  // The visible width in world units. With size 5 and 16:9 it is about 17.8, so the step must lie
  // between about 3 and 8.9.
  const float start = x(), width = 2 * Camera::Main()->size * Camera::Main()->Aspect();
  play.Tap("HUD/Frame/Left Arrow");
  play.Wait(1);
  const float step = start - x();
  EXPECT_GT(step, width / 6);
  EXPECT_LT(step, width / 2) << "nobody must miss what lies between";
}

TEST_F(FindBunniesTest, AHintShowsSomebodyWhoStillHides) {
  StartLevel(1);
  const auto bunnies = Game().BunniesInLevel();
  BringIntoView(*bunnies[0]);
  const float width = engine::Screen::Size().x;
  // Somebody else who is on the screen together with the first, so that both can be tapped without
  // scrolling in between.
  const auto other = std::find_if(bunnies.begin() + 1, bunnies.end(), [&](auto& one) { return Head(*one).x > 0 && Head(*one).x < width; });
  ASSERT_NE(other, bunnies.end());
  play.TapAt(Head(**other));
  play.Wait(1);
  play.TapAt(Head(*bunnies[0]));
  ASSERT_TRUE(bunnies[0]->WasClicked());
  // The one tapped first has left the list while bunnies[0] is still on its way. The wand is asked
  // in exactly this gap, when a found bunny could still be picked.
  ASSERT_TRUE(play.WaitUntil([&] { return Game().BunniesInLevel().size() + 1 == bunnies.size(); }, 3));
  play.Tap("HUD/Frame/Right Thumb/Wand");
  EXPECT_FALSE(bunnies[0]->hintParticles->IsActive()) << "it is on its way to the hat";
  EXPECT_EQ(std::count_if(bunnies.begin(), bunnies.end(), [](auto& one) { return one->hintParticles->IsActive(); }), 1);
}

// PETS_ROUNDS=1000 plays as many.
TEST_F(FindBunniesTest, AnyRoundIsWonOnceAndPaidOnce) {
  const char* wish = std::getenv("PETS_ROUNDS");
  // Four rounds by default. Text that is no number gives 0 and plays none.
  const int rounds = wish ? std::atoi(wish) : 4;
  for (int round = 0; round < rounds && !HasFailure(); ++round) {
    SCOPED_TRACE("round " + std::to_string(round));
    // The seed is the round's number, so a round that fails can be played again with the same
    // choices.
    Random::Seed(static_cast<std::uint64_t>(round));
    // Rounds 0 to 3 play levels 0, 7, 14 and 21. As 7 and 40 share no factor, 40 rounds visit 40
    // different levels.
    const int level = round * 7 % 40;
    StartLevel(level);
    if (round % 2 == 1) {  // somebody leaves in the middle and comes again
      PlayFor(Random::Range(1, 12));
      StartLevel(level);
    }
    // Cleared after the abandoned attempt, so that the counts below belong to the winning one
    // alone.
    sent.clear();
    PlayFor(4000);
    ASSERT_TRUE(HasWon());
    play.Wait(1);
    EXPECT_EQ(sent["session_time_won"], 1);
    EXPECT_EQ(sent["gold_gained_per_level"], 1);
    EXPECT_EQ(SavedStats::GetStat(Stats::CURRENT_FIND_BUNNIES_LEVEL), level + 1);
    EXPECT_TRUE(Game().BunniesInLevel().empty());
  }
}

TEST(FindBunnies, LevelsGoOnForEver) {
  // With ten levels the first ten come in order. Then 10 continues at level 3 and 16 reaches 9,
  // while 17 goes back to 2 and not to the very first.
  for (const auto& [played, level] : std::map<int, int>{{0, 0}, {9, 9}, {10, 3}, {16, 9}, {17, 2}, {18, 3}})
    EXPECT_EQ(LevelManager::LevelAfter(played, 10), level) << played;
}
