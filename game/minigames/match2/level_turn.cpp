// A turn of the board: what a tap clears.

#include "game/core/save/saved_stats.h"
#include "game/core/sound/haptic_feedback_controller.h"
#include "game/core/sound/sounds_controller.h"
#include "game/core/view/camera_shake.h"
#include "game/minigames/match2/level.h"
#include "game/minigames/match2/level_manager.h"
#include "game/minigames/match2/pet_controller.h"

namespace Match2 {

namespace {
// A tap gathers the group of equal tiles around it, the ice that touches them and whatever the
// power-ups among them reach, and then clears it in one go. The group grows in adjacentTiles_ and
// the ice in spreadClearTiles_, and the sounds, the dog's food, the shake and the bursts read
// these lists. They therefore have to be complete before the clearing starts. The turn is paid for
// at once, and the refill follows when the pause for the bursts is over.
bool Contains(const Tiles& list, const Tile& tile) {
  return std::any_of(list.begin(), list.end(), [&](auto& one) { return one.get() == &tile; });
}
void Remove(Tiles& list, const Tile& tile) {
  std::erase_if(list, [&](auto& one) { return one.get() == &tile; });
}
}  // namespace

// While input is blocked the tap is kept for later, and a newer one takes its place. Ice and a
// plain tile without an equal neighbour refuse, which costs no turn.
void Level::Tap(Tile& tile) {
  if (!inputAllowed) tapped_ = tile;
  else if (tile.isSpread) tile.Refuse(), ExplainIce();
  else if (!DestroySameAdjacentTiles(tile)) tile.Refuse();
}
void Level::TakeWaitingTap() {
  // The kept tap is taken out first, so it counts once at the most. The tile may have been cleared
  // since it was touched, and then the tap is dropped.
  const Ref<Tile> tile = std::exchange(tapped_, nullptr);
  if (tile && manager_->gameInputAllowed && Contains(currentTiles_, *tile)) Tap(*tile);
}

bool Level::DestroySameAdjacentTiles(Tile& tile) {
  tilesToSpawn_.clear();
  spreadClearTiles_.clear();
  powerupsHit_.clear();
  adjacentTiles_ = {&tile};
  ResetTilesMarks();
  FindAdjacentTilesRecursive(tile);
  // The cell and the size are noted now: the tapped tile will be gone when a power-up is placed
  // there, and LookForPowerups goes on to add tiles that are not part of the group.
  tappedCell_ = {tile.lineIndex, tile.columnIndex};
  tappedCount_ = static_cast<int>(adjacentTiles_.size());
  if (tappedCount_ == 1 && !tile.IsPowerup()) return false;

  ClearTutorialHints(false, 0);
  hintTimer_ = 0;
  PlayTilePopSound(tile);
  // The search looks for ice around the tiles it adds, not around the one it starts from.
  FindSpreadTiles(tile);
  if (!spreadClearTiles_.empty()) {
    explainsIce_ = false;
    SavedStats::SetStat(ICE_LEARNT, 1);
    Tweens::Call(*this, ICE_CRACKS_FOR, [] {
      if (auto* sounds = Sounds::SoundsController::instance.get()) sounds->PlayRandom("VQ-match2-ice-break");
    });
  }
  LookForPowerups();
  SpawnBowlFood(tile);

  const Vec2 range = delayRangeAfterDestroy;
  // The pause is 0.03 seconds per tile within the range, so 10 tiles ask for 0.3; once a power-up
  // has fired it is the longest.
  const float pause = powerupsHit_.empty() ? Clamp(static_cast<float>(adjacentTiles_.size()) * 0.03f, range.x, range.y) : range.y;
  // Starting below zero puts the pause in front of the time counted from the block.
  passedTimeSinceInputBlock_ = -pause;
  inputAllowed = false;
  refilling_ = true;
  Shake(pause);
  DestroyAdjacentTiles(pause);
  UpdateGoalList();
  --turnsLeft;
  ShowTurns();
  Tweens::Call(*this, pause, [this] { DelayedTileRespawn(); });
  return true;
}

// --- groups ---------------------------------------------------------------------------------------

void Level::FindAdjacentTilesRecursive(const Tile& tile) {
  // A power-up has no group. The check against adjacentTiles_ is what ends the recursion, since
  // neighbours would otherwise find each other again and again; the marks are for
  // CountPossibleTurns.
  if (tile.IsPowerup()) return;
  for (const auto& other : currentTiles_) {
    if (other->type != tile.type || !other->IsNormal() || !other->IsNeighbour(tile) || Contains(adjacentTiles_, *other)) continue;
    other->marked = true;
    adjacentTiles_.push_back(other);
    FindSpreadTiles(*other);
    FindAdjacentTilesRecursive(*other);
  }
}

// Ice breaks wherever it touches what is cleared.
void Level::FindSpreadTiles(const Tile& tile) {
  if (tile.IsPowerup()) return;
  for (const auto& ice : spreadTiles_)
    if (ice->IsNeighbour(tile) && !Contains(spreadClearTiles_, *ice)) spreadClearTiles_.push_back(ice);
}

// --- power-ups ------------------------------------------------------------------------------------

// One power-up fires another, until none is left that has not fired.
void Level::LookForPowerups() {
  bool again = true;
  while (std::exchange(again, false)) {
    // New hits are gathered in a list of their own, because adjacentTiles_ must not grow while the
    // loop runs over it. A bomb that reaches a rocket adds it here, and the next pass fires it.
    additionalAdjacent_.clear();
    for (const auto& tile : adjacentTiles_) {
      if (!tile->IsPowerup() || Contains(powerupsHit_, *tile)) continue;
      tile->destroyedByPowerup = tile->powerupType;
      powerupsHit_.push_back(tile);
      PlayTilePopSound(*tile);
      ExecutePowerup(*tile);
    }
    adjacentTiles_.insert(adjacentTiles_.end(), additionalAdjacent_.begin(), additionalAdjacent_.end());
    again = std::any_of(additionalAdjacent_.begin(), additionalAdjacent_.end(), [](auto& tile) { return tile->IsPowerup(); });
  }
}

// A bomb takes the 3 by 3 cells around it, and the cells beyond the edge find no tile: in a corner
// four are left. Its own cell is in the list already and is passed over.
void Level::ExecutePowerup(const Tile& powerup) {
  const PowerupType type = powerup.powerupType;
  const int line = powerup.lineIndex, column = powerup.columnIndex;
  if (type == PowerupType::HorizontalLine) {
    for (int i = 0; i < Width(); ++i) AddTileHitByPowerup(line, i, type);
  } else if (type == PowerupType::VerticalLine) {
    for (int i = 0; i < Height(); ++i) AddTileHitByPowerup(i, column, type);
  } else if (type == PowerupType::Bomb) {
    for (int l = line - 1; l <= line + 1; ++l)
      for (int c = column - 1; c <= column + 1; ++c) AddTileHitByPowerup(l, c, type);
  }
  if (type != PowerupType::None) HapticFeedbackController::Pulse(HapticDuration::Heavy);
}

void Level::AddTileHitByPowerup(int line, int column, PowerupType by) {
  Tile* tile = FindTileByIndex(line, column);
  // A tile enters one list once, however many power-ups reach it; this also keeps two of them from
  // firing each other without end.
  if (!tile || Contains(adjacentTiles_, *tile) || Contains(additionalAdjacent_, *tile) || Contains(spreadClearTiles_, *tile)) return;
  tile->destroyedByPowerup = by;
  (tile->isSpread ? spreadClearTiles_ : additionalAdjacent_).emplace_back(tile);
}

// --- what one sees and hears ----------------------------------------------------------------------

void Level::PlayTilePopSound(const Tile& tile) {
  auto* sounds = Sounds::SoundsController::instance.get();
  if (!sounds) return;
  if (!tile.IsPowerup()) sounds->PlayRandom("VQ-match2-tile-pop");
  else sounds->PlayOneShot(tile.powerupType == PowerupType::Bomb ? "VQ-match2-bomb" : "VQ-match2-firework");
}

// The dog gets one picture of each food that was cleared.
void Level::SpawnBowlFood(const Tile& tapped) {
  std::vector<Asset<Sprite>> pictures;
  std::vector<TileType> seen;
  // Pictures are one per type, but the count takes in the plain tiles together: four of one food
  // and two of another give two pictures and a count of 6.
  int count = 0;
  for (const auto& tile : adjacentTiles_) {
    if (!tile->IsNormal()) continue;
    ++count;
    if (std::find(seen.begin(), seen.end(), tile->type) != seen.end()) continue;
    seen.push_back(tile->type);
    pictures.push_back(tile->GetSprite());
  }
  if (PetController::instance) PetController::instance->SpawnFoodToBowl(tapped.object().Position(), pictures, count);
}

void Level::Shake(float seconds) {
  if (!manager_ || !CameraShake::instance) return;
  const float count = static_cast<float>(adjacentTiles_.size());
  const Vec2 range = manager_->shakeMagnitudeRange;
  manager_->FlapEars(static_cast<int>(adjacentTiles_.size()));
  // With the manager's preset values 10 tiles shake by 0.06, and the upper limit of 0.12 is
  // reached at 25.
  CameraShake::instance->Shake(seconds, Clamp(manager_->cameraShakeMagnitude + manager_->shakeMultByTileCount * count, range.x, range.y));
}

// They burst one after the other, as they were found, until the others fall.
void Level::DestroyAdjacentTiles(float seconds) {
  // The tapped tile is in the list, so there is no division by zero. Ten tiles in 0.3 seconds
  // start at 0, 0.03 and so on up to 0.27, the last one just before the fall.
  const float step = seconds / static_cast<float>(adjacentTiles_.size());
  float after = 0;
  for (const auto& tile : adjacentTiles_) {
    const int column = tile->columnIndex;
    auto entry = std::find_if(tilesToSpawn_.begin(), tilesToSpawn_.end(), [&](auto& one) { return one.first == column; });
    if (entry == tilesToSpawn_.end()) entry = tilesToSpawn_.insert(entry, {column, 0});
    // One entry per column counts the tiles that SpawnNewTiles has to replace there.
    ++entry->second;
    // The tile leaves the board's list at once, though its burst may come later.
    Remove(currentTiles_, *tile);
    tile->Destroy(std::exchange(after, after + step));
  }
  // Ice is taken off its tile and the tile stays on the board, so it leaves no gap and nothing is
  // ordered for its column.
  for (const auto& ice : spreadClearTiles_) {
    Remove(spreadTiles_, *ice);
    ice->RemoveSpread();
  }
}

}  // namespace Match2
