// BubbleShooter played by somebody who follows the dotted line, by somebody who throws anywhere, with pauses and second chances.
#include <cstdlib>

#include "engine/draw/window.h"
#include "engine/play/driver.h"
#include "game/core/game_settings.h"
#include "game/core/save/player_controller.h"
#include "game/core/save/saved_stats.h"
#include "game/core/session/scenes_management.h"
#include "game/core/stats.h"
#include "game/minigames/bubble_shooter/aim_controller.h"
#include "game/minigames/bubble_shooter/ball.h"
#include "game/minigames/bubble_shooter/level_manager.h"
#include "game/minigames/bubble_shooter/targets.h"
#include "game/minigames/bubble_shooter/trajectory.h"
#include "gtest/gtest.h"
#include "kit/analytics/quill_pulse_events_manager.h"
#include "support/session.h"

using namespace MiniGames::BubbleShooter;

namespace {

// Runs the game without drawing, either by real touches or by setting the arm directly. StartLevel
// writes the level's stat and loads the scene anew; TurnTo aims at once, Promised reads which
// fruit the dotted line reaches, and AimAtWantedFruit joins the two to search for a useful throw.
// PlayRound plays to the end with these and counts in losses what has to be paid. Events that the
// game sends are counted by name in sent, which the long test compares with the outcome.
class BubbleShooterTest : public testing::Test {
 protected:
  BubbleShooterTest()
      : data("bubble-shooter"), play({.draw = false, .scene = "BubbleShooter", .seed = 3, .data = data}) {
    play.Wait(1.6f);
    play.Tap("Club/Frame/Bar/PlayButton");
    play.Wait(1);
    QuillPulseEventsManager::onSending.Add(life, [this](const QuillPulseEventsManager::Event& event) { ++sent[event.statName]; });
  }

  static LevelManager& Game() { return *LevelManager::instance; }
  static AimController& Aim() { return *engine::Scenes::Active().Get<AimController>(); }
  static bool IsWon() { return Game().winScreen->IsActive(); }
  static bool IsLost() { return Game().gameOverPanel->IsActive(); }

  void StartLevel(int level) {
    // The level counts from zero and has to be written before the scene loads, as the new scene
    // starts from it.
    SavedStats::SetStat(Stats::CURRENT_BUBBLE_SHOOTER_LVL, level);
    // Serves only for comparison and is never followed, as the old manager goes with its scene. A
    // different address that is not null means that the new one is there.
    const LevelManager* before = LevelManager::instance.get();
    ScenesManagement::instance->LoadScene("BubbleShooter");
    ASSERT_TRUE(play.WaitUntil([&] { return LevelManager::instance && LevelManager::instance.get() != before; }, 5));
    ASSERT_TRUE(play.WaitUntil([] { return !ScenesManagement::instance->IsFading(); }, 5));
    play.Frames(3);
  }

  // Part 0 is one end of the arm's range and 1 the other. OnLateFrame is called by hand so that
  // the line is up to date without a picture in between, and SetAimDone lets the next tap throw.
  static void TurnTo(float part) {
    AimController& aim = Aim();
    aim.aimBone->SetLocalPosition({Lerp(aim.aimRange.x, aim.aimRange.y, part), 0, 0});
    aim.OnAim();
    Game().SetAimDone(true);
    Game().OnLateFrame();
  }
  // The fruit at which the dotted line ends.
  static Target* Promised() {
    const Trajectory& line = *Trajectory::instance;
    if (!line.endMark->IsActive()) return nullptr;
    // Takes the first fruit within 1.1 units of the mark that has not been hit, which need not be
    // the nearest one.
    for (Target* target : engine::Scenes::Active().GetAll<Target>())
      if (!target->GetHit() && glm::distance(target->object().Position(), line.endMark->Position()) < 1.1f) return target;
    return nullptr;
  }
  // Tries about a hundred directions in steps of 0.01 while no time passes in the game, and keeps
  // those whose line ends at a fruit that is still needed. One of them is picked at random. If
  // there is none, the arm points anywhere and the result is false.
  static bool AimAtWantedFruit() {
    std::vector<float> good;
    for (float part = 0.02f; part < 1; part += 0.01f) {
      TurnTo(part);
      const Target* target = Promised();
      if (target && Game().GoalsLeft().at(target->GetTargetType()) > 0) good.push_back(part);
    }
    // The search has left the arm at its last direction, so it must be turned once more.
    TurnTo(good.empty() ? Random::Range(0.1f, 0.9f) : Random::Pick(good));
    return !good.empty();
  }
  void Tap() { play.TapAt(engine::Screen::Size() * Vec2(0.5f, 0.15f)); }  // beside the fruits

  void PlayRound(bool aims, bool takesTheChance) {
    losses = 0;
    bool hadTheChance = false;
    // The limit on frames keeps a round that never ends from hanging the test; the check after the
    // loop then fails.
    for (int frame = 0; frame < 40000 && !IsWon() && !IsLost(); ++frame) {
      // Running out of balls counts as a loss, whether the player then takes more moves or gives
      // up.
      if (Game().outOfMovesScreen->IsActive()) {
        ++losses;
        takesTheChance ? Game().GiveAdditionalMovesForAd() : Game().EnableLoseScreen();
        hadTheChance = takesTheChance;
      }
      // One throw in 40 frames at most. A player who aims also waits until no ball is in the air;
      // the careless one throws regardless.
      if (frame % 40 == 0 && Game().BallsLeft() > 0 && (!aims || Game().ActiveBalls().empty())) {
        // The cast to void gives both branches the same type, as one of them returns a bool.
        aims ? void(AimAtWantedFruit()) : TurnTo(Random::Range(0.0f, 1.0f));
        Tap();
      }
      if (Random::Range(0, 200) == 0) {
        Game().OnPause();
        play.Frames(5);
        Game().OnResume();
      }
      if (Random::Range(0, 900) == 0) engine::Window::Resize(Random::Range(1440, 2640), 1080);  // somebody turns the tablet
      play.Frames(1);
    }
    ASSERT_TRUE(IsWon() || IsLost());
    // A second defeat ends the round without the screen that is counted above. So giving up at
    // once makes 1, taking the chance and losing makes 2, and taking it and winning makes 1.
    if (IsLost() && hadTheChance) ++losses;
  }

  // Declared before the driver, which is built with this folder; it is also removed after the
  // driver has gone.
  const TemporaryFolder data;
  engine::Driver play;
  std::map<std::string, int> sent;
  int losses = 0;  // of the last round; each one is paid
  // The event handler is registered with this. As the last member it is destroyed first, before
  // the map that the handler writes to.
  Tracked life;
};

}  // namespace

// PETS_ROUNDS=200 plays as many.
TEST_F(BubbleShooterTest, AnyRoundEndsAndIsPaidAsItShould) {
  const char* wish = std::getenv("PETS_ROUNDS");
  const int rounds = wish ? std::atoi(wish) : 6;
  int won = 0, lost = 0;
  // Stops at the first round that fails, so the trace names the one to look at.
  for (int round = 0; round < rounds && !HasFailure(); ++round) {
    SCOPED_TRACE("round " + std::to_string(round));
    // The seed is the round's number, so the random choices of a round do not depend on how many
    // were played before it.
    Random::Seed(static_cast<std::uint64_t>(round));
    // Steps of 4 modulo 17 visit each of the 17 levels once in 17 rounds: 1, 5, 9, 13, 0 and so
    // on. The width changes after each such pass, from 1440 for rounds 0 to 16 to 1920 for 17 to
    // 33, and starts over at round 51.
    const int level = (round * 4 + 1) % 17, width = std::array{1440, 1920, 2640}[static_cast<std::size_t>(round / 17 % 3)];
    engine::Window::Resize(width, 1080);
    const int money = PlayerController::player->GetMoney();
    StartLevel(level);
    // Cleared after the level has loaded, so that events from leaving the former round do not
    // count.
    sent.clear();
    // Two rounds in three aim. As 51 is divisible by 3, round/51 shifts the pattern: round 2
    // throws anywhere, while round 53, with the same level and width, aims.
    PlayRound(/*aims=*/(round + round / 51) % 3 != 2, /*takesTheChance=*/round % 2 == 0);
    IsWon() ? ++won : ++lost;
    if (wish) std::printf("level %d, width %d: %s\n", level + 1, width, IsWon() ? "won" : "lost");
    play.Wait(1);
    EXPECT_EQ(SavedStats::GetStat(Stats::CURRENT_BUBBLE_SHOOTER_LVL), level + IsWon());
    EXPECT_EQ(sent["session_time_won"], IsWon());
    EXPECT_EQ(sent["session_time_lost"], IsLost());
    const int paid = PlayerController::player->GetMoney() - money;
    // The cast cuts off fractions of one payment before it is multiplied, just as each loss is
    // paid on its own.
    const int consolation = static_cast<int>(GameSettings::GetBubbleShooterRewardModifier() * LevelManager::LOSE_REWARD);
    // Holds for won rounds too: a win without any loss leaves the money as it was.
    EXPECT_EQ(paid, losses * consolation);
  }
  // Both outcomes must occur, or half of the checks have proved nothing; a run therefore needs at
  // least two rounds.
  EXPECT_GT(won, 0);
  EXPECT_GT(lost, 0);
}

TEST_F(BubbleShooterTest, TheDottedLineTellsTheTruth) {
  StartLevel(2);
  for (int shot = 0; shot < 6; ++shot) {
    ASSERT_TRUE(AimAtWantedFruit());
    const Ref<Target> promised = Promised();
    // Noted before the throw, as the mark may move or vanish afterwards.
    const Vec3 place = Trajectory::instance->endMark->Position();
    Tap();
    ASSERT_TRUE(play.WaitUntil([&] { return !Game().ActiveBalls().empty(); }, 1));
    const Ref<Ball> ball = Game().ActiveBalls().front();
    Vec3 nearest = ball->object().Position();
    ASSERT_TRUE(play.WaitUntil(
        [&] {
          const Vec3 now = ball->object().Position();
          // The ball moves on between pictures, so its closest approach up to the first fruit is
          // compared with the mark, not its place at the moment of the hit.
          if (glm::distance(now, place) < glm::distance(nearest, place)) nearest = now;
          return ball->GetCombo() > 0;
        },
        3));
    EXPECT_TRUE(promised->GetHit());
    EXPECT_LT(glm::distance(nearest, place), 0.3f);
    ASSERT_TRUE(play.WaitUntil([&] { return Game().ActiveBalls().empty(); }, 20));
    if (IsWon()) break;
  }
}

TEST_F(BubbleShooterTest, ADragAimsATapThrows) {
  // The hints count as not yet shown, and this must happen before the level starts and decides
  // about them.
  for (const char* hint : {Stats::HINT_HAND_BRUSH_SHOWN, Stats::HINT_HAND_TAP_SHOWN}) SavedStats::SetStat(hint, 0);
  StartLevel(0);
  const Vec2 screen = engine::Screen::Size(), middle = screen * 0.5f;
  const int balls = Game().BallsLeft();
  EXPECT_TRUE(Aim().hintHandBrush->IsActive());
  // A fifth of the screen's height is a drag: 216 pixels at a height of 1080. The trembling finger
  // below moves less than 9 and still counts as a tap.
  play.DragTo(middle, middle + Vec2(screen.y * 0.2f, 0));
  play.Wait(0.5f);
  EXPECT_EQ(Game().BallsLeft(), balls) << "aiming must not throw";
  // Angles run from 0 to 360, so a turn of 30 degrees to the right reads as 330.
  EXPECT_GT(Aim().hand->LocalEuler().z, 180) << "the arm follows to the right";
  EXPECT_FALSE(Aim().hintHandBrush->IsActive());
  EXPECT_TRUE(Game().hintHandTap->IsActive());

  const Vec3 aimed = Aim().hand->LocalEuler();
  play.DragTo(middle, middle + Vec2(screen.y * 0.008f, 0));  // a finger that trembles
  play.Wait(0.5f);
  EXPECT_EQ(Game().BallsLeft(), balls - 1);
  EXPECT_EQ(Aim().hand->LocalEuler(), aimed);
  EXPECT_FALSE(Game().hintHandTap->IsActive());

  play.Press({40, 40}, 1);  // a thumb that rests on the glass
  play.Frames(2);
  play.TapAt(middle);
  play.Wait(0.5f);
  EXPECT_EQ(Game().BallsLeft(), balls - 2);
  play.Release(1);
  play.Wait(0.5f);
  // Lifting the resting thumb is no tap either.
  EXPECT_EQ(Game().BallsLeft(), balls - 2);

  play.Press(middle, 1);
  play.MoveTo(middle + Vec2(screen.y * 0.1f, 0), 1);  // still aims when somebody else wants a pause
  play.Tap("HUD/Frame/Pause");
  play.Wait(1);
  // The aiming finger is lifted during the pause. The count at the end shows that this threw
  // nothing and that the game does not go on waiting for that finger.
  play.Release(1);
  play.Tap("End Screens/Pause/Panel/Play");
  play.Wait(0.5f);
  Tap();
  play.Wait(0.5f);
  EXPECT_EQ(Game().BallsLeft(), balls - 3) << "a tap throws again";
}

TEST_F(BubbleShooterTest, WhoTapsAFruitGetsIt) {
  for (const char* hint : {Stats::HINT_HAND_BRUSH_SHOWN, Stats::HINT_HAND_TAP_SHOWN}) SavedStats::SetStat(hint, 0);
  StartLevel(0);
  const int balls = Game().BallsLeft();
  Tap();
  play.Wait(0.5f);
  EXPECT_EQ(Game().BallsLeft(), balls) << "nobody has aimed yet";
  EXPECT_TRUE(Aim().hintHandBrush->IsActive());

  for (bool first = true; !IsWon() && Game().BallsLeft() > 0; first = false) {
    Target* fruit = nullptr;  // the outermost
    for (Target* one : engine::Scenes::Active().GetAll<Target>())
      if (!one->GetHit() && (!fruit || std::abs(one->object().Position().x) > std::abs(fruit->object().Position().x))) fruit = one;
    const Ref<Target> wanted(fruit);
    play.TapAt(Vec2(Camera::Main()->WorldToScreen(fruit->object().Position())));
    // A fruit that is gone counts as hit. The message may use the plain pointer, since on failure
    // the fruit still exists.
    EXPECT_TRUE(play.WaitUntil([&] { return !wanted || wanted->GetHit(); }, 3)) << "at " << fruit->object().Position().x;
    if (first) {
      EXPECT_FALSE(Aim().hintHandBrush->IsActive()) << "it counts as aiming";
    }
    play.WaitUntil([&] { return Game().ActiveBalls().empty(); }, 10);
  }
  EXPECT_TRUE(IsWon());
}

TEST_F(BubbleShooterTest, QuickFingersGetEveryFruitAndNoneTwice) {
  StartLevel(0);
  std::vector<Ref<Target>> fruits;
  for (Target* one : engine::Scenes::Active().GetAll<Target>()) fruits.emplace_back(*one);
  const auto byPlace = [](auto& a, auto& b) { return a->object().Position().x < b->object().Position().x; };
  const auto [left, right] = std::minmax_element(fruits.begin(), fruits.end(), byPlace);
  const int balls = Game().BallsLeft();
  // Each fruit is tapped twice, 0.1 s apart. The second tap must not cost a ball, so four taps use
  // two.
  for (const auto& fruit : {*left, *left, *right, *right}) {
    play.TapAt(Vec2(Camera::Main()->WorldToScreen(fruit->object().Position())));
    play.Wait(0.1f);
  }
  play.Wait(2);
  EXPECT_TRUE(!*left || (*left)->GetHit());
  EXPECT_TRUE(!*right || (*right)->GetHit());
  EXPECT_EQ(Game().BallsLeft(), balls - 2);
}

TEST_F(BubbleShooterTest, APauseHoldsTheBallInTheAir) {
  TurnTo(0.4f);
  Tap();
  ASSERT_TRUE(play.WaitUntil([&] { return !Game().ActiveBalls().empty(); }, 1));
  play.Wait(0.3f);
  const Ref<Ball> ball = Game().ActiveBalls().front();
  const Vec2 speed = ball->Get<engine::Body2D>()->Velocity();
  play.Tap("HUD/Frame/Pause");
  // Lets the pause take hold before the place is noted, as the ball may still move in the first
  // pictures after the tap.
  play.Wait(0.1f);
  const Vec3 place = ball->object().Position();
  play.Wait(2);
  EXPECT_EQ(ball->object().Position(), place);
  play.Tap("End Screens/Pause/Panel/Play");
  play.Frames(1);
  // Not compared exactly: gravity has acted between the reading and the pause, and again in the
  // picture after it.
  EXPECT_LT(glm::distance(ball->Get<engine::Body2D>()->Velocity(), speed), 2);
  EXPECT_EQ(Game().ActiveBalls().size(), 1u) << "the tap on the panel threw a ball";
  play.Wait(0.2f);
  EXPECT_NE(ball->object().Position(), place);
}

TEST_F(BubbleShooterTest, ABallThatLiesStillIsOutOfPlay) {
  TurnTo(0.4f);
  Tap();
  ASSERT_TRUE(play.WaitUntil([&] { return !Game().ActiveBalls().empty(); }, 1));
  auto* body = Game().ActiveBalls().front()->Get<engine::Body2D>();
  // Without this the ball would start to fall again and never lie still.
  body->gravityScale = 0;  // as if it had found a place to lie
  body->SetVelocity({0, 0});
  // Still in play after 1.5 s and gone within one more: a short standstill, as at the top of a
  // bounce, must not end a throw.
  play.Wait(1.5f);
  EXPECT_EQ(Game().ActiveBalls().size(), 1u);
  EXPECT_TRUE(play.WaitUntil([&] { return Game().ActiveBalls().empty(); }, 1));
}

TEST_F(BubbleShooterTest, FiveFruitsWithOneBallBringABigOne) {
  const auto powerUp = [] { return engine::Scenes::Active().Find("Big Ball"); };
  const auto throwBall = [&](int fruits) -> Ref<Ball> {
    TurnTo(0);  // to the wall, where nothing hangs
    Tap();
    EXPECT_TRUE(play.WaitUntil([&] { return !Game().ActiveBalls().empty(); }, 1));
    const Ref<Ball> ball = Game().ActiveBalls().front();
    // The fruits are only counted, not hit, so the goals of the level stay untouched.
    for (int i = 0; i < fruits; ++i) ball->IncreaseCombo();
    return ball;
  };
  const auto leaves = [&] { return play.WaitUntil([&] { return Game().ActiveBalls().empty(); }, 20); };
  const auto clearOne = [] { engine::Scenes::Active().Get<Target>()->object().Destroy(); };
  StartLevel(0);  // the first levels have none
  clearOne();
  throwBall(5);
  EXPECT_TRUE(leaves());
  EXPECT_FALSE(powerUp());

  // The limit is checked from both sides: four fruits bring nothing, the fifth does.
  StartLevel(4);
  clearOne();
  throwBall(4);
  EXPECT_TRUE(leaves());
  EXPECT_FALSE(powerUp());
  throwBall(5);
  EXPECT_TRUE(leaves());
  ASSERT_TRUE(powerUp());

  const Ref<Ball> ball = throwBall(0);
  // Put right onto the big ball, so that touching it does not depend on aim.
  ball->object().SetPosition(powerUp()->Position());
  ASSERT_TRUE(play.WaitUntil([&] { return ball->IsBig(); }, 1));
  play.Wait(0.3f);
  EXPECT_GT(ball->object().LocalScale().x, 2);
  EXPECT_TRUE(play.WaitUntil([&] { return !powerUp(); }, 1)) << "it is taken";
}

TEST_F(BubbleShooterTest, IsTheSameGameAtAnyRateOfPictures) {
  std::vector<std::vector<Vec2>> flights;
  for (const float rate : {1.0f, 0.5f}) {  // 60 and 120 pictures for a second of the game
    StartLevel(0);
    // At half the scale a picture advances the game by half as much, so the same flight is
    // computed in steps half as long.
    Time::SetScale(rate);
    TurnTo(0.37f);
    Tap();
    ASSERT_TRUE(play.WaitUntil([&] { return !Game().ActiveBalls().empty(); }, 1));
    const Ref<Ball> ball = Game().ActiveBalls().front();
    auto& flight = flights.emplace_back();
    for (int picture = 0; picture < 400 && ball; ++picture) {
      play.Frames(1);
      // Notes the speed once for each new fruit, so entry 0 of both flights belongs to the first
      // hit and they can be compared one by one.
      if (ball && ball->GetCombo() > static_cast<int>(flight.size())) flight.emplace_back(Vec2(ball->Get<engine::Body2D>()->Velocity()));
    }
    // Set back before the next StartLevel, whose waits would otherwise run at half speed.
    Time::SetScale(1);
  }
  ASSERT_FALSE(flights[0].empty());
  ASSERT_EQ(flights[0].size(), flights[1].size());
  for (std::size_t i = 0; i < flights[0].size(); ++i) EXPECT_LT(glm::distance(flights[0][i], flights[1][i]), 0.5f) << "fruit " << i;
}

TEST(BubbleShooterLevels, PastTheEndTheyAreAsHardAsTheirPlace) {
  using enum Level::Difficulty;
  LevelManager game;
  for (const auto difficulty : {Easy, Easy, Medium, Easy, Medium, Hard, Easy, Medium, Hard, Medium, Hard, Hard})
    game.levels.emplace_back().difficulty = difficulty;
  // Place 12 matches place 0 of the twelve, an easy one, and this first repetition takes the
  // second easy level, 1. In the same way 14 matches 2, a medium one, and gives the second medium
  // level, 4.
  EXPECT_EQ(game.GetLevelIndex(12), 1);
  EXPECT_EQ(game.GetLevelIndex(14), 4);
  // Both 38 and 62 match place 2 again. The medium levels are 2, 4, 7 and 9: the third repetition
  // gives 9, and the fifth has gone past the end of that list and gives 4 once more.
  EXPECT_EQ(game.GetLevelIndex(38), 9);
  EXPECT_EQ(game.GetLevelIndex(62), 4);
}
