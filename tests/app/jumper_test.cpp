// The Jumper played by somebody who looks before leaping, and by somebody who doesn't.
#include <cstdlib>

#include "game/core/game_settings.h"
#include "game/core/save/player_controller.h"
#include "game/core/save/saved_stats.h"
#include "game/core/session/scenes_management.h"
#include "game/core/stats.h"
#include "game/minigames/jumper/collectable.h"
#include "game/minigames/jumper/platforms.h"
#include "gtest/gtest.h"
#include "kit/analytics/quill_pulse_events_manager.h"
#include "support/jumper_player.h"
#include "support/session.h"

using Jumper::Bunny;
using Jumper::LevelGenerator;
using Jumper::LevelManager;
using Jumper::PlatformBase;
using Jumper::PlatformType;

namespace {

// Plays levels of the Jumper with an automatic player and checks landings, money, saved level and
// reported events. The constructor brings the game past its start screen and counts the events by
// name. StartLevel stores the level and loads the scene afresh, and PlayRound leaps, pauses and
// resumes until a popup ends the round. Game() and Pet() look up the current level manager, so
// they follow each reload, while references kept from an earlier level do not. The shorter tests
// place coins or a magnet themselves, or move the pet to force a fall.
class JumperTest : public testing::Test {
 protected:
  JumperTest() : data("jumper"), play({.draw = false, .scene = "Jumper", .seed = 3, .data = data}) {
    play.Wait(1.6f);
    play.Tap("Club/Frame/Bar/PlayButton");
    play.Wait(1);
    QuillPulseEventsManager::onSending.Add(life, [this](const QuillPulseEventsManager::Event& event) { ++sent[event.statName]; });
  }

  static LevelManager& Game() { return *LevelManager::instance; }
  static Bunny& Pet() { return *Game().bunny; }
  static float Height() { return Pet().object().Position().y; }
  void StartLevel(int level) {
    // The stat has to be set before the scene loads. Levels count from 0 here.
    SavedStats::SetStat(Stats::JUMPER_LVL, level);
    // The old manager may still be there when loading begins, so the wait is for one at another
    // address and not for just any.
    const LevelManager* before = LevelManager::instance.get();
    ScenesManagement::instance->LoadScene("Jumper");
    ASSERT_TRUE(play.WaitUntil([&] { return LevelManager::instance && LevelManager::instance.get() != before; }, 5));
    play.Frames(3);
  }
  static bool HasEnded() { return Game().gameWonPopup->IsActive() || Game().gameOverPopup->IsActive(); }

  // Whoever stands, stands on a platform, not in it.
  void ExpectFeetOnTheGround() {
    if (Time::Scale() == 0) return;
    // Sets the count back and leaves in one statement; the void() lets a function without a result
    // return it.
    if (!Pet().IsTouchingGround() || !Pet().LandedPlatform() || !Pet().LandedPlatform()->object().IsActive()) return still = 0, void();
    // Only the sixth frame in a row counts, which leaves the pet time to settle after it lands.
    if (++still < 6) return;
    // The pet's origin is 1 above its feet, so that much is taken off before the comparison.
    EXPECT_NEAR(Height() - 1, Pet().LandedPlatform()->object().Position().y, 0.06f);
  }

  void PlayRound(bool isClumsy, bool takesTheChance) {
    JumperPlayer player;
    // The limit on frames ends a round that would never finish, and the check at the end then
    // reports it.
    for (int frame = 0; frame < 40000 && !HasEnded() && !HasFailure(); ++frame) {
      // This comes up when a life is lost: the round either goes on by way of the ad or ends as
      // lost.
      if (Game().noMoreLivesPopup->IsActive()) takesTheChance ? Game().OnWatchAdClicked() : Game().EnableLoseScreen();
      const bool leaps = player.WantsToLeap();
      // A clumsy player ignores the advice and leaps by chance, in about one frame of 50.
      if (isClumsy ? Random::Range(0, 50) == 0 : leaps) Pet().OnJumpPressed();
      // Pauses come at random moments, and a paused game goes on again in about one frame of 4.
      if (Random::Range(0, 600) == 0) Game().Pause();
      play.Frames(1);
      if (Time::Scale() == 0 && Random::Range(0, 4) == 0) Game().Resume();
      ExpectFeetOnTheGround();
    }
    EXPECT_TRUE(HasEnded());
  }

  // Members are built in this order and destroyed in reverse: the folder is there before the
  // driver starts and stays until it is gone.
  const TemporaryFolder data;
  engine::Driver play;
  std::map<std::string, int> sent;
  // Stands after sent, so it is destroyed before the map into which the handler writes.
  Tracked life;
  int still = 0;  // frames for which the pet has stood
};

}  // namespace

// PETS_ROUNDS=200 plays as many.
TEST_F(JumperTest, AnyRoundEndsOnceAndIsPaidOnce) {
  const char* wish = std::getenv("PETS_ROUNDS");
  // At least four rounds are needed: only every fourth is clumsy, a careful one must be won, and
  // the test wants a loss.
  const int rounds = wish ? std::atoi(wish) : 8;
  int won = 0, lost = 0;
  for (int round = 0; round < rounds && !HasFailure(); ++round) {
    const bool isClumsy = round % 4 == 3;
    const int level = round % 12;
    SCOPED_TRACE(Format("round {0}, level {1}", round, level + 1));
    // Each round has its own seed, so it doesn't depend on how much chance the earlier rounds used
    // up.
    Random::Seed(static_cast<std::uint64_t>(round) + 1);
    StartLevel(level);
    sent.clear();
    const int money = PlayerController::player->GetMoney();
    // Rounds 0 to 3 of every eight take the second chance and 4 to 7 refuse it, so among the
    // clumsy ones round 3 takes it and round 7 does not.
    PlayRound(isClumsy, round % 8 < 4);
    const bool isWon = Game().gameWonPopup->IsActive();
    ++(isWon ? won : lost);
    EXPECT_TRUE(isWon || isClumsy);  // every level can be won
    play.Wait(2);
    // A win counts as 1: level 4 becomes 5 when won and stays 4 when lost.
    EXPECT_EQ(SavedStats::GetStat(Stats::JUMPER_LVL), level + isWon);
    EXPECT_EQ(sent["session_time_won"], isWon);
    EXPECT_EQ(sent["session_time_lost"], !isWon);
    const int coins = PlayerController::player->GetMoney() - money;
    EXPECT_GE(coins, isWon ? 0 : 5);
    EXPECT_LE(coins, 12);  // what was picked up on the way
    EXPECT_GE(Game().GetReward(), isWon ? 10 : 5);
  }
  EXPECT_GT(won, rounds / 2);
  EXPECT_GT(lost, 0);
  std::printf("%d won, %d lost\n", won, lost);
}

TEST_F(JumperTest, CoinsThatStillFlyAreSavedWithTheWin) {
  StartLevel(2);
  JumperPlayer player;
  const auto coins = [] { return PlayerController::player->GetMoney(); };
  int before = 0;
  for (int frame = 0; frame < 9000 && !Game().HasEnded(); ++frame) {
    if (player.WantsToLeap()) {
      const Vec3 place = Pet().object().Position();
      // Every leap brings a coin at the pet's own place, so that some are still on their way when
      // the level ends.
      engine::Templates::Make("jumper/coin", nullptr, &place);
      Pet().OnJumpPressed();
    }
    // Read ahead of the frame, so after the loop it holds the money from just before the frame
    // that ended the game.
    before = coins();
    play.Frames(1);
  }
  ASSERT_TRUE(Game().HasEnded());
  // Taken before another frame runs: coins in flight must already be counted, and the wait below
  // must add nothing.
  const int saved = coins();
  EXPECT_GT(saved, before);
  play.Wait(2);
  EXPECT_EQ(coins(), saved) << "one came after the save";
}

TEST_F(JumperTest, RewardsCountInWholeHundredths) {
  const auto pays = [](int basic, int cracked, int ships) {
    // Rows built without arguments stand for the basic ones; the cracked rows and the spaceships
    // are added behind them.
    std::vector<Jumper::SpawnPlatform> rows(static_cast<std::size_t>(basic));
    rows.insert(rows.end(), static_cast<std::size_t>(cracked), {PlatformType::Cracked, {}});
    rows.insert(rows.end(), static_cast<std::size_t>(ships), {PlatformType::Spaceship, {}});
    return LevelGenerator::CalculateLevelReward(rows);
  };
  const float modifier = GameSettings::GetJumperRewardModifier();
  // The cast cuts off fractions, as the reward is expected to do.
  const auto coins = [&](int amount) { return static_cast<int>(modifier * static_cast<float>(amount)); };
  // Ten rows give 16 and 25 give 40, which is 1.6 for each. Five would come to 8 that way, yet 10
  // is expected, and forty cracked ones are expected to give 50.
  EXPECT_EQ(pays(10, 0, 0), coins(16));
  EXPECT_EQ(pays(25, 0, 0), coins(40));
  EXPECT_EQ(pays(6, 1, 0), coins(12));
  EXPECT_EQ(pays(5, 0, 0), coins(10));
  EXPECT_EQ(pays(0, 40, 0), coins(50));
  EXPECT_EQ(pays(0, 0, 10), coins(17));
}

TEST_F(JumperTest, TheFirstLevelWaitsForItsLessonAlsoThroughAPause) {
  StartLevel(0);
  const float ground = Height();
  // A leap before the lesson must do nothing, so the pet stays within 0.25 of where it stood.
  Pet().OnJumpPressed();
  play.Frames(20);
  EXPECT_NEAR(Height(), ground, 0.25f);
  EXPECT_FALSE(Game().InputAllowed);
  play.Tap("HUD/Frame/Pause");
  play.Wait(1);
  play.Tap("End Screens/Pause/Panel/Play");
  // Going on after a pause must not open the input ahead of the lesson.
  EXPECT_FALSE(Game().InputAllowed);
  ASSERT_TRUE(play.WaitUntil([&] { return play.Find("Touch/Hand")->IsActive(); }, 8));
  play.Press({1500, 300});  // anywhere
  play.Frames(2);
  play.Release();
  EXPECT_FALSE(play.Find("Touch/Hand")->IsActive());
  play.Wait(1.2f);
  // The touch that ends the lesson is also the first leap, and it carries the pet 3 up.
  EXPECT_NEAR(Height(), ground + 3, 0.3f);
}

TEST_F(JumperTest, WhoFallsTakesTheMagnetOff) {
  StartLevel(2);
  ASSERT_TRUE(play.WaitUntil([] { return Pet().IsTouchingGround(); }, 3));
  // The magnet is made where the pet stands, so it is picked up without a leap.
  const Vec3 here = Pet().object().Position();
  const Ref<Jumper::MagnetPowerup> magnet = engine::Templates::Make("jumper/magnet", nullptr, &here)->Get<Jumper::MagnetPowerup>();
  ASSERT_TRUE(play.WaitUntil([&] { return magnet->IsOn(); }, 1));
  EXPECT_TRUE(Pet().powerupAudioSource->loop);
  Pet().OnJumpPressed();
  play.Frames(10);
  // Puts the pet 4 lower in the middle of its leap, so that it misses its platform and falls.
  Pet().object().SetPosition(Pet().object().Position() - Vec3(0, 4, 0));
  ASSERT_TRUE(play.WaitUntil([] { return Game().noMoreLivesPopup->IsActive(); }, 4));
  EXPECT_FALSE(magnet->IsOn());
  EXPECT_FALSE(Pet().powerupAudioSource->loop) << "it hums on";
  play.Tap("End Screens/Chance/Panel/Continue");
  play.Wait(3);
  EXPECT_EQ(Pet().animController->GetCurrentAnimationName(1), "") << "it still wears it";
}

// At half speed twice as many pictures are drawn for a second of the game.
TEST_F(JumperTest, ItIsTheSameGameAtAnyRateOfPictures) {
  // Both runs use the same seed, level and leaps, so only the number of frames per second of game
  // time differs.
  const auto heights = [&](float scale) {
    Random::Seed(5);
    StartLevel(2);
    EXPECT_TRUE(play.WaitUntil([] { return Pet().IsTouchingGround(); }, 3));
    play.Wait(0.5f);
    Time::SetScale(scale);
    std::vector<float> seen;
    const double begin = Time::Now();
    for (int i = 1; i <= 40; ++i) {
      // Leaps come at i = 5 and i = 25, just after the samples for 0.2 and 1.2 seconds of game
      // time. The 40 samples cover two seconds in all.
      if (i % 20 == 5) Pet().OnJumpPressed();
      while (Time::Now() - begin < i * 0.05 - 1e-6) play.Frames(1);
      // The tiny margin in the wait above keeps rounding from costing an extra frame when a frame
      // ends right on the mark.
      seen.push_back(Height());
    }
    Time::SetScale(1);
    return seen;
  };
  const std::vector<float> usual = heights(1), fast = heights(0.5f);
  // Makes sure that the pet really leapt, since two runs on the ground would agree as well.
  EXPECT_GT(*std::max_element(usual.begin(), usual.end()), usual.front() + 3);
  for (std::size_t i = 0; i < usual.size(); ++i) EXPECT_NEAR(usual[i], fast[i], 0.35f) << i;  // a step's way: leaps begin with a step
}
