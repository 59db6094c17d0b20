/*
 * Builds the board from example tiles, keeps the counts of goals and turns, and finds tiles for
 * the other parts of Level. SetInitialParams must come before InitializeLevel, which clones the
 * examples into currentTiles_ and fills in kept power-ups. From then on currentTiles_ is what the
 * searches walk, and goalsList_ holds what is left of each goal. OnFrame opens the board again
 * after a turn and passes on a tap that had to wait.
 */
#include "game/minigames/match2/level.h"

#include "game/core/save/saved_stats.h"
#include "game/minigames/match2/level_manager.h"
#include "game/minigames/scene/goal_ui_container.h"

namespace Match2 {

REGISTER_COMPONENT(Level).Operation("EnableHints", &Level::EnableHints);

void Level::OnCreated() { manager_ = LevelManager::instance; }

void Level::OnFrame() {
  // Long frames may bring the refill late; a tap before it would leave holes for good.
  if (passedTimeSinceInputBlock_ >= inputBlockDuration) inputAllowed = !refilling_;
  else passedTimeSinceInputBlock_ += Time::Delta();
  if (inputAllowed) TakeWaitingTap();
  AdvanceHints();
}

// --- building -------------------------------------------------------------------------------------

void Level::SetInitialParams(int turns, Tiles kinds, std::vector<Tiles> lines, std::vector<Goal> wanted) {
  turnsLeft = turns;
  availableTiles = std::move(kinds);
  tilesLines = std::move(lines);
  goals = std::move(wanted);
}

void Level::InitializeLevel(Ref<Text> turnsText, Ref<Text> possibleText, Object& tilesRoot, Object& backgroundRoot,
                            const Tiles& keptPowerups) {
  turnsLeftText_ = turnsText, possibleTurnsText_ = possibleText;
  tilesParent_ = tilesRoot, backgroundTilesParent_ = backgroundRoot;
  if (manager_) goalUIContainers_ = manager_->goalUiContainers;
  // Tiles come first: power-ups need cells to go to, and explainsIce_ below depends on the
  // spreadTiles_ gathered here.
  for (int line = 0; line < Height(); ++line) PrepareLine(line);
  PrepareGoals();
  ShowTurns();
  for (const auto& kept : keptPowerups)
    if (kept) SpawnPowerup({kept->lineIndex, kept->columnIndex}, kept->powerupType);
  ReshuffleBoard(true);
  explainsIce_ = !spreadTiles_.empty() && SavedStats::GetStat(ICE_LEARNT) == 0;
  // Group searches also gather their tiles in this list. Whatever is left in it would be counted
  // as cleared by the next line.
  adjacentTiles_.clear();
  UpdateGoalList();
  for (const auto& tile : currentTiles_) tile->Appear(0.04f * static_cast<float>(tile->lineIndex + tile->columnIndex));
}

void Level::PrepareLine(int line) {
  // Line objects that are already there are used again. Since they are found by index, lines must
  // be prepared from 0 upwards.
  if (tilesParent_->ChildCount() < line + 1) Object::Create(Format("Line {0}", line), tilesParent_.get());
  const Tiles& examples = tilesLines[static_cast<std::size_t>(line)];
  for (int column = 0; column < static_cast<int>(examples.size()); ++column) {
    const Tile& example = *examples[static_cast<std::size_t>(column)];
    Tile& tile = MakeTile(example, tilesParent_->Child(line), column, line);
    tile.object().SetName(Format("Tile {0}", column));
    if (tile.isSpread) spreadTiles_.emplace_back(tile);
    if (Object* background = engine::Templates::Make(backgroundTile, backgroundTilesParent_.get())) {
      background->SetName(Format("Background Tile [{0},{1}]", column, line));
      // MakeTile has placed the tile by now, so the background can take over its position. Holes
      // get one too, but hidden, so that they look empty.
      background->SetPosition(tile.object().Position());
      background->SetActive(!tile.IsEmpty());
    }
  }
}

Tile& Level::MakeTile(const Tile& example, Object& parent, int column, int line) {
  Tile& tile = *Object::Clone(example.object(), &parent).Get<Tile>();
  tile.PrepareTile(column, line, distanceBetweenTiles, topCornerPos);
  tile.UpdateScale();
  // Tiles are added at the end, which keeps the order of arrival that the searches go by.
  currentTiles_.emplace_back(tile);
  return tile;
}

// --- goals and turns ------------------------------------------------------------------------------

void Level::PrepareGoals() {
  goalsList_.clear();
  // A copy with the same indexes as goals: this one is counted down, while goals keeps the
  // required amounts and pictures.
  for (const Goal& goal : goals) goalsList_.emplace_back(goal.tileType, goal.requiredAmount);
  EnableGoals();
}

void Level::EnableGoals() {
  // With 2 goals and 4 containers, the last two are hidden.
  for (std::size_t i = goals.size(); i < goalUIContainers_.size(); ++i)
    if (goalUIContainers_[i]) goalUIContainers_[i]->object().SetActive(false);
  UpdateUserInterface();
}

void Level::UpdateUserInterface() {
  for (std::size_t i = 0; i < std::min(goals.size(), goalUIContainers_.size()); ++i) {
    GoalUIContainer* shown = goalUIContainers_[i].get();
    if (!shown) continue;
    // Not a test for 0 alone, since one large group can clear more than was asked for.
    if (goalsList_[i].second <= 0) {
      shown->GoalCompleted();
    } else {
      shown->SetThumbnailSprite(goals[i].thumbnail);
      shown->SetAmountText(goalsList_[i].second);
    }
  }
}

void Level::UpdateGoalList() {
  // Takes off every cleared tile of the goal's type: 3 wanted and 5 cleared leave -2. Call it once
  // for each clear, as the list isn't emptied here and would count twice.
  for (auto& [type, amount] : goalsList_)
    amount -= static_cast<int>(
        std::count_if(adjacentTiles_.begin(), adjacentTiles_.end(), [&](auto& tile) { return tile && tile->type == type; }));
  UpdateUserInterface();
}

Asset<Sprite> Level::GetGoalSprite(TileType type) const {
  for (const Goal& goal : goals)
    if (goal.tileType == type) return goal.thumbnail;
  return {};
}

void Level::ShowTurns() {
  if (manager_) manager_->ShowTurns(turnsLeft);
  if (turnsLeftText_) turnsLeftText_->Set(std::to_string(turnsLeft));
}
void Level::IncreaseTurnsLeft(int value) {
  turnsLeft += value;
  ShowTurns();
}

// --- looking tiles up -----------------------------------------------------------------------------

// Holes are never found.
Tile* Level::FindTileByIndex(int line, int column, int exclude) const {
  for (const auto& tile : currentTiles_) {
    if (tile->lineIndex != line || tile->columnIndex != column || tile->IsEmpty()) continue;
    // The values of exclude are bits, so kPowerups | kSpread skips both. A tile that is passed
    // over doesn't end the search.
    if ((exclude & kPowerups && tile->IsPowerup()) || (exclude & kSpread && tile->isSpread)) continue;
    return tile.get();
  }
  return nullptr;
}

Tiles Level::GetNeighbourTiles(const Tile* tile, int exclude) const {
  Tiles found;
  if (!tile) return found;
  const int line = tile->lineIndex, column = tile->columnIndex;
  // The order is below, above, left, right. Cells where nothing suitable is found are left out, so
  // the result may hold fewer than four tiles, or none.
  for (const Cell at : {Cell{line + 1, column}, Cell{line - 1, column}, Cell{line, column - 1}, Cell{line, column + 1}})
    if (Tile* neighbour = FindTileByIndex(at.line, at.column, exclude)) found.emplace_back(neighbour);
  return found;
}

void Level::ResetTilesMarks() {
  for (const auto& tile : currentTiles_) tile->marked = false;
}

Tiles Level::GetCurrentPowerups() const {
  Tiles found;
  for (const auto& tile : currentTiles_)
    if (tile->IsPowerup()) found.push_back(tile);
  return found;
}

}  // namespace Match2
