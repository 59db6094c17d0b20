#pragma once
// TilePool: tiles that are copied from an example as they are needed, and wait hidden for the next filling. A tile's Dispose() lets go of
// what it shows.

#include <vector>

#include "engine/engine.h"

namespace Quillon::Subscription::UI {

template <class Tile>
class TilePool {
 public:
  // One more, behind those in use.
  Tile& Add(const Tile& example, engine::Object& parent) {
    engine::Ref<Tile> tile;
    if (!idle_.empty()) tile = idle_.front(), idle_.erase(idle_.begin());
    if (!tile) tile = engine::Object::Clone(example.object(), &parent).template Get<Tile>();
    tile->object().MoveToLast();
    tile->object().SetActive(true);
    views_.push_back(tile);
    return *tile;
  }
  void Remove(Tile& tile) {
    std::erase_if(views_, [&](const engine::Ref<Tile>& one) { return one == &tile; });
    tile.Dispose();
    tile.object().SetActive(false);
    idle_.push_back(tile);
  }
  void Clear() {
    for (const engine::Ref<Tile>& tile : std::exchange(views_, {}))
      if (tile) Remove(*tile);
  }

  const std::vector<engine::Ref<Tile>>& Views() const { return views_; }  // those in use, as they stand
  int Count() const { return static_cast<int>(views_.size()); }
  Tile& operator[](int index) const { return *views_.at(index); }

 private:
  std::vector<engine::Ref<Tile>> views_, idle_;
};

// Where tiles are filled in anew, they are looked at from the first one on.
inline void ScrollToStart(const engine::Ref<engine::ScrollView>& view) {
  if (!view || !view->content) return;
  view->StopMoving();
  view->content->Rectangle()->SetPosition({0, 0});
}

}  // namespace Quillon::Subscription::UI
