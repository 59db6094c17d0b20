// The whole game with its real content, played like a child would: from the icon into a room, to the map and back.

#include "engine/play/driver.h"
#include "game/core/save/player_controller.h"
#include "game/core/session/game_manager.h"
#include "game/core/session/scenes_management.h"
#include "kit/core/indicators.h"
#include "support/full_disk.h"
#include "support/session.h"

namespace {

// Plays whole sessions from the first scene on and checks what stays in memory and what is found
// again later. A test runs several Sessions over one folder, so a later one sees only what an
// earlier one has saved. Inside a session, Arrives waits for a scene and its curtain, and
// BeginToPlay passes the start screen. Arrives has to come before the taps in a new place, because
// the old scene still runs until then.
class Journey : public testing::Test {
 protected:
  const TemporaryFolder data{"journey"};

  engine::ProgramOptions Options(int width = 1920, int height = 1080) const {
    return {.draw = false, .scene = "Quillon_Intro", .seed = 3, .data = data, .width = width, .height = height};
  }
  static std::string Here() { return engine::Scenes::Active().Name(); }
  static bool Arrives(engine::Driver& play, const std::string& scene) {
    if (!play.WaitUntil([&] { return Here() == scene; }, 10)) return false;
    play.Wait(0.6f);  // the curtain opens
    return true;
  }
  // The names come in the order of the roots, so comparing two lists finds an added object as well
  // as a changed order.
  static std::vector<std::string> Kept() {
    std::vector<std::string> names;
    for (const auto& root : engine::Scenes::Persistent().Roots()) names.push_back(root->Name());
    return names;
  }
  // Past the start screen, which pauses the first place of a session.
  static void BeginToPlay(engine::Driver& play) {
    // Expects the pause first, so it may only be called where the start screen or the pause screen
    // is up.
    EXPECT_TRUE(GameManager::instance->IsGamePaused());
    play.Wait(1);
    play.Tap("Club/Frame/Bar/PlayButton");
    EXPECT_TRUE(play.WaitUntil([] { return !GameManager::instance->IsGamePaused(); }, 2));
    play.Wait(0.5f);
  }
};

}  // namespace

TEST_F(Journey, LeadsFromTheIconToTheMapAndGoesOnThereTheNextDay) {
  Session([&] {
    engine::Driver play(Options());
    EXPECT_EQ(Here(), "Quillon_Intro");
    ASSERT_TRUE(Arrives(play, "DogRoom"));
    BeginToPlay(play);
    // The second session must find these 42 again, and must also begin on the map, where the first
    // one ended.
    PlayerController::instance->PerformMoneyAddition(42);
    play.Tap("HUD/Frame/Map");
    ASSERT_TRUE(Arrives(play, "MainMap"));
    EXPECT_FALSE(GameManager::instance->IsGamePaused());
    // Taken on the first visit to the map and compared on the second, after one trip to the dogs
    // and back.
    const auto kept = Kept();
    play.Tap("Houses/Dogs");
    play.Tap("Houses/Cats");  // too late: the curtain closes already
    ASSERT_TRUE(Arrives(play, "DogRoom"));
    play.Tap("HUD/Frame/Map");
    ASSERT_TRUE(Arrives(play, "MainMap"));
    EXPECT_EQ(Kept(), kept) << "what lives as long as the program doesn't grow with every scene";
  });
  Session([&] {
    engine::Driver play(Options());
    ASSERT_TRUE(Arrives(play, "MainMap"));
    EXPECT_EQ(PlayerController::player->GetMoney(), 42);
    BeginToPlay(play);
  });
}

TEST_F(Journey, TakesNothingBackWhileTheDiskIsFull) {
  const auto expectAll = [] {
    EXPECT_EQ(PlayerController::player->GetMoney(), 150);
    EXPECT_TRUE(PlayerController::instance->ItemPurchased("hat-7"));
  };
  Session([&] {
    engine::Driver play(Options());
    ASSERT_TRUE(Arrives(play, "DogRoom"));
    BeginToPlay(play);
    PlayerController::instance->PerformMoneyAddition(50);
    play.Tap("HUD/Frame/Map");
    ASSERT_TRUE(Arrives(play, "MainMap"));
    {
      // The disk is full only inside these braces. The change of scene happens within them, so
      // money and hat have to survive it although nothing can be written.
      const FullDisk disk;
      PlayerController::instance->PerformMoneyAddition(100);
      PlayerController::player->AddPurchasedItem("hat-7");
      play.Tap("Houses/Dogs");
      ASSERT_TRUE(Arrives(play, "DogRoom"));
      expectAll();
    }
    // The disk has room again, and this journey is the last chance to write before the program is
    // cut off.
    play.Tap("HUD/Frame/Map");
    ASSERT_TRUE(Arrives(play, "MainMap"));
    // Leaves at once, without destructors or exit handlers, so nothing can be saved on the way
    // out. The exit code is 0 unless a check has failed.
    _exit(HasFailure());  // the phone ends the program without a word
  });
  Session([&] {
    engine::Driver play(Options());
    ASSERT_TRUE(Arrives(play, "DogRoom"));
    expectAll();
  });
}

TEST_F(Journey, SwitchesWorkByFingerAndAreRememberedInEveryShapeOfWindow) {
  using namespace Quillon::Indicators;
  const auto on = [](IndicatorType type) { return IndicatorManager::GetController(type).Value(); };
  // Each row names the state after that day's tap, and the day must begin with the opposite. The
  // values therefore have to alternate: sounds start on, go off, are found off, go on, are found
  // on and go off again.
  const struct {
    int width, height;
    bool sounds;
  } days[] = {{1440, 1080, false}, {1920, 1080, true}, {2520, 1080, false}};
  for (const auto& day : days) {
    Session([&] {
      engine::ProgramOptions options = Options(day.width, day.height);
      options.scene = "DogRoom";
      engine::Driver play(options);
      EXPECT_EQ(on(IndicatorType::Sounds), !day.sounds);
      play.Wait(0.6f);
      BeginToPlay(play);
      play.Tap("HUD/Frame/Pause");
      play.Wait(1);
      EXPECT_TRUE(GameManager::instance->InputShouldBeBlocked());
      play.Tap("Club/Switches/Root/Holder/Sounds");
      EXPECT_EQ(on(IndicatorType::Sounds), day.sounds);
      // The pause screen has the same play button as the start screen, so the same helper leads
      // out of it.
      BeginToPlay(play);
      EXPECT_FALSE(GameManager::instance->InputShouldBeBlocked());
    });
  }
}
