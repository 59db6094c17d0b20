// FindBunnies played by somebody who drags the fair about and taps anywhere, asks for help, pauses and turns the tablet.
#include <cstdlib>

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
using FindBunnies::CameraMovementController;
using FindBunnies::LevelManager;

namespace {

class FindBunniesTest : public testing::Test {
 protected:
  FindBunniesTest()
      : data("find-bunnies"), play({.draw = false, .scene = "FindBunnies", .seed = 3, .data = data, .content = PETS_CONTENT}) {
    play.Wait(1.6f);
    play.Tap("Club/Frame/Bar/PlayButton");
    play.Wait(1);
    QuillPulseEventsManager::onSending.Add(life, [this](const QuillPulseEventsManager::Event& event) { ++sent[event.statName]; });
  }

  static LevelManager& Game() { return *LevelManager::instance; }
  static CameraMovementController& View() { return *CameraMovementController::instance; }
  void StartLevel(int played) {
    SavedStats::SetStat(Stats::CURRENT_FIND_BUNNIES_LEVEL, played);
    const LevelManager* before = LevelManager::instance.get();
    ScenesManagement::instance->LoadScene("FindBunnies");
    ASSERT_TRUE(play.WaitUntil([&] { return LevelManager::instance && LevelManager::instance.get() != before; }, 5));
    ASSERT_TRUE(play.WaitUntil([&] { return !View().GetBlockInput() && !ScenesManagement::instance->IsFading(); }, 10));
    play.Frames(3);
  }
  static bool HasWon() { return Game().winPanel->IsActive(); }
  // The middle of what peeps out, on the screen.
  static Vec2 Head(const Bunny& bunny) { return Vec2(Camera::Main()->WorldToScreen(bunny.hintParticles->Position())); }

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
    const auto bunnies = Game().BunniesInLevel();
    for (const auto& bunny : bunnies) {
      SCOPED_TRACE(bunny->Name());
      const float width = engine::Screen::Size().x;
      for (int drags = 0; drags < 12 && std::abs(Head(*bunny).x - width / 2) > width / 4; ++drags) {
        const float side = Head(*bunny).x > width / 2 ? 1 : -1;
        const Vec2 middle(width / 2, engine::Screen::Size().y * 0.8f);
        play.DragTo(middle + Vec2(side * 300, 0), middle - Vec2(side * 300, 0));
        play.Wait(0.8f);
      }
      EXPECT_FALSE(bunny->WasClicked());  // a drag finds nobody
      play.TapAt(Head(*bunny));
      EXPECT_TRUE(bunny->WasClicked());
    }
    EXPECT_TRUE(play.WaitUntil([&] { return HasWon(); }, 10));
  }
}
