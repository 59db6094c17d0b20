// Runner played by somebody who sees what comes and presses in time, and by somebody who doesn't.
#include <cstdlib>

#include "engine/play/driver.h"
#include "game/core/room_contract.h"
#include "game/core/save/player_controller.h"
#include "game/core/save/saved_stats.h"
#include "game/core/session/scenes_management.h"
#include "game/core/stats.h"
#include "game/minigames/runner/collisions.h"
#include "game/minigames/runner/lessons.h"
#include "game/minigames/runner/level_generator.h"
#include "game/minigames/runner/movement_controller.h"
#include "game/minigames/runner/player_stats_controller.h"
#include "game/minigames/scene/way_shown.h"
#include "gtest/gtest.h"
#include "kit/analytics/quill_pulse_events_manager.h"
#include "support/runner_player.h"
#include "support/session.h"

using namespace MiniGames::Runner;
using engine::Object;

namespace {

// Plays whole levels of the runner without drawing. The constructor opens the scene once and gets
// it going; StartLevel loads it again for a chosen level, and PlayRound then plays frame by frame
// until an end panel shows. `player`, `judged` and `sent` outlive a level, so StartLevel renews
// the player, and tests that count events clear `sent` themselves.
class RunnerTest : public testing::Test {
 protected:
  RunnerTest() : data("runner"), play({.draw = false, .scene = "Runner", .seed = 3, .data = data}) {
    play.Wait(1.6f);
    play.Tap("Club/Frame/Bar/PlayButton");
    play.Wait(1);
    QuillPulseEventsManager::onSending.Add(life, [this](const QuillPulseEventsManager::Event& event) { ++sent[event.statName]; });
  }

  // Fetched from the instance at each use, because StartLevel replaces the controllers. A
  // reference kept from before it would point to the old scene.
  static MovementController& Dog() { return *MovementController::instance; }
  static PlayerStatsController& Game() { return *PlayerStatsController::instance; }
  void StartLevel(int level, bool withLessons = false) {
    SavedStats::SetStat(Stats::CURRENT_RUNNER_LEVEL, level);
    // The flags are the opposite of the wish: 1 marks a lesson as completed, so with lessons both
    // are set back to 0. Like the level, they are set before the scene loads.
    for (const char* step : {"tutorial_runner_jump_completed", "tutorial_runner_crouch_completed"}) SavedStats::SetStat(step, !withLessons);
    // The old controller stays in place until the new scene takes over, so a check for null alone
    // could succeed at once. Only a different address shows that the new level is there.
    const PlayerStatsController* before = PlayerStatsController::instance.get();
    ScenesManagement::instance->LoadScene("Runner");
    ASSERT_TRUE(play.WaitUntil([&] { return PlayerStatsController::instance && PlayerStatsController::instance.get() != before; }, 5));
    // A new player, so that obstacles overlooked in the last level aren't carried over.
    player = {};
    ASSERT_TRUE(play.WaitUntil([] { return !Dog().GetPause(); }, 10));
  }
  // The offer to go on after a fall isn't an end: PlayRound has to answer it first.
  static bool HasEnded() { return Game().winPanel->IsActive() || Game().losePanel->IsActive(); }

  void Steer() {
    const RunnerPlayer::Button button = player.Wants();
    if (button == RunnerPlayer::Button::Jump) Dog().Jump();
    if (button != RunnerPlayer::Button::Duck) return;
    Dog().SetCrouch(true);
    // The duck ends after the shortest time the game has for one, so whatever this player ducks
    // under needs no long press.
    Dog().StopCrouchIn(TutorialController::SHORTEST_CROUCH);
  }

  // `attention`: how many of the obstacles are seen, out of 100.
  void PlayRound(int attention, bool takesTheChance) {
    // The limit keeps a round that never ends from hanging the test; the ASSERT below the loop
    // reports it instead.
    for (int frame = 0; frame < 20000 && !HasEnded(); ++frame) {
      RunnerPlayer::Sight sight;
      // An obstacle stays the next one for many frames. `judged` remembers it, so the dice are
      // thrown once for each obstacle and not in every frame.
      if (Object* next = RunnerPlayer::Next(sight); next && next != judged.get()) {
        judged = next;
        CheckBones(sight.front);
        // With an attention of 0 no throw is below it, so every obstacle is overlooked.
        if (Random::Range(0, 100) >= attention) player.Overlook(*next);  // dreams
      }
      if (!Dog().GetPause()) Steer();
      // Presses jump while the dog runs out after the finish, which is the hard case for the rule
      // that it must have landed before the party.
      if (Dog().GetFinished() && Dog().GetCurrentSpeed() < 2) Dog().Jump();  // for joy
      // Without an answer to this panel neither end panel would come. Who takes the chance runs
      // on, the other goes straight to the lose screen.
      if (Game().noMoreLivesPanel->IsActive()) takesTheChance ? Game().ContinueGameForAd() : Game().EnableLoseScreen();
      CheckPlace();
      play.Frames(1);
    }
    ASSERT_TRUE(HasEnded());
  }

  // Who jumps for the bones lands on a free road, and nothing hides what hangs behind them.
  static void CheckBones(float obstacle) {
    for (const auto& one : engine::Scenes::Active().Find("Things")->Children()) {
      // For an obstacle at 50, bones at 45 are 5 before it and fail, while bones at 38 are 12
      // before it and pass, as do bones at 52 behind it.
      const float way = obstacle - one->Position().x;
      ASSERT_FALSE(one->Name() == "Bones" && way > 0 && way < 11) << way;
    }
  }

  // The dog stands on its board, and nothing swallows it.
  void CheckPlace() {
    const Vec3 place = Dog().object().Position();
    // The dog may sink as deep as a drop goes, but no further; the hundredth only allows for
    // rounding.
    ASSERT_GE(place.y, -MovementController::DROP_DEPTH - 0.01f);
    const Vec3 rider = Dog().animationsController->object().Position();
    ASSERT_LT(std::abs(rider.x - place.x), 1.2f);
    ASSERT_LT(std::abs(rider.y - place.y), 1.6f);
  }

  // Must stay above `play`: members are built in the order of their declaration, and the driver is
  // given this folder.
  const TemporaryFolder data;
  engine::Driver play;
  // How often each event was sent, by its name. A name that was never sent reads as 0.
  std::map<std::string, int> sent;
  Tracked life;
  RunnerPlayer player;
  Ref<Object> judged;
};

}  // namespace

TEST_F(RunnerTest, WhoPressesInTimeWinsEveryLevel) {
  // The variable asks for a longer run. Without it five rounds play levels 0, 3, 6, 9 and 12; with
  // it the rounds go through levels 0 to 13 again and again.
  const char* wish = std::getenv("PETS_ROUNDS");
  const int rounds = wish ? std::atoi(wish) : 5;
  int lost = 0;
  for (int round = 0; round < rounds && !HasFailure(); ++round) {
    // The number of the round is the seed and is set before the level is loaded, so a round
    // reported as lost can be played again.
    Random::Seed(static_cast<std::uint64_t>(round));
    const int level = wish ? round % 14 : round * 3, money = PlayerController::player->GetMoney();
    SCOPED_TRACE("round " + std::to_string(round) + ", level " + std::to_string(level));
    StartLevel(level);
    sent.clear();
    PlayRound(100, true);
    const bool isWon = Game().winPanel->IsActive();
    if (!isWon) ++lost, std::printf("lost: round %d level %d at %.0f\n", round, level, Dog().distanceTravelled);
    EXPECT_FALSE(Game().additionalTurnsGiven);
    EXPECT_NEAR(Dog().object().Position().y, 0, 0.01f) << "the last jump lands before the party";
    play.Wait(1);
    // A win adds 1 to the saved level, a loss adds 0: level 6 becomes 7 or stays 6.
    EXPECT_EQ(SavedStats::GetStat(Stats::CURRENT_RUNNER_LEVEL), level + isWon);
    EXPECT_EQ(sent["session_time_won"], isWon);
    // A second after the end a win has left the money as it was, while a loss has already paid its
    // reward.
    EXPECT_EQ(PlayerController::player->GetMoney() - money, isWon ? 0 : Game().GetReward());
  }
  EXPECT_EQ(lost, 0);
}

TEST_F(RunnerTest, WhoDreamsLosesOnceAndIsConsoled) {
  const char* wish = std::getenv("PETS_ROUNDS");
  const int rounds = wish ? std::atoi(wish) : 3;
  for (int round = 0; round < rounds && !HasFailure(); ++round) {
    Random::Seed(static_cast<std::uint64_t>(round));
    const int level = wish ? round % 14 : round * 2;
    // Every third round declines the offer. With the usual three rounds, 0 and 1 go on after the
    // first fall and round 2 loses at once.
    const bool takesTheChance = round % 3 != 2;
    SCOPED_TRACE("round " + std::to_string(round) + ", level " + std::to_string(level));
    StartLevel(level);
    const int money = PlayerController::player->GetMoney();
    sent.clear();
    PlayRound(0, takesTheChance);
    if (wish && Game().winPanel->IsActive()) continue;  // hearts and rockets lay on its way
    ASSERT_TRUE(Game().losePanel->IsActive());
    play.Wait(2.5f);
    const WayShown& way = *play.Find("End Screens/Lose/Panel/Way")->Get<WayShown>();
    // The head must have left the start of the way and not reached its end, so both comparisons
    // are strict.
    EXPECT_GT(way.head->Rectangle()->position.x, way.from.x) << "it shows how far the dog came";
    EXPECT_LT(way.head->Rectangle()->position.x, way.to.x);
    EXPECT_EQ(Game().additionalTurnsGiven, takesTheChance);
    EXPECT_EQ(sent["session_time_lost"], 1);
    EXPECT_GT(Game().GetReward(), 0);
    EXPECT_EQ(PlayerController::player->GetMoney() - money, Game().GetReward());
    EXPECT_EQ(SavedStats::GetStat(Stats::CURRENT_RUNNER_LEVEL), level);
  }
}

TEST_F(RunnerTest, TheGameWaitsUntilTheChildHasJumped) {
  StartLevel(0, true);
  const TutorialController& lesson = *TutorialController::instance;
  // This condition also acts: each time it is asked, it presses duck if that is what is needed, so
  // the dog survives until the jump lesson appears.
  const auto asksForAJump = [&] {  // the other lesson may come first
    if (lesson.crouchTutorialHand->IsActive() || player.Wants() == RunnerPlayer::Button::Duck) play.Tap("HUD/Frame/Left Thumb");
    return lesson.jumpTutorialHand->IsActive();
  };
  ASSERT_TRUE(play.WaitUntil(asksForAJump, 40));
  play.Frames(3);
  const float place = Dog().object().Position().x;
  play.Tap("HUD/Frame/Pause");
  play.Wait(1.5f);
  EXPECT_TRUE(play.Find("End Screens/Pause")->IsActive());
  play.Tap("End Screens/Pause/Panel/Play");
  play.Wait(3);
  EXPECT_FALSE(play.Find("End Screens/Pause")->IsActive());
  // Neither the pause nor the end of it may release the dog: it still stands where the lesson
  // stopped it, 3 s after play was pressed.
  EXPECT_NEAR(Dog().object().Position().x, place, 0.01f);
  play.Tap("HUD/Frame/Right Thumb");
  play.Frames(3);
  EXPECT_EQ(Dog().GetJumpsCount(), 1);
  ASSERT_TRUE(play.WaitUntil([] { return Dog().GetJumpsCount() == 0; }, 3));
  EXPECT_EQ(Game().pd.livesAmount, 1) << "the jump it teaches clears the obstacle";
}

TEST_F(RunnerTest, TheHandShowsHowToDuck) {
  const char* step = "tutorial_runner_crouch_completed";
  for (int round = 0; round < 5 && SavedStats::GetStat(step) != 1; ++round) {  // until something hangs over the road
    StartLevel(1, true);
    // Runs until the duck lesson shows or the level is over. A jump lesson on the way is answered
    // with the right button, everything else is steered past.
    while (!HasEnded() && !Game().noMoreLivesPanel->IsActive() && !TutorialController::instance->crouchTutorialHand->IsActive()) {
      if (TutorialController::instance->IsWaiting()) play.Tap("HUD/Frame/Right Thumb");
      else Steer();
      play.Frames(1);
    }
    // The round ended without the lesson, so another level is tried.
    if (!TutorialController::instance->IsWaiting()) continue;
    const int lives = Game().pd.livesAmount;
    play.Tap("HUD/Frame/Right Thumb");  // the other button
    // The wrong button mustn't end the lesson, or the dog would run on without having ducked.
    EXPECT_TRUE(TutorialController::instance->IsWaiting());
    play.Tap("HUD/Frame/Left Thumb");
    EXPECT_TRUE(Dog().GetIsCrouching());
    play.Wait(1.9f);
    EXPECT_EQ(Game().pd.livesAmount, lives) << "the duck it teaches is long enough";
  }
  // Fails as well if none of the five rounds brought the lesson, so the checks in the loop can't
  // be skipped unnoticed.
  EXPECT_EQ(SavedStats::GetStat(step), 1);
}

TEST_F(RunnerTest, ABeginnerWhoFallsIsShownAgainHowToDuck) {
  for (const int level : {1, 2}) {
    StartLevel(level);
    // Hangs an obstacle at a known distance ahead of the dog, so the test needn't wait for one.
    // Nobody steers here, so the dog runs into the first.
    const auto hang = [](float ahead) {
      Object* things = engine::Scenes::Active().Find("Things");
      engine::Templates::Make("runner/hanging", things)->SetPosition(Dog().object().Position() + Vec3(ahead, 0, 0));
    };
    hang(8);
    ASSERT_TRUE(play.WaitUntil([] { return Game().noMoreLivesPanel->IsActive(); }, 10));
    play.Wait(1.5f);
    play.Tap("End Screens/Chance/Panel/Continue");
    hang(12);
    // Both answers are expected: after the fall the hand must come back on level 1 and must stay
    // away on level 2.
    EXPECT_EQ(play.WaitUntil([] { return TutorialController::instance->crouchTutorialHand->IsActive(); }, 3), level < 2) << level;
  }
}

// A small hand touches anywhere. The pictures in the corners only say which half does what.
TEST_F(RunnerTest, EachHalfOfTheScreenIsAButton) {
  StartLevel(0);
  CollisionsHandler::instance->DisableObstacles(20);
  const Vec2 screen = engine::Screen::Size();
  // Fractions of the screen. All three lie right of the middle, one only just at 0.52, and must
  // jump; the tap at 0.45 further down must duck.
  for (const Vec2 place : {Vec2(0.52f, 0.9f), Vec2(0.98f, 0.5f), Vec2(0.7f, 0.02f)}) {
    play.TapAt(screen * place);
    EXPECT_EQ(Dog().GetJumpsCount(), 1) << place.x << ", " << place.y;
    // The dog has to land before the next tap, so that each count of 1 belongs to its own tap.
    ASSERT_TRUE(play.WaitUntil([] { return Dog().GetJumpsCount() == 0; }, 3));
  }
  play.TapAt(screen * Vec2(0.45f, 0.6f));
  EXPECT_TRUE(Dog().GetIsCrouching());
  play.Tap("HUD/Frame/Pause");
  play.Frames(2);
  EXPECT_TRUE(Dog().GetPause()) << "what lies over them keeps its taps";
}

TEST_F(RunnerTest, FireworksComeBeforeThePanel) {
  StartLevel(2);
  while (!Dog().GetPause() && !Game().noMoreLivesPanel->IsActive()) Steer(), play.Frames(1);
  ASSERT_TRUE(Dog().GetFinished());
  EXPECT_EQ(SavedStats::GetStat(Stats::CURRENT_RUNNER_LEVEL), 3) << "who leaves now has won";
  play.Wait(1.3f);
  // The panel is due between 1.3 s and 1.8 s after the finish. The level was saved before that, so
  // leaving during the fireworks loses nothing.
  EXPECT_FALSE(Game().winPanel->IsActive());
  play.Wait(0.5f);
  EXPECT_TRUE(Game().winPanel->IsActive());
  EXPECT_EQ(play.Find("End Screens/Win/Panel/Stars/Number")->Get<Text>()->text, "LEVEL 3");
  const auto place = [&](const char* marker) { return play.Find(marker)->Position().x; };
  // The flag has to be 35 to 65 ahead of the head when the race is won.
  EXPECT_NEAR(place("HUD/Frame/Progress/Groove/Road/Finish") - place("HUD/Frame/Progress/Dog"), 50, 15)
      << "the flag stands before the head";
  EXPECT_GT(place("HUD/Frame/Progress/Dog") - place("HUD/Frame/Progress"), 60) << "the head ran there";
}

TEST_F(RunnerTest, TheDistanceBarDoesNotLagBehindAFall) {
  StartLevel(0);
  const Object& head = *play.Find("HUD/Frame/Progress/Dog");
  const float start = head.Position().x, from = Dog().object().Position().x;
  play.Wait(1);
  // How far the head moves for each unit of road, measured while nothing disturbs the run. If it
  // moves 12 while the dog runs 10, the scale is 1.2, and after 50 units of road it must have
  // moved 60, give or take 3.
  const float scale = (head.Position().x - start) / (Dog().object().Position().x - from);
  ASSERT_TRUE(play.WaitUntil([] { return Game().noMoreLivesPanel->IsActive(); }, 30));
  Game().ContinueGameForAd();
  play.Wait(2);
  EXPECT_NEAR(head.Position().x - start, (Dog().object().Position().x - from) * scale, 3);
}

// Two lanterns hang close together: each tap ducks as long as the other.
TEST_F(RunnerTest, WhoDucksAgainStaysDownAsLong) {
  StartLevel(0);
  play.Tap("HUD/Frame/Left Thumb");
  play.Wait(1.3f);
  play.Tap("HUD/Frame/Left Thumb");
  // This is 2.8 s after the first tap and 1.5 s after the second. The dog is still down now and up
  // 0.8 s later, so a duck lasts between 1.5 s and 2.3 s, and the second tap must have started the
  // time afresh.
  play.Wait(1.5f);
  EXPECT_TRUE(Dog().GetIsCrouching());
  play.Wait(0.8f);
  EXPECT_FALSE(Dog().GetIsCrouching());
}

TEST_F(RunnerTest, TwoFingersAtOnceAreOneJump) {
  StartLevel(0);
  // Both presses come before a frame has passed. The height over the next 90 frames shows whether
  // the second one added anything to the jump.
  Dog().Jump(), Dog().Jump();
  float highest = 0;
  for (int frame = 0; frame < 90; ++frame, play.Frames(1)) highest = std::max(highest, Dog().object().Position().y);
  EXPECT_NEAR(highest, 3.7f, 0.3f);
}

TEST_F(RunnerTest, TheRocketIsSilentInAPause) {
  StartLevel(0);
  Dog().SetBoost();
  play.Wait(1.5f);
  const auto& sources = Dog().animationsController->audioSources;
  for (const bool isHeard : {true, false, true}) {
    EXPECT_EQ(Dog().loopsAudioSource->IsPlaying(), isHeard);
    EXPECT_EQ(sources.at(1)->IsPlaying(), isHeard);
    // Sets up the next turn of the loop: heard, then paused and silent, then resumed and heard
    // again.
    isHeard ? Dog().PauseGame() : Dog().UnpauseGame();
    play.Wait(0.3f);
  }
}

// Half the game time in each frame: twice as many pictures a second.
TEST_F(RunnerTest, IsTheSameRunAtAnyRateOfPictures) {
  std::vector<Vec2> ends;
  for (const float scale : {1.0f, 0.5f}) {
    StartLevel(0);
    Time::SetScale(scale);
    // Turns a time into frames: 60 frames stay 60 at scale 1 and become 120 at scale 0.5, which is
    // the same game time in twice as many steps.
    const auto wait = [&](int frames) { play.Frames(static_cast<int>(static_cast<float>(frames) / scale)); };
    wait(60), Dog().Jump(), wait(30), Dog().Jump(), wait(30);
    ends.emplace_back(Dog().object().Position());
    wait(120);
    ends.emplace_back(Dog().object().Position());
    // Set back at once, since the next StartLevel and whatever runs later count on the normal
    // pace.
    Time::SetScale(1);
  }
  // Each run adds two places, after the jumps and after the landing, so 0 and 1 belong to the
  // first run and are compared with 2 and 3 of the second.
  for (const int i : {0, 1}) {
    EXPECT_NEAR(ends[static_cast<std::size_t>(i)].x, ends[static_cast<std::size_t>(i + 2)].x, 0.15f);
    EXPECT_NEAR(ends[static_cast<std::size_t>(i)].y, ends[static_cast<std::size_t>(i + 2)].y, 0.3f);
  }
}

TEST_F(RunnerTest, ThePetThatCameAlongRides) {
  ScenesManagement::instance->LoadScene("DogRoom");
  ASSERT_TRUE(play.WaitUntil([] { return engine::Scenes::Active().Name() == "DogRoom"; }, 5));
  play.Wait(1);
  // Answers in place of the room, and has to do so before the Runner scene loads, because the dog
  // gets its skin while that scene starts.
  RoomContract::getMiniGamePetNameAndSkin.Answer(life, [] { return std::pair<std::string, std::string>("Dalmatian", "dalmatianChild"); });
  ScenesManagement::instance->LoadScene(Scenes::Runner, false);
  ASSERT_TRUE(play.WaitUntil([] { return engine::Scenes::Active().Name() == "Runner"; }, 5));
  play.Frames(3);
  EXPECT_EQ(Dog().animationsController->GetSkeletonAnimation()->Pose().SkinName(), "dalmatianChild");
  Dog().OnAppPaused(true);  // the window is hidden
  EXPECT_TRUE(play.Find("End Screens/Pause")->IsActive());
}

TEST(RunnerRewards, AreWholeCoins) {
  // A share of a reward is cut to whole coins: 0.7 of 3 is 2.1 and gives 2, 0.7 of 6 is 4.2 and
  // gives 4. The case of ten coins is the delicate one, because 0.7f is a little less than 0.7,
  // and simply cutting off the exact product would give 6.
  EXPECT_EQ(PlayerStatsController::WinReward(0, 1), 3);
  EXPECT_EQ(PlayerStatsController::WinReward(0, 0.7f), 2);
  EXPECT_EQ(PlayerStatsController::WinReward(40, 1), 6);
  EXPECT_EQ(PlayerStatsController::WinReward(40, 0.7f), 4);
  EXPECT_EQ(PlayerStatsController::WinReward(67, 0.7f), 7);  // ten coins
  // The two losses differ only in the last argument, and the larger one brings the smaller reward.
  EXPECT_EQ(PlayerStatsController::LossReward(40, 1, true, 12), 8);
  EXPECT_EQ(PlayerStatsController::LossReward(40, 1, true, 500), 5);
}
