#pragma once
// Level: the board of Match2. A tap clears the group of touching foods of one kind, or fires a power-up, and costs a turn. What is left
// falls, new foods come from above, ice grows when none was broken, a large group earns a power-up, and a board without a move is mixed.
// After each turn the level manager hears how things stand and decides.
//
// Line 0 is the top one, column 0 the left one. Every cell of the layout holds a tile, holes too; new tiles wait in lines below 0. All
// searches walk `currentTiles` in the order in which tiles came, since that order decides hints and what the dog gets to eat.
//
//   level.cpp          building a board, goals, looking tiles up
//   level_turn.cpp     a turn: groups, power-ups, what is cleared
//   level_refill.cpp   what comes after: falling, new tiles, power-ups won, ice, mixing
//   level_hints.cpp    showing a move to a player who waits

#include <map>

#include "game/minigames/match2/tile.h"

class GoalUIContainer;

namespace Match2 {

class LevelManager;
using Tiles = std::vector<Ref<Tile>>;

struct Goal {
  Asset<Sprite> thumbnail;
  TileType tileType = TileType::Item1;
  int requiredAmount = 0;
};

// Keeps the order in which kinds came.
using GoalCounts = std::vector<std::pair<TileType, int>>;

class Level : public Component {
 public:
  static constexpr int TILE_COUNT_FOR_POWERUP = 6;
  static constexpr float ICE_CRACKS_FOR = 0.15f;                  // seconds, before it breaks
  static constexpr const char* ICE_LEARNT = "match2_ice_learnt";  // a stat: the player has broken some

  Vec2 delayRangeAfterDestroy{0.1f, 0.35f};  // seconds between a clear and the fall
  std::vector<TemplateName> availablePowerups;
  TemplateName spreadTileMask, spreadBreakParticles, backgroundTile;  // ice, its pieces; what lies behind each cell
  float distanceBetweenTiles = 1.2f;
  Vec2 topCornerPos{0, 0};
  float inputBlockDuration = 0.45f, animationDuration = 0.3f;  // seconds; the block must outlast the fall and the refill after it
  int spreadIncrease = 1;
  FIELDS(delayRangeAfterDestroy, availablePowerups, spreadTileMask, spreadBreakParticles, NEEDED(backgroundTile), distanceBetweenTiles,
         topCornerPos, inputBlockDuration, animationDuration, spreadIncrease)

  std::vector<Tiles> tilesLines;  // the layout: what stands where, as examples
  Tiles availableTiles;           // examples of the foods of this level
  std::vector<Goal> goals;
  int turnsLeft = 0;
  bool inputAllowed = true;

  void OnCreated() override;
  void OnFrame() override;

  // --- called by generator and manager ------------------------------------------------------------
  void SetInitialParams(int turns, Tiles kinds, std::vector<Tiles> lines, std::vector<Goal> wanted);
  void InitializeLevel(Ref<Text> turnsText, Ref<Text> possibleText, Object& tilesRoot, Object& backgroundRoot, const Tiles& keptPowerups);
  void EnableTutorial() { isTutorial_ = true; }
  void IncreaseTurnsLeft(int value);
  void EnableGoals();
  void ReshuffleBoard(bool reshufleSpread);
  void PopulateSpreadTiles();
  Routine TileDestroySequence(float duration);
  Tiles GetCurrentPowerups() const;
  Asset<Sprite> GetGoalSprite(TileType type) const;
  float GetBackgroundTileSize() const { return distanceBetweenTiles; }
  // After a loss without moves: there is one again, whatever it takes.
  void MakePlayable();

  // --- called by tiles and hints --------------------------------------------------------------------
  void Tap(Tile& tile);                       // while foods fall it waits, and the latest counts
  bool DestroySameAdjacentTiles(Tile& tile);  // false: that is no move
  const Tile& GetDifferentTile() const { return *Random::Pick(availableTiles); }
  void EnableHints(bool showClickHand);
  void EndHints() { ClearTutorialHints(false, 0); }

  int CountPossibleTurns();
  const Tiles& CurrentTiles() const { return currentTiles_; }
  const GoalCounts& Goals() const { return goalsList_; }
  int Width() const { return tilesLines.empty() ? 0 : static_cast<int>(tilesLines.front().size()); }
  int Height() const { return static_cast<int>(tilesLines.size()); }
  bool IsResting() const { return !refilling_; }  // nothing is due to fall

 private:
  struct Cell {
    int line, column;
  };
  enum Exclude { kNothing = 0, kPowerups = 1, kSpread = 2 };

  // building and looking up
  Tile& MakeTile(const Tile& example, Object& parent, int column, int line);
  Tile* MakePowerup(PowerupType type, Cell cell);
  void PrepareLine(int line);
  void PrepareGoals();
  void UpdateUserInterface();
  void ShowTurns();
  Tile* FindTileByIndex(int line, int column, int exclude = kNothing) const;
  Tiles GetNeighbourTiles(const Tile* tile, int exclude) const;
  void ResetTilesMarks();

  // a turn
  void TakeWaitingTap();
  void FindAdjacentTilesRecursive(const Tile& tile);
  void FindSpreadTiles(const Tile& tile);
  void LookForPowerups();
  void ExecutePowerup(const Tile& powerup);
  void AddTileHitByPowerup(int line, int column, PowerupType by);
  void PlayTilePopSound(const Tile& tile);
  void SpawnBowlFood(const Tile& tapped);
  void Shake(float seconds);
  void DestroyAdjacentTiles(float seconds);
  void UpdateGoalList();

  // after it
  void DelayedTileRespawn();
  void SpawnNewTiles();
  int FindEmptyTilesFromTop(int column) const;
  void RearrangeCurrentTiles();
  void PerformTileDrop(Tile& tile);
  void UpdateTiles();
  void CheckComboReward();
  void CheckForPowerupReward();
  void SpawnPowerup(Cell wanted, PowerupType type);
  Tile* FindAvailableSpaceFromPos(Cell start) const;
  bool NonSpreadAdjacentLeft() const;
  void Retype(bool spreadToo);
  void ReportStatus();

  // hints
  struct Moves;
  void AdvanceHints();
  void ExplainIce();
  Moves FindMoves();
  bool IsBesideIce(const Tile& tile) const;
  int ChooseMove(const Moves& moves);
  void ShowHints(bool showClickHand);
  void ClearTutorialHints(bool tweenFadeOut, float delay);
  void PulsateTile(Tile& tile);

  Ref<LevelManager> manager_;
  Ref<Text> turnsLeftText_, possibleTurnsText_;
  Ref<Object> tilesParent_, backgroundTilesParent_;
  std::vector<Ref<GoalUIContainer>> goalUIContainers_;

  Tiles currentTiles_, spreadTiles_;
  Ref<Tile> tapped_;                               // while others fell
  Tiles spreadClearTiles_;                         // whose ice breaks in this turn
  Tiles adjacentTiles_;                            // cleared in this turn; also what a group search gathers
  Tiles powerupsHit_;                              // fired in this turn
  Tiles additionalAdjacent_;                       // hit by the power-ups of one pass
  std::vector<std::pair<int, int>> tilesToSpawn_;  // column and how many were cleared there
  GoalCounts goalsList_;                           // what is still to clear; may go below 0
  Cell tappedCell_{0, 0};
  int tappedCount_ = 0, powerupsCreated_ = 0;
  bool refilling_ = false;
  float passedTimeSinceInputBlock_ = 0;  // negative during the pause before the fall

  float hintTimer_ = 0;
  bool showingHint_ = false, firstHintShown_ = false, isTutorial_ = false, firstPowerupShown_ = false;
  bool explainsIce_ = false;  // to somebody who sees ice for the first time, or taps on it
};

}  // namespace Match2
