// Somebody wins a round of each little game with a finger on the glass, and the program is killed while the win screen shows.
#include "game/core/save/data_manager.h"
#include "game/core/save/player_controller.h"
#include "game/core/save/saved_stats.h"
#include "game/core/stats.h"
#include "game/economy/floor_gifts.h"
#include "game/minigames/bubble_shooter/level_manager.h"
#include "game/minigames/bubble_shooter/targets.h"
#include "game/minigames/bubble_shooter/trajectory.h"
#include "game/minigames/find_bunnies/level_manager.h"
#include "game/minigames/find_missing/level_manager.h"
#include "game/minigames/match2/level_manager.h"
#include "game/minigames/match2/match2_data_handler.h"
#include "game/minigames/runner/lessons.h"
#include "support/jumper_player.h"
#include "support/match2_player.h"
#include "support/runner_player.h"
#include "support/session.h"

namespace {

// The projection gives a third coordinate, which a finger has no use for and Vec2 drops.
Vec2 OnScreen(const Component& thing) { return Vec2(Camera::Main()->WorldToScreen(thing.object().Position())); }

// Each does what a player would do in this frame.
void PlayMatch2(engine::Driver& play) {
  // Without a tile to choose, this frame passes without a touch and the next one asks again.
  if (const Match2::Tile* tile = Match2Player::Best()) play.TapAt(OnScreen(*tile));
}

void PlayFindMissing(engine::Driver& play) {
  FindMissingObjects::LevelManager& game = *FindMissingObjects::LevelManager::instance;
  if (!game.inputAllowed) return;
  // A pick that is no target costs only this frame, as the next one picks again.
  const Ref<FindMissingObjects::DroppedItem> item = Random::Pick(game.CurrentStage().dropped);
  if (item->isTarget) play.TapAt(OnScreen(*item));
}

void PlayFindBunnies(engine::Driver& play) {
  const auto& hidden = FindBunnies::LevelManager::instance->BunniesInLevel();
  if (hidden.empty()) return;
  const Vec2 screen = engine::Screen::Size(), head(Camera::Main()->WorldToScreen(hidden.front()->hintParticles->Position()));
  // The finger starts on the bunny's side of the middle and moves to the other. On a screen 1920
  // wide, a bunny at x = 1700 gives side 300 and a drag from 1260 to 660, which pulls the view
  // towards it.
  const float side = head.x > screen.x / 2 ? 300 : -300;
  // Only a head within a quarter of the width from the middle is tapped, on 1920 between 480 and
  // 1440. Others are dragged closer first, and a later call looks again.
  if (std::abs(head.x - screen.x / 2) < screen.x / 4) play.TapAt(head);
  else play.DragTo({screen.x / 2 + side, screen.y * 0.8f}, {screen.x / 2 - side, screen.y * 0.8f});
  play.Wait(0.8f);
}

void PlayJumper(engine::Driver& play) {
  // Static, because this function is called anew for each frame and the player has to remember
  // what it saw before.
  static JumperPlayer player;
  if (player.WantsToLeap() || play.Find("Touch/Hand")->IsActive()) play.TapAt({1500, 300});
}

void PlayRunner(engine::Driver& play) {
  static RunnerPlayer player;
  // The two buttons are checked separately: while the tutorial waits, the right thumb is tapped
  // whatever the player wants, and a wish to duck still gets its left thumb in the same frame.
  const RunnerPlayer::Button button = player.Wants();
  if (button == RunnerPlayer::Button::Jump || MiniGames::Runner::TutorialController::instance->IsWaiting())
    play.Tap("HUD/Frame/Right Thumb");
  if (button == RunnerPlayer::Button::Duck) play.Tap("HUD/Frame/Left Thumb");
}

// Turns the arm until the dotted line ends at a fruit, and throws.
void PlayBubbleShooter(engine::Driver& play) {
  using namespace MiniGames::BubbleShooter;
  // A fruit counts only while the end mark shows, it is not yet hit, it lies within 1.1 units of
  // the mark and its kind is still among the goals.
  const auto endsAtFruit = [] {
    const Object& end = *Trajectory::instance->endMark;
    for (const Target* target : engine::Scenes::Active().GetAll<Target>())
      if (end.IsActive() && !target->GetHit() && glm::distance(target->object().Position(), end.Position()) < 1.1f &&
          LevelManager::instance->GoalsLeft().at(target->GetTargetType()) > 0)
        return true;
    return false;
  };
  // A new throw has to wait until no ball is under way.
  if (!LevelManager::instance->ActiveBalls().empty()) return;
  // The sign is the direction of the sweep and is kept between throws. With 8 the finger starts at
  // 0.2 of the width and goes right, on 1920 from 384 to at most 1344; with -8 it goes from 1536
  // back to at most 576.
  static float way = 8;
  Vec2 finger = engine::Screen::Size() * Vec2(way > 0 ? 0.2f : 0.8f, 0.4f);
  play.Press(finger);
  // The first five moves are made without asking, so the line has followed the finger before its
  // end is judged.
  for (int step = 0; step < 120 && (step < 5 || !endsAtFruit()); ++step) play.MoveTo(finger += Vec2(way, 0));
  play.Release();
  // A sweep that found nothing makes the next one come from the other side. The tap below is made
  // all the same, at the place where the finger stopped, so the round does not stand still.
  if (!endsAtFruit()) way = -way;
  play.TapAt(finger);
  play.Wait(0.5f);
}

// The program ends without a word, a second after the win screen came: the game's second passes in a moment here, so the disk gets the
// time that it would have had. What the game has not handed over by now is lost.
void DieNow() {
  DataManager::WaitUntilWritten();
  // _exit skips the destructors and the flushing of an ordinary end, so the messages of failed
  // expectations have to be pushed out by hand.
  std::fflush(nullptr);
  // The code is 1 if an expectation failed and 0 otherwise, so a failure in here still shows from
  // outside.
  _exit(testing::Test::HasFailure());
}

// One row of the table at the end: which game to play, how to play it, and where to look for the
// reward. PrintTo makes a failing test show the scene instead of raw bytes.
struct Game {
  friend void PrintTo(const Game& game, std::ostream* out) { *out << game.scene; }
  const char* scene;
  const char* room;  // where its coins go
  void (*playFrame)(engine::Driver&);
  // Null means that the level is not a stat but lies in the data of Match2.
  const char* level;  // the stat
};

class WonRound : public testing::TestWithParam<Game> {};

}  // namespace

TEST_P(WonRound, HasItsLevelAndCoinsAlsoWhenTheProgramIsKilled) {
  const Game& game = GetParam();
  const TemporaryFolder data(std::string("won-") + game.scene);
  Session([&] {
    engine::Driver play({.draw = false, .scene = game.scene, .seed = 3, .data = data});
    play.Wait(1.6f);
    play.Tap("Club/Frame/Bar/PlayButton");
    const auto hasWon = [&] { return play.Find("End Screens/Win")->IsActive(); };
    // Plays one frame and answers at once whether that won the round. The check before playing
    // keeps touches off the win screen.
    const auto playOn = [&] {
      if (!hasWon()) game.playFrame(play);
      return hasWon();
    };
    EXPECT_TRUE(play.WaitUntil(playOn, 300));
    play.Wait(1);
    DieNow();
  });
  Session([&] {
    engine::Driver play({.draw = false, .scene = game.room, .seed = 4, .data = data});
    play.Wait(1);
    const auto match2 = Match2::Match2DataHandler::LoadLevelData();
    EXPECT_EQ(game.level ? SavedStats::GetStat(game.level) : match2->currentLevel, 1);
    const auto boxes = engine::Scenes::Active().GetAll<CoinGiftBoxEntity>();
    // Stops here if the number is wrong, because front() below needs a box.
    ASSERT_EQ(boxes.size(), 1u);
    EXPECT_GT(dynamic_cast<const CoinGiftBox*>(boxes.front()->GetBox())->coinAmount, 0);
  });
}

TEST(LostRound, KeepsItsConsolationWhenTheProgramIsKilled) {
  const TemporaryFolder data("lost-round");
  Session([&] {
    engine::Driver play({.draw = false, .scene = "Runner", .seed = 3, .data = data});
    play.Wait(1.6f);
    play.Tap("Club/Frame/Bar/PlayButton");
    // Loses by doing nothing except answering the tutorial, which would otherwise wait forever,
    // and declining the second chance, so that the lose screen comes.
    const auto isLost = [&] {
      if (MiniGames::Runner::TutorialController::instance->IsWaiting())  // for the one or the other
        play.Tap("HUD/Frame/Right Thumb"), play.Tap("HUD/Frame/Left Thumb");
      if (play.Find("End Screens/Chance")->IsActive()) play.Tap("End Screens/Chance/Panel/No");
      return play.Find("End Screens/Lose")->IsActive();
    };
    EXPECT_TRUE(play.WaitUntil(isLost, 200));
    play.Wait(1);
    DieNow();
  });
  Session([&] {
    engine::Driver play({.draw = false, .scene = "DogRoom", .seed = 4, .data = data});
    // The money is read in another scene and session, so it can only come from what was written
    // before the end.
    EXPECT_GT(PlayerController::player->GetMoney(), 0);
  });
}

// The scene's name becomes the name of the test, so it must be unique and hold only letters,
// digits and underscores.
INSTANTIATE_TEST_SUITE_P(, WonRound,
                         testing::Values(Game{"Match2", "DogRoom", PlayMatch2, nullptr},
                                         Game{"FindMissingObjects", "CatRoom", PlayFindMissing, Stats::TRASH_PANDA_LVL},
                                         Game{"FindBunnies", "BunnyRoom", PlayFindBunnies, Stats::CURRENT_FIND_BUNNIES_LEVEL},
                                         Game{"Jumper", "BunnyRoom", PlayJumper, Stats::JUMPER_LVL},
                                         Game{"Runner", "DogRoom", PlayRunner, Stats::CURRENT_RUNNER_LEVEL},
                                         Game{"BubbleShooter", "CatRoom", PlayBubbleShooter, Stats::CURRENT_BUBBLE_SHOOTER_LVL}),
                         [](const auto& game) { return std::string(game.param.scene); });
