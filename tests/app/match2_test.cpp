// Match2 played by somebody who taps anywhere, pauses, starts again, takes the second chance or doesn't.
#include <cstdlib>
#include <set>

#include "engine/play/driver.h"
#include "game/core/game_settings.h"
#include "game/core/save/player_controller.h"
#include "game/core/save/saved_stats.h"
#include "game/core/stats.h"
#include "game/economy/gift_box_progress_handler.h"
#include "game/economy/gift_status.h"
#include "game/minigames/match2/hint_controller.h"
#include "game/minigames/match2/layout_creator.h"
#include "game/minigames/match2/level_manager.h"
#include "game/minigames/match2/pet_controller.h"
#include "gtest/gtest.h"
#include "kit/analytics/quill_pulse_events_manager.h"
#include "support/session.h"

using Match2::Difficulty;
using Match2::Level;
using Match2::LevelGenerator;
using Match2::LevelManager;
using Match2::PetController;
using Match2::Tile;

namespace {

// Plays Match2 without drawing and checks what must hold during and after a round. The fixture
// opens the scene, taps the play button and then counts sent events by their stat name. Some tests
// spawn a level, let PlayRound tap at random until an end screen shows, and then compare coins,
// level number and events; others call CheckGameStatus to bring up the win screen at once. Game(),
// Dog() and Board() look up their objects on each call, so after a restart they give the level
// that is played now.
class Match2Test : public testing::Test {
 protected:
  // The order of the members matters: data is declared before play because the driver is given
  // that folder, and it is destroyed after the driver.
  Match2Test() : data("match2"), play({.draw = false, .scene = "Match2", .seed = 3, .data = data}) {
    play.Wait(1.6f);
    play.Tap("Club/Frame/Bar/PlayButton");
    play.Wait(1);
    // The handler is added after the start, so events sent while the scene opens aren't counted.
    // It writes to sent through this, and sent is declared before life and so outlives it.
    QuillPulseEventsManager::onSending.Add(life, [this](const QuillPulseEventsManager::Event& event) { ++sent[event.statName]; });
  }

  static LevelManager& Game() { return *LevelManager::instance; }
  static PetController& Dog() { return *PetController::instance; }
  static Level& Board() { return *Game().spawnedLevel; }
  static int Money() { return PlayerController::player->GetMoney(); }
  static bool Shows(const Ref<Object>& screen) { return screen->IsActive(); }
  // Running out of moves counts as an end although a second chance may follow. PlayRound therefore
  // returns there and leaves the choice to the test.
  bool HasEnded() const { return Shows(Game().winScreen) || Shows(Game().outOfMovesScreen) || Shows(Game().gameOverScreen); }

  // Every cell holds one tile; the holes that were drawn stay holes.
  void ExpectWholeBoard() {
    // Counting by cell finds both kinds of damage: a missing tile makes the map smaller than width
    // times height, and two tiles in one cell make a count of 2. On a board of 4 by 3 there must
    // be 12 keys, each with a count of 1.
    std::map<std::pair<int, int>, int> tiles;
    for (const auto& tile : Board().CurrentTiles()) ++tiles[{tile->lineIndex, tile->columnIndex}];
    EXPECT_EQ(static_cast<int>(tiles.size()), Board().Width() * Board().Height());
    for (const auto& [cell, count] : tiles) {
      EXPECT_EQ(count, 1) << "line " << cell.first << ", column " << cell.second;
      // Lines count downwards from 0, so a negative line would lie above the top of the board.
      EXPECT_GE(cell.first, 0);
    }
  }
  void ExpectTilesInTheirCells() {
    const Level& board = Board();
    for (const auto& tile : board.CurrentTiles()) {
      const Vec2 cell(static_cast<float>(tile->columnIndex), -static_cast<float>(tile->lineIndex));
      EXPECT_LT(glm::distance(Vec2(tile->object().Position()), board.topCornerPos + cell * board.distanceBetweenTiles), 0.01f)
          << "line " << tile->lineIndex << ", column " << tile->columnIndex;
    }
  }
  void TapAnywhere() {
    const auto& tiles = Board().CurrentTiles();
    const auto& tile = Random::Pick(tiles);
    // The tile's handler is called directly, not through a place on the screen, so taps also
    // arrive during a pause or while the board is moving. If an empty cell is picked, this frame
    // has no tap.
    engine::PointerEvent event;
    if (!tile->IsEmpty()) Ref<Tile>(tile)->OnPointerDown(event);
  }
  // Until a screen shows. Time runs faster than a child would bear.
  void PlayRound() {
    Time::SetScale(5);
    // The limit keeps a stuck round from running for ever; the assertion after the loop then
    // reports it. A failed ASSERT leaves this method but not the test that called it.
    for (int frame = 0; frame < 20000 && !HasEnded(); ++frame) {
      // Tiles may be between cells while the board moves, so it is judged when it rests and takes
      // input. At such a moment the player must have a possible turn and a turn to spend, or the
      // round would hang.
      if (Board().inputAllowed && Game().gameInputAllowed && Board().IsResting()) {
        ExpectWholeBoard();
        ASSERT_GT(Board().CountPossibleTurns(), 0);
        ASSERT_GT(Board().turnsLeft, 0);
      }
      // Constant tapping could keep the board from settling. These frames without a tap let it
      // come to rest now and then, so that the places of the tiles can be compared as well.
      if (Random::Range(0, 50) == 0) {
        play.Frames(20);  // a moment's rest
        if (Board().IsResting()) ExpectTilesInTheirCells();
      }
      TapAnywhere();
      if (Random::Range(0, 60) == 0) Game().Pause();
      play.Frames(1);
      // Taps go on during a pause. Resuming is drawn from a much smaller range than pausing, so
      // pauses stay short and the frames suffice for the round.
      if (Game().isGamePaused && Random::Range(0, 4) == 0) Game().Resume();
    }
    Time::SetScale(1);
    ASSERT_TRUE(HasEnded());
  }

  const TemporaryFolder data;
  engine::Driver play;
  std::map<std::string, int> sent;
  Tracked life;
};

}  // namespace

// PETS_ROUNDS=1000 plays as many.
TEST_F(Match2Test, AnyRoundEndsOnceAndIsPaidOnce) {
  const char* wish = std::getenv("PETS_ROUNDS");
  // Without the variable 24 rounds are played. Text that is no number gives 0 rounds, and then the
  // check for at least one win fails.
  const int rounds = wish ? std::atoi(wish) : 24;
  int won = 0;
  for (int round = 0; round < rounds && !HasFailure(); ++round) {
    SCOPED_TRACE("round " + std::to_string(round));
    // A seed for each round makes its draws independent of how many the earlier rounds took. Round
    // 30 plays level 0 again, but with seed 30.
    Random::Seed(static_cast<std::uint64_t>(round));
    const int level = round % 30, money = Money();
    Game().SpawnSpecificLevel(level);
    // Cleared after the level has spawned, so that the counts below belong to this round's play
    // and end.
    sent.clear();
    PlayRound();
    // Two rounds of three take the second chance if they run out of moves; rounds 0, 3, 6 and so
    // on decline it.
    if (Shows(Game().outOfMovesScreen) && round % 3 != 0) {
      Game().OnWatchAdClicked();
      EXPECT_EQ(Board().turnsLeft, LevelManager::EXTRA_TURNS);
      PlayRound();
    } else if (Shows(Game().outOfMovesScreen)) {
      Game().ShowEndScreen();
      // Ending twice must neither pay nor report twice: the checks below still expect one
      // session_time_lost and 5 coins.
      Game().ShowEndScreen();  // a second finger
    }
    const bool isWon = Shows(Game().winScreen);
    won += isWon;
    // A bool adds 0 or 1: level 7 becomes 8 when won and stays 7 when lost.
    EXPECT_EQ(Game().currentLevel, level + isWon);
    const char* number = isWon ? "End Screens/Win/Panel/Stars/Number" : "End Screens/Lose/Panel/Level";
    // The screens count from 1 and name the level just played, so level 7 shows "LEVEL 8" even
    // when currentLevel has already moved on to 8.
    EXPECT_EQ(play.Find(number)->Get<Text>()->text, engine::Format("LEVEL {0}", level + 1));
    // Reading a name that was never sent gives 0, so these lines also prove that the events of the
    // other outcome were not sent.
    EXPECT_EQ(sent["session_time_won"], isWon);
    EXPECT_EQ(sent["gold_gained_per_level"], isWon);
    EXPECT_EQ(sent["session_time_lost"], !isWon);
    EXPECT_EQ(Money() - money, isWon ? 0 : 5);  // a won round's coins wait at home
  }
  // Without a single win the checks for won rounds above would never have been put to use.
  EXPECT_GT(won, 0);
  RecordProperty("won", won);
}

TEST_F(Match2Test, ALevelStaysTheSameUntilItIsWon) {
  Game().SpawnSpecificLevel(4);
  // Goals, names and turns are copied before the first tap, as the round and the restart change
  // what they were read from.
  const auto goals = Board().Goals();
  const auto names = LevelGenerator::instance->levelData->levelConfig.availableTilesNames;
  const int turns = Board().turnsLeft;
  play.Wait(1);
  PlayRound();
  if (Shows(Game().outOfMovesScreen)) Game().ShowEndScreen();
  Game().RestartLevel();
  // Random taps may win the round. Then currentLevel is 5 and there is nothing to compare.
  if (Game().currentLevel == 4) {
    EXPECT_EQ(Board().Goals(), goals);
    EXPECT_EQ(Board().turnsLeft, turns);
    EXPECT_EQ(LevelGenerator::instance->levelData->levelConfig.availableTilesNames, names);
  }
  // A food that the table no longer knows: another level in its place.
  LevelGenerator::instance->levelData->levelConfig.availableTilesNames.at(0) = "Item99";
  Game().RestartLevel();
  EXPECT_NE(LevelGenerator::instance->levelData->levelConfig.availableTilesNames.at(0), "Item99");
  ExpectWholeBoard();
}

TEST_F(Match2Test, TheTableGoesOnForEver) {
  const LevelGenerator& levels = *LevelGenerator::instance;
  const int count = static_cast<int>(levels.levelParams.size());
  // Beyond the end the last 12 rows repeat. With 40 rows, index 39 stays 39, 40 goes back to 28,
  // 51 reaches 39 again and 52 starts over at 28.
  EXPECT_EQ(levels.GetLevelParamIndex(count - 1), count - 1);
  EXPECT_EQ(levels.GetLevelParamIndex(count), count - 12);
  EXPECT_EQ(levels.GetLevelParamIndex(count + 11), count - 1);
  EXPECT_EQ(levels.GetLevelParamIndex(count + 12), count - 12);
  EXPECT_EQ(levels.FindLayoutIndex(0, 1, 4), 1);  // the second easy level takes the second board
  EXPECT_EQ(levels.FindLayoutIndex(0, 7, 4), 0);  // the fifth starts over
}

TEST_F(Match2Test, AWonRoundPaysByDifficultyAndTurns) {
  const auto pays = [](int level, Difficulty difficulty, int turns) {
    // The reward is worked out from these few fields alone, so no round has to be played.
    LevelManager::RewardData reward{.turnsLeft = turns, .currentLevel = level, .levelParams = {.difficulty = difficulty}};
    reward.CalculateReward();
    return reward.reward;
  };
  const float modifier = GameSettings::GetMatch2RewardModifier();
  // The cast cuts off the fraction: 39 coins at a modifier of 1.5 would give 58.
  const auto modified = [&](float coins) { return static_cast<int>(coins * modifier); };
  EXPECT_EQ(pays(12, Difficulty::Medium, 5), modified(28));
  EXPECT_EQ(pays(12, Difficulty::Easy, 0), modified(14));
  EXPECT_EQ(pays(8, Difficulty::Hard, 4), modified(39));
  EXPECT_EQ(pays(0, Difficulty::Easy, 9), modified(25));
  EXPECT_EQ(pays(3, Difficulty::Easy, 9), modified(50));
  // Here the modifier is left out of the expectation: the result must be 100 whatever the modifier
  // is.
  EXPECT_EQ(pays(99, Difficulty::Hard, 9), 100);
}

// What the round before has left behind: no frame, a dog that can't be touched, a hand that points at nothing.
TEST_F(Match2Test, EveryRoundBeginsWithEverythingInItsPlace) {
  Game().CheckGameStatus(3, {}, 0);
  ASSERT_TRUE(play.WaitUntil([&] { return Shows(Game().winScreen); }, 8));
  play.Wait(4.5f);
  // The reference is kept across the change of level, so the same frame has to fade out and come
  // back.
  const engine::Group& hud = *play.Find("HUD/Frame")->Get<engine::Group>();
  EXPECT_EQ(hud.alpha, 0) << "the stars lie over the old goals";
  play.Tap("End Screens/Win/Panel/Next");
  ASSERT_TRUE(play.WaitUntil([&] { return !Shows(Game().winScreen); }, 8));
  EXPECT_TRUE(play.WaitUntil([&] { return hud.alpha == 1; }, 1));
  EXPECT_TRUE(Shows(Game().boardFrame));
  Object& hand = *Match2::HintController::instance->handObject;
  // The hand must be seen before the restart, or its absence afterwards would prove nothing.
  ASSERT_TRUE(play.WaitUntil([&] { return hand.IsActive(); }, 8));

  play.Tap("HUD/Frame/Pause");
  play.Wait(1);
  play.Tap("End Screens/Pause/Panel/Again");
  play.Wait(0.5f);
  EXPECT_FALSE(hand.IsActive());
  play.Tap("Picnic/Place/Dog/Touch");
  EXPECT_TRUE(Dog().gameAreaPetSkeleton->IsAnimationPlaying(0, PetController::ON_CLICK_ANIM));
}

TEST_F(Match2Test, WhoDoesOnlyWhatTheHandShowsWinsTheFirstLevels) {
  const auto& hints = *Match2::HintController::instance;
  for (int level = 0; level < LevelManager::LEVELS_WITH_LESSON; ++level) {
    Game().SpawnSpecificLevel(level);
    Time::SetScale(5);
    for (int frame = 0; frame < 4000 && !HasEnded(); ++frame) {
      play.Frames(1);
      // The hand stands beside its target by handOffset, so the offset is taken away before the
      // place is turned into screen coordinates. A hand at (2.3, 0.6) with an offset of (0.3,
      // -0.4) points at (2, 1).
      if (hints.handObject->IsActive() && Board().inputAllowed)
        play.TapAt(Vec2(engine::Camera::Main()->WorldToScreen(hints.handObject->Position() - Vec3(hints.handOffset, 0))));
    }
    Time::SetScale(1);
    EXPECT_TRUE(Shows(Game().winScreen)) << "level " << level;
  }
}

// Draws a board, plays it, and reads it back from the file.
TEST_F(Match2Test, ADrawnBoardIsPlayedAndSavedAsItWasDrawn) {
  auto& creator = LevelGenerator::instance->object().Add<Match2::LayoutCreator>();
  // Resize takes the width first, while cells are reached by row first: rows[2].cells[3] is the
  // last cell of four columns and three rows, the "V" in the text below.
  creator.Resize(4, 3);
  creator.rows[0].cells[1] = Match2::GridTileType::emptyTop;
  creator.rows[2].cells[3] = Match2::GridTileType::bombV;
  const std::vector<std::string> drawn = {"o.oo", "oooo", "oooV"};
  EXPECT_EQ(creator.TileLines(), drawn);

  auto& board = Object::Create("Drawn").Add<Match2::LevelLayout>();
  board.tileLines = drawn;
  Game().levelLayout = board, Game().overrideLayout = true;
  Game().RestartLevel();
  EXPECT_EQ(Board().Width(), 4);
  EXPECT_EQ(Board().GetCurrentPowerups().size(), 1u);

  // The creator is emptied first, so what is saved comes from the copied layout and not from the
  // drawing above.
  creator.ResetValues();
  creator.layoutToCopy = board;
  creator.CopyLayout();
  creator.appendDimensionsToName = true;
  const auto file = creator.SaveAsPrefab();
  // The name gives lines before columns, the other way round than Resize(4, 3).
  EXPECT_EQ(file.filename(), "Layout(3x4).json");
  const engine::Json saved = engine::ParseJson(engine::Files::Read(file).value_or(""));
  EXPECT_EQ(saved["components"]["Match2::LevelLayout"]["tileLines"], engine::Json(drawn));
}

TEST_F(Match2Test, ADogThatIsTappedWhileItSwallowsGoesBackToItsPlace) {
  const auto food = Board().goals.front().thumbnail;
  for (int i = 0; i < 2; ++i) Dog().SpawnFoodToBowl(Vec3(0), {food}, PetController::MOST_ITEMS_OF_A_FOOD);
  const auto isPlaying = [&](const char* name) { return Dog().gameAreaPetSkeleton->IsAnimationPlaying(0, name); };
  // The tap has to land in the middle of the meal, so the test waits for this very animation
  // before it goes on.
  ASSERT_TRUE(play.WaitUntil([&] { return isPlaying("adult00minigameEatThird"); }, 15));
  play.Tap("Picnic/Eating Place/Dog/Touch");
  ASSERT_TRUE(isPlaying(PetController::ON_CLICK_ANIM));
  play.Wait(3);
  EXPECT_EQ(Dog().gameAreaPetSkeleton->object().Parent(), Dog().petDefaultContainer.get());
}

// Next, then a tap on the gift that lands just then: one gift, one new level.
TEST_F(Match2Test, NobodyLeavesWithoutTheGiftOrWithTwo) {
  const auto gifts = [] { return GiftStatus::GetGiftGainedCount(GiftBoxProgressHandler::instance->GetRoomsEnum()); };
  const int before = gifts();
  Game().CheckGameStatus(3, {}, 0);
  ASSERT_TRUE(play.WaitUntil([&] { return Shows(Game().winScreen); }, 8));
  play.Wait(2.2f);
  play.Tap("End Screens/Win/Panel/Next");
  // For two seconds both buttons are tapped in turn, the gift as soon as it is there. However many
  // taps arrive, the count of gifts and the level may each rise by one.
  for (int i = 0; i < 20; ++i) {
    play.Wait(0.1f);
    if (play.Find("End Screens/Win/Panel/Gift")->IsActiveInHierarchy()) play.Tap("End Screens/Win/Panel/Gift");
    play.Tap("End Screens/Win/Panel/Next");
  }
  ASSERT_TRUE(play.WaitUntil([&] { return !Shows(Game().winScreen); }, 8));
  EXPECT_EQ(gifts(), before + 1);
  EXPECT_EQ(Game().currentLevel, 1);
  EXPECT_TRUE(Game().gameInputAllowed);
}

TEST_F(Match2Test, TheHandShowsWhatBreaksIce) {
  constexpr int kFirstIce = 3;
  // Marks ice as not yet learnt, so that the level gives its lesson.
  SavedStats::SetStat(Level::ICE_LEARNT, 0);
  const auto ice = [] {
    const auto& tiles = Board().CurrentTiles();
    return std::count_if(tiles.begin(), tiles.end(), [](auto& tile) { return tile->isSpread; });
  };
  const auto& hints = *Match2::HintController::instance;
  // Waits for the hand, taps where it points and expects less ice two frames later. It serves for
  // the lesson and again for the hint after a tap on ice.
  const auto followTheHand = [&] {
    ASSERT_TRUE(play.WaitUntil([&] { return hints.handObject->IsActive(); }, 5));
    const auto before = ice();
    play.TapAt(Vec2(engine::Camera::Main()->WorldToScreen(hints.handObject->Position() - Vec3(hints.handOffset, 0))));
    play.Frames(2);
    EXPECT_LT(ice(), before);
  };
  Game().SpawnSpecificLevel(kFirstIce);
  followTheHand();
  play.Wait(2);
  EXPECT_FALSE(hints.handObject->IsActive());
  const auto& tiles = Board().CurrentTiles();
  // Needs some ice to be left after the first tap, because the result is used without comparing it
  // to end().
  const auto frozen = std::find_if(tiles.begin(), tiles.end(), [](auto& tile) { return tile->isSpread; });
  play.TapAt(Vec2(engine::Camera::Main()->WorldToScreen((*frozen)->object().Position())));
  followTheHand();  // who taps on ice wants to know
}
