// The way into the little games and back.

#include "engine/play/driver.h"
#include "game/core/panels/buttons_controller.h"
#include "game/core/panels/panels_controller.h"
#include "game/core/save/saved_stats.h"
#include "game/core/session/scenes_management.h"
#include "game/core/sound/sounds_controller.h"
#include "game/core/stats.h"
#include "game/minigames/bubble_shooter/level_manager.h"
#include "gtest/gtest.h"
#include "support/jumper_player.h"
#include "support/session.h"

// Walks between rooms and little games and checks what must survive the way: the lock on a game's
// card, the tune, the switch for sound and the tap that closes a pause. Each test makes its own
// folder and driver, so saved stats don't pass from one to the next. Stats are set before the
// panel or scene that reads them is opened.
TEST(MiniGames, AreChosenInTheRoomsPanelAndLeadHomeAgain) {
  const TemporaryFolder data("mini-games");
  engine::Driver play({.draw = false, .scene = "DogRoom", .seed = 5, .data = data});
  play.Wait(1.6f);
  play.Tap("Club/Frame/Bar/PlayButton");
  play.Wait(1);
  play.Find("HUD/Frame/Games")->SetActive(true);  // its time has come
  play.Wait(1);
  const auto isShown = [&](const char* part) {
    return play.Find(std::string("Games/Panel/Cards/Find Missing/") + part)->IsActiveInHierarchy();
  };
  const auto isIn = [&](const char* scene) { return play.WaitUntil([&] { return engine::Scenes::Active().Name() == scene; }, 5); };

  int closings = 0;
  Tracked life;
  PanelsController::instance->onMiniGamesPanelClosed.Add(life, [&] { ++closings; });
  // One level short of opening the card: with 2 it stays closed, with the 3 set further down it
  // can be played.
  SavedStats::SetStat("CatsRoom_gift_box_lvl", 2);
  play.Tap("HUD/Frame/Games");
  play.Wait(1.5f);
  EXPECT_TRUE(isShown("Closed"));
  EXPECT_FALSE(isShown("Play"));
  EXPECT_TRUE(PanelsController::instance->AnyPanelEnabled());
  play.Tap("Games/Panel/Close");
  play.Wait(0.5f);
  // One tap on Close must report one closing; a second report would make this 2.
  EXPECT_EQ(closings, 1);
  EXPECT_FALSE(PanelsController::instance->AnyPanelEnabled());

  SavedStats::SetStat("CatsRoom_gift_box_lvl", 3);
  play.Tap("HUD/Frame/Games");
  play.Wait(1.5f);
  EXPECT_TRUE(play.WaitUntil([&] { return isShown("Play") && !isShown("Closed"); }, 3));  // the lock falls before the player's eyes
  play.Tap("Games/Panel/Cards/Find Missing/Play");
  ASSERT_TRUE(isIn("FindMissingObjects"));
  play.Wait(1.5f);
  play.Tap("HUD/Frame/Pause");
  play.Wait(1.5f);
  play.Tap("End Screens/Pause/Panel/Home");
  EXPECT_TRUE(isIn("DogRoom"));
}

TEST(MiniGames, GoOnWithTheirTuneInTheNextRound) {
  const TemporaryFolder data("mini-games");
  engine::Driver play({.draw = false, .scene = "Jumper", .seed = 5, .data = data});
  // Looked up on each call, so that the source is the current one after a scene has loaded.
  const auto music = [] { return Sounds::SoundsController::instance->soundtracksSources.at(0).get(); };
  play.Wait(9);
  ScenesManagement::instance->LoadScene(Scenes::Jumper, true);
  play.Wait(3);
  // Three seconds after the scene was loaded again, a tune begun anew would stand at about 3; more
  // than 9 means that it played on.
  EXPECT_GT(music()->PlayTime(), 9);
  EXPECT_EQ(music()->volume, 1);
  ScenesManagement::instance->LoadScene(Scenes::BunnyRoom, true);
  play.Wait(3);
  EXPECT_LT(music()->PlayTime(), 3) << "another tune begins at its beginning";
}

TEST(MiniGames, HaveOneSwitchForMusicAndSounds) {
  const TemporaryFolder data("mini-games");
  engine::Driver play({.draw = false, .scene = "BubbleShooter", .seed = 5, .data = data});
  play.Wait(1.6f);
  play.Tap("Club/Frame/Bar/PlayButton");
  play.Wait(1);
  play.Tap("HUD/Frame/Pause");
  play.Wait(1);
  const auto& sounds = *Sounds::SoundsController::instance;
  // The first tap must mute both and the second must bring both back.
  for (const bool muted : {true, false}) {
    play.Tap("End Screens/Pause/Panel/Sounds");
    EXPECT_EQ(sounds.GetSoundsMuted(), muted);
    EXPECT_EQ(sounds.GetMusicMuted(), muted);
  }
  Sounds::SoundsController::instance->MuteMusic();  // as somebody has left it in the room
  play.Tap("End Screens/Pause/Panel/Sounds");
  // Music was off and sounds were on. Flipping each by itself would turn the music on again, but
  // one tap has to silence both.
  EXPECT_TRUE(sounds.GetSoundsMuted() && sounds.GetMusicMuted());
}

TEST(MiniGames, TakeTheSecondTapOnAButtonForNoMove) {
  struct Case {
    const char* scene;
    float (*state)();  // is changed by a move
  };
  const Case cases[] = {
      {"BubbleShooter", [] { return static_cast<float>(MiniGames::BubbleShooter::LevelManager::instance->BallsLeft()); }},
      {"Jumper", [] { return std::round(JumperPlayer::Pet().object().Position().y); }},
  };
  for (const Case& game : cases)
    Session([&] {
      const TemporaryFolder data("mini-games");
      engine::Driver play({.draw = false, .scene = game.scene, .seed = 5, .data = data});
      for (const char* level : {Stats::JUMPER_LVL, Stats::CURRENT_BUBBLE_SHOOTER_LVL})
        SavedStats::SetStat(level, 3);  // past the lesson; a fruit hangs behind the button
      // The scene is loaded again so that it starts with the levels just saved.
      engine::Scenes::Load(game.scene);
      play.Wait(1.6f);
      play.Tap("Club/Frame/Bar/PlayButton");
      play.Wait(3);
      const float before = game.state();
      play.Tap("HUD/Frame/Pause");
      play.Wait(1);
      // The place is taken while the button shows, because the later taps go to the same spot
      // after the screen has closed.
      const Vec2 button = play.ScreenPlace("End Screens/Pause/Panel/Play");
      play.TapAt(button);
      EXPECT_FALSE(play.Find("End Screens/Pause")->IsActive());
      // The second tap comes 0.15 seconds after the first and must change nothing. The third comes
      // 0.55 seconds after the first and has to count as a move, which proves that input isn't
      // blocked for good.
      play.Wait(0.15f);
      play.TapAt(button);
      play.Wait(0.4f);
      EXPECT_EQ(game.state(), before) << game.scene;
      play.TapAt(button);
      play.Wait(0.4f);
      EXPECT_NE(game.state(), before) << game.scene << " takes no taps any more";
    });
}
