#pragma once
// What the search shows for a typed text: the games it found, or that there are none.

#include <string>
#include <vector>

#include "kit/club/games/tile_pool.h"
#include "kit/club/games/tiles.h"

namespace Quillon::Subscription::UI {

class SearchedGamesGroup : public engine::Component {
 public:
  engine::Ref<engine::Layout> gridLayoutGroup;  // as high as its lines
  engine::Ref<BaseGameView> tile;
  FIELDS(NEEDED(gridLayoutGroup), NEEDED(tile))

  void Setup(const std::vector<Assets::Game>& games);
  void Dispose();
  const TilePool<BaseGameView>& Views() const { return views; }
  engine::Signal<BaseGameView&> GameClicked;

 private:
  TilePool<BaseGameView> views;
};

class NoSearchResultsGroup : public engine::Component {
 public:
  static constexpr const char* SEARCH_STRING_TEMPLATE = "*SEARCH_STRING*";
  engine::Ref<engine::Text> noResultsText;
  FIELDS(NEEDED(noResultsText))

  void Setup(const std::string& searchString);
};

}  // namespace Quillon::Subscription::UI
