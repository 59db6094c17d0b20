#pragma once
// Somebody who plays Match2: taps the largest group of a food that the dog still wants, or a power-up when there are only small ones.

#include <functional>

#include "engine/draw/camera.h"
#include "engine/play/driver.h"
#include "game/minigames/match2/level_manager.h"

class Match2Player {
 public:
  static const Match2::Level& Board() { return *Match2::LevelManager::instance->spawnedLevel; }
  static engine::Vec2 OnScreen(const Match2::Tile& tile) { return engine::Vec2(engine::Camera::Main()->WorldToScreen(tile.object().Position())); }

  static bool CanTap() { return Board().inputAllowed && Board().IsResting(); }
  static bool IsWanted(const Match2::Tile& tile) {
    for (const auto& [type, left] : Board().Goals())
      if (left > 0 && tile.type == type) return true;
    return false;
  }

  // None while the board is busy, or when nothing that is wanted touches its like: then any group will do. `sees` is asked about the
  // upper left tile of a group.
  static const Match2::Tile* Best(const std::function<bool(const Match2::Tile&)>& sees = {}) {
    if (!CanTap()) return nullptr;
    const Match2::Tile* best = nullptr;
    std::size_t most = 1;
    for (const bool onlyWanted : {true, false}) {
      for (const auto& tile : Board().CurrentTiles()) {
        if (tile->IsPowerup() && most < kPowerupIsWorth) most = kPowerupIsWorth, best = tile.get();
        if (!tile->IsNormal() || (onlyWanted && !IsWanted(*tile))) continue;
        const auto group = GroupOf(*tile);
        if (group.size() > most && (!sees || sees(**std::min_element(group.begin(), group.end(), IsBefore))))
          most = group.size(), best = tile.get();
      }
      if (best) return best;
    }
    return best;
  }

 private:
  static constexpr std::size_t kPowerupIsWorth = 4;  // tiles
  static bool IsBefore(const Match2::Tile* a, const Match2::Tile* b) {
    return std::pair(a->lineIndex, a->columnIndex) < std::pair(b->lineIndex, b->columnIndex);
  }
  static std::vector<const Match2::Tile*> GroupOf(const Match2::Tile& first) {
    std::vector<const Match2::Tile*> group = {&first};
    for (std::size_t i = 0; i < group.size(); ++i)
      for (const auto& tile : Board().CurrentTiles())
        if (tile->IsNormal() && tile->type == first.type && std::abs(tile->lineIndex - group[i]->lineIndex) + std::abs(tile->columnIndex - group[i]->columnIndex) == 1 &&
            std::find(group.begin(), group.end(), tile.get()) == group.end())
          group.push_back(tile.get());
    return group;
  }
};
