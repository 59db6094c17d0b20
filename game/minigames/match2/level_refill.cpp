// What follows a turn: tiles fall and come, power-ups are won, ice grows, a board without a move is mixed.

#include "game/core/sound/sounds_controller.h"
#include "game/minigames/match2/level.h"
#include "game/minigames/match2/level_manager.h"

namespace Match2 {

// After a tap the board is made whole again in two steps: the tiles that remain fall, and after
// animationDuration new ones drop in from above. A fall changes lineIndex first, and UpdateTiles
// then moves the pictures to match. Turns won by a combo are added before the status goes out, so
// that the manager judges the turn with them counted. The second step works from what the tap left
// in tilesToSpawn_, tappedCell_, tappedCount_ and spreadClearTiles_, and ends by mixing a board
// that has no move.
void Level::DelayedTileRespawn() {
  RearrangeCurrentTiles();
  UpdateTiles();
  CheckComboReward();
  ReportStatus();
  Tweens::Call(*this, animationDuration, [this] { SpawnNewTiles(); });
}

void Level::ReportStatus() {
  if (manager_) manager_->CheckGameStatus(turnsLeft, goalsList_, powerupsCreated_);
}

// --- falling --------------------------------------------------------------------------------------

// From the bottom up, so that every tile falls onto tiles that lie already.
void Level::RearrangeCurrentTiles() {
  for (int line = Height() - 2; line >= -Height(); --line)
    for (const auto& tile : currentTiles_)
      if (!tile->IsEmpty() && tile->lineIndex == line) PerformTileDrop(*tile);
}

void Level::PerformTileDrop(Tile& tile) {
  // Anything but a TopEmpty tile in the cell below stops the fall; TopEmpty cells are fallen
  // through.
  const auto isHeld = [&] {
    return std::any_of(currentTiles_.begin(), currentTiles_.end(), [&](auto& other) {
      return other->type != TileType::TopEmpty && other->lineIndex == tile.lineIndex + 1 && other->columnIndex == tile.columnIndex;
    });
  };
  while (tile.lineIndex < Height() - 1 && !isHeld()) ++tile.lineIndex;
}

void Level::UpdateTiles() {
  for (const auto& tile : currentTiles_) {
    tile->UpdatePos(distanceBetweenTiles, topCornerPos, animationDuration);
    tile->UpdateScale();
  }
}

// --- new tiles ------------------------------------------------------------------------------------

void Level::SpawnNewTiles() {
  auto* sounds = Sounds::SoundsController::instance.get();
  if (sounds && manager_) sounds->PlayRandom("VQ-match2-tile-drop", false, manager_->effectsAudioSource.get(), 1, false);
  for (const auto& [column, count] : tilesToSpawn_) {
    // New tiles are stacked upwards from the first cell that is not TopEmpty. With no such gap and
    // three tiles cleared, they start on lines -1, -2 and -3 and then fall to 2, 1 and 0 if those
    // were the cells set free.
    const int first = FindEmptyTilesFromTop(column);
    for (int i = 1; i <= count; ++i) MakeTile(*Random::Pick(availableTiles), tilesParent_->Child(0), column, first - i);
  }
  RearrangeCurrentTiles();
  UpdateTiles();
  refilling_ = false;
  CheckForPowerupReward();
  // The ice has to grow before the moves are counted: it can take the last pair away, and the
  // count's search puts ice into spreadClearTiles_, which would keep it from growing.
  PopulateSpreadTiles();
  if (CountPossibleTurns() == 0) ReshuffleBoard(false);
}

int Level::FindEmptyTilesFromTop(int column) const {
  int count = 0;
  const auto isHole = [&](auto& tile) {
    return tile->type == TileType::TopEmpty && tile->lineIndex == count && tile->columnIndex == column;
  };
  while (std::any_of(currentTiles_.begin(), currentTiles_.end(), isHole)) ++count;
  return count;
}

// --- power-ups ------------------------------------------------------------------------------------

// Power-ups that fire each other give turns back.
void Level::CheckComboReward() {
  // Whole pairs count: two or three power-ups fired in one turn give one turn back, four give two,
  // a single one gives none.
  const int moves = static_cast<int>(powerupsHit_.size()) / 2;
  if (moves < 1) return;
  turnsLeft += moves;
  if (manager_) manager_->RewardForCombo(moves);
  ShowTurns();
}

void Level::CheckForPowerupReward() {
  // tappedCount_ is the size of the tapped group alone; tiles that power-ups cleared on top of it
  // do not help to win a new one.
  if (tappedCount_ < TILE_COUNT_FOR_POWERUP || isTutorial_) return;
  SpawnPowerup(tappedCell_, PowerupType::None);
  ++powerupsCreated_;
}

// In the wanted cell, or beside it, or wherever a plain tile is that can give way. None: any power-up.
void Level::SpawnPowerup(Cell wanted, PowerupType type) {
  Tile* place = FindTileByIndex(wanted.line, wanted.column);
  if (!place || !place->IsNormal()) {
    const Tiles neighbours = GetNeighbourTiles(place, kPowerups | kSpread);
    // The tapped cell may lie outside the board's range, so it is clamped before it becomes the
    // start of the search.
    place = neighbours.empty() ? FindAvailableSpaceFromPos({Clamp(wanted.line, 0, Height() - 1), Clamp(wanted.column, 0, Width() - 1)})
                               : Random::Pick(neighbours).get();
  }
  if (!place) return;
  wanted = {place->lineIndex, place->columnIndex};
  // The old tile leaves the list before the power-up is made, so that the cell does not hold two
  // tiles. Its object lives on until it has shrunk, without a collider, so that it catches no taps
  // meanwhile.
  std::erase_if(currentTiles_, [&](auto& one) { return one.get() == place; });
  Object& replaced = place->object();
  if (auto* area = place->Get<Collider>()) area->SetEnabled(false);
  Tweens::Scale(replaced, Vec3(0), 0.25f).SetEase(Ease::InOutQuad).OnComplete([&replaced] { replaced.Destroy(); });

  Tile* powerup = MakePowerup(type, wanted);
  if (!powerup) return;
  powerup->object().SetLocalScale(Vec3(0));
  Tweens::Scale(powerup->object(), powerup->GetInitialScale(), 0.25f).SetEase(Ease::InOutQuad);
}

Tile* Level::MakePowerup(PowerupType type, Cell cell) {
  const Tiles examples = manager_ ? manager_->PowerupExamples(availablePowerups) : Tiles{};
  if (examples.empty()) return nullptr;
  // For None a random example is chosen here and the loop below changes nothing; otherwise the
  // first example of the wanted type is taken, and null comes back if there is none.
  const Tile* example = type == PowerupType::None ? Random::Pick(examples).get() : nullptr;
  for (const auto& one : examples)
    if (!example && one->powerupType == type) example = one.get();
  return example ? &MakeTile(*example, tilesParent_->Child(0), cell.column, cell.line) : nullptr;
}

// Onwards from there, then back.
Tile* Level::FindAvailableSpaceFromPos(Cell start) const {
  const int width = Width(), first = start.line * width + start.column;
  for (int i = first; i < Height() * width; ++i)
    if (Tile* tile = FindTileByIndex(i / width, i % width, kPowerups | kSpread)) return tile;
  for (int i = first; i >= 0; --i)
    if (Tile* tile = FindTileByIndex(i / width, i % width, kPowerups | kSpread)) return tile;
  return nullptr;
}

// --- ice ------------------------------------------------------------------------------------------

void Level::PopulateSpreadTiles() {
  // Ice grows after a turn that broke none, and as long as some is left to grow from.
  if (!spreadClearTiles_.empty() || spreadTiles_.empty()) return;
  Sounds::SoundsController::PlayShot("VQ-match2-ice-spread");
  for (int i = 0; i < spreadIncrease; ++i) {
    // The candidates are a copy, so ice that has no plain neighbour can be struck out until a
    // piece is found that can spread. Ice made in one round can be the source in the next.
    Tiles candidates = spreadTiles_;
    while (!candidates.empty()) {
      const int pick = Random::Range(0, static_cast<int>(candidates.size()));
      const Tiles neighbours = GetNeighbourTiles(candidates[static_cast<std::size_t>(pick)].get(), kPowerups | kSpread);
      candidates.erase(candidates.begin() + pick);
      if (neighbours.empty()) continue;
      const Ref<Tile> frozen = Random::Pick(neighbours);
      frozen->ConvertToSpread(spreadTileMask);
      spreadTiles_.push_back(frozen);
      break;
    }
  }
}

// --- a board without a move -----------------------------------------------------------------------

int Level::CountPossibleTurns() {
  // A power-up is one move, and so is a group of two or more, whatever its size: groups of 4, 2
  // and 1 beside one power-up make 3. The marks keep a group from being counted again from its
  // other tiles. The search overwrites adjacentTiles_, so a turn's group must be used up before
  // this runs.
  int count = 0;
  ResetTilesMarks();
  for (const auto& tile : currentTiles_) {
    if (tile->IsPowerup()) ++count;
    if (!tile->IsNormal() || tile->marked) continue;
    tile->marked = true;
    adjacentTiles_ = {tile};
    FindAdjacentTilesRecursive(*tile);
    if (adjacentTiles_.size() > 1) ++count;
  }
  if (possibleTurnsText_) possibleTurnsText_->Set(Format("Possible turns: {0}", count));
  return count;
}

// Whether two plain tiles touch, so that mixing can make a pair.
bool Level::NonSpreadAdjacentLeft() const {
  return std::any_of(currentTiles_.begin(), currentTiles_.end(),
                     [&](auto& tile) { return tile->IsNormal() && !GetNeighbourTiles(tile.get(), kPowerups | kSpread).empty(); });
}

// Mixing moves nothing; tiles keep their cells and get other types.
void Level::Retype(bool spreadToo) {
  for (const auto& tile : currentTiles_)
    if (tile->IsNormal() || (spreadToo && tile->isSpread)) tile->ChangeType(GetDifferentTile());
}

void Level::ReshuffleBoard(bool reshufleSpread) {
  // Without two plain tiles side by side no new types could make a pair, and the loop below would
  // not end. The board then gives up its turns, and the manager hears of it as of a turn that used
  // up the last one.
  if (!NonSpreadAdjacentLeft()) {
    turnsLeft = 0;
    return ReportStatus();
  }
  Retype(reshufleSpread);
  while (CountPossibleTurns() == 0) Retype(false);
}

void Level::MakePlayable() {
  if (CountPossibleTurns() > 0) return;
  // The list is emptied before the ice is taken off, so the mixing that follows has the freed
  // cells to work with.
  for (const auto& ice : std::exchange(spreadTiles_, {})) ice->RemoveSpread();
  ReshuffleBoard(false);
}

// --- the end --------------------------------------------------------------------------------------

// Column by column the foods burst; the power-ups stay, they come along to the next level.
Routine Level::TileDestroySequence(float duration) {
  const auto bursts = [](const Tile& tile) { return !tile.IsEmpty() && !tile.IsPowerup(); };
  const auto count = std::count_if(currentTiles_.begin(), currentTiles_.end(), [&](auto& tile) { return bursts(*tile); });
  // The bursts share the duration evenly: 60 tiles in 1.2 seconds leave 0.02 seconds between them.
  // The lower bound of 1 avoids a division by zero on a board with nothing to burst.
  const float step = duration / static_cast<float>(std::max<std::ptrdiff_t>(count, 1));
  for (int column = 0; column < Width(); ++column) {
    if (auto* sounds = Sounds::SoundsController::instance.get()) sounds->PlayRandom("VQ-match2-tile-pop");
    for (int line = 0; line < Height(); ++line) {
      // The tile is looked up anew after each wait, so no position in the list has to stay valid
      // while the routine sleeps.
      Tile* tile = FindTileByIndex(line, column);
      if (!tile || !bursts(*tile)) continue;
      std::erase_if(currentTiles_, [&](auto& one) { return one.get() == tile; });
      tile->Destroy();
      co_await Seconds(step);
    }
  }
}

}  // namespace Match2
