// Hints: who makes no move for a while sees one. Its tiles pulse, and tiles that belong to no move turn grey. A move for an open goal
// comes first, but a small one gives way to a large group, and to power-ups when they pile up.

#include "game/minigames/match2/hint_controller.h"
#include "game/minigames/match2/level.h"
#include "game/minigames/match2/level_manager.h"

namespace Match2 {

// In a lesson or while ice is explained, this method does not end the hint it shows; otherwise the
// end is scheduled right when the hint appears. The timer stands still while input is blocked or a
// hint is up, and ClearTutorialHints sets it back to zero.
void Level::AdvanceHints() {
  const HintController* hints = HintController::instance.get();
  if (!hints || !manager_) return;
  if (isTutorial_ || explainsIce_) {
    const bool first = !firstHintShown_ && hintTimer_ >= hints->timeForFirstHint;
    if (first || (!showingHint_ && hintTimer_ >= hints->timeForHint)) EnableHints(true);
  } else if (!showingHint_ && hintTimer_ >= hints->timeForDefaultHint) {
    EnableHints(false);
    ClearTutorialHints(true, hints->defaultHintDuration);
  }
  if (manager_->gameInputAllowed && !showingHint_) hintTimer_ += Time::Delta();
}

// Ice can't be tapped away. What breaks it can be seen at once.
void Level::ExplainIce() {
  explainsIce_ = true;
  // Lifts the timer to the threshold, so that the next AdvanceHints can show the hint without a
  // wait; a timer that is already further keeps its value.
  if (const HintController* hints = HintController::instance.get()) hintTimer_ = std::max(hintTimer_, hints->timeForHint);
}

void Level::EnableHints(bool showClickHand) {
  // Set before the search: even if ShowHints finds no move, the flag stays up and the board is not
  // searched again in each frame.
  showingHint_ = firstHintShown_ = true;
  ShowHints(showClickHand);
}

// --- which move -----------------------------------------------------------------------------------

// All moves of the board, and which of them are worth showing; -1 = there is none.
struct Level::Moves {
  std::vector<Tiles> candidates;
  int powerups = 0, lastPowerup = -1, forGoal = -1, largest = -1, besideIce = -1;
  std::size_t SizeOf(int index) const { return index < 0 ? 0 : candidates[static_cast<std::size_t>(index)].size(); }
};

Level::Moves Level::FindMoves() {
  Moves moves;
  ResetTilesMarks();
  for (const auto& tile : currentTiles_) {
    const int next = static_cast<int>(moves.candidates.size());
    if (tile->IsPowerup()) {
      moves.candidates.push_back({tile});
      ++moves.powerups, moves.lastPowerup = next;
      continue;
    }
    if (!tile->IsNormal() || tile->marked) continue;
    tile->marked = true;
    adjacentTiles_ = {tile};
    FindAdjacentTilesRecursive(*tile);
    if (adjacentTiles_.size() < 2) continue;
    moves.candidates.push_back(adjacentTiles_);
    // Of equally large groups the first stays the largest, whereas for goals the last one wins
    // because of the >= below.
    if (adjacentTiles_.size() > moves.SizeOf(moves.largest)) moves.largest = next;
    const bool breaksIce = std::any_of(adjacentTiles_.begin(), adjacentTiles_.end(), [this](auto& one) { return IsBesideIce(*one); });
    if (breaksIce && adjacentTiles_.size() > moves.SizeOf(moves.besideIce)) moves.besideIce = next;
    for (const auto& [type, amount] : goalsList_)
      if (amount >= 1 && type == tile->type && adjacentTiles_.size() >= moves.SizeOf(moves.forGoal)) moves.forGoal = next;
  }
  return moves;
}

bool Level::IsBesideIce(const Tile& tile) const {
  return std::any_of(spreadTiles_.begin(), spreadTiles_.end(), [&](auto& ice) { return tile.IsNeighbour(*ice); });
}

int Level::ChooseMove(const Moves& moves) {
  if (explainsIce_ && moves.besideIce >= 0) return moves.besideIce;
  // The exchange comes last in the condition, so the one-time hint is used up only when there is a
  // power-up to show.
  if (isTutorial_ && moves.powerups > 0 && !std::exchange(firstPowerupShown_, true)) return moves.lastPowerup;
  if (moves.powerups >= 5 && turnsLeft > 2) return moves.lastPowerup;
  const auto large = static_cast<float>(moves.SizeOf(moves.largest));
  if (moves.forGoal >= 0) {
    // A group for a goal is also a candidate for largest, so the divisor is at least 2. 2 tiles
    // against 10 give 0.2 and count as poor, 2 against 9 do not; with five turns or fewer the goal
    // comes first all the same.
    const bool isPoor = static_cast<float>(moves.SizeOf(moves.forGoal)) / large <= 0.2f;
    return isPoor && turnsLeft > 5 ? moves.largest : moves.forGoal;
  }
  // Without a group for a goal, 8 tiles or more beat a power-up. With neither groups nor power-ups
  // this gives -1.
  return large > 7 || moves.lastPowerup < 0 ? moves.largest : moves.lastPowerup;
}

void Level::ShowHints(bool showClickHand) {
  const Moves moves = FindMoves();
  const int chosen = ChooseMove(moves);
  if (chosen < 0) return;  // such a board is mixed or ends the level anyway
  const Tiles& tiles = moves.candidates[static_cast<std::size_t>(chosen)];
  auto shown = tiles.begin();
  if (explainsIce_) shown = std::find_if(tiles.begin(), tiles.end(), [this](auto& tile) { return IsBesideIce(*tile); });
  if (shown == tiles.end()) shown = tiles.begin();  // no move breaks any
  if (showClickHand && HintController::instance) HintController::instance->HintAt((*shown)->object().Position());
  for (const auto& tile : tiles) PulsateTile(*tile);

  const auto isPartOfAMove = [&](const Ref<Tile>& tile) {
    return std::any_of(moves.candidates.begin(), moves.candidates.end(), [&](const Tiles& group) {
      return std::any_of(group.begin(), group.end(), [&](const Ref<Tile>& one) { return one.get() == tile.get(); });
    });
  };
  const auto willBreak = [&](const Tile& ice) {
    return ice.isSpread && std::any_of(tiles.begin(), tiles.end(), [&](auto& tile) { return tile->IsNeighbour(ice); });
  };
  // Tiles of other moves keep their colour. While ice is being explained, ice next to the chosen
  // tiles gets cracks in place of grey.
  for (const auto& tile : currentTiles_)
    if (explainsIce_ && willBreak(*tile)) tile->ShowCracks(true);
    else if (!isPartOfAMove(tile)) tile->SetColor(HintController::instance->grayOutColor, 0.65f);
}

// The pulse is given no end here; ClearTutorialHints cancels it and puts the scale back.
void Level::PulsateTile(Tile& tile) { Tweens::Scale(tile.object(), tile.GetInitialScale() * 1.17f, 0.5f).SetPingPong(); }

// --- and away again -------------------------------------------------------------------------------

void Level::ClearTutorialHints(bool tweenFadeOut, float delay) {
  Tweens::Call(*this, delay, [this, tweenFadeOut] {
    if (HintController::instance) HintController::instance->DisableHint();
    // The hand is hidden in any case, but if the hint is gone already, the tiles and the timer are
    // left as they are.
    if (!std::exchange(showingHint_, false)) return;
    hintTimer_ = 0;
    for (const auto& tile : currentTiles_) {
      // The tween must go first, or it would overwrite the restored scale.
      Tweens::Cancel(tile->object());
      tile->UpdateScale();
      tile->ShowCracks(false);
      tile->SetColor({}, tweenFadeOut ? 0.65f : 0);
    }
  });
}

}  // namespace Match2
