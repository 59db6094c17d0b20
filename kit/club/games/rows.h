#pragma once
// BaseGamesGroup: a row of games that scrolls sideways, for one category. It copies its tiles from a hidden one and keeps them for the next
// filling. A row that goes on beyond its edge shows so: when it is first seen, it glides back from its later tiles to its start. Rows leave
// out games that lack what their tiles show, and hide when nothing remains.

#include <string>
#include <vector>

#include "kit/club/games/tile_pool.h"
#include "kit/club/games/tiles.h"

namespace Quillon::Subscription::UI {

class BaseGamesGroup : public engine::Component {
 public:
  Assets::GamesTabGroupType type = Assets::GamesTabGroupType::All;
  engine::Ref<engine::ScrollView> scrollRect;
  engine::Ref<engine::Text> header;  // may be missing
  engine::Ref<BaseGameView> tile;    // what new tiles are copied from; hidden
  engine::Ref<engine::Object> icon;  // stands for the category on the page with all its games
  float animationPreviewSize = 500;  // how far the row shows what comes later
  FIELDS(type, scrollRect, header, tile, icon, animationPreviewSize)

  engine::Signal<BaseGamesGroup&> MoreGamesClicked;
  engine::Signal<BaseGameView&> GameClicked;

  // Fills an empty row: whoever fills it again empties it first.
  void Setup(std::vector<Assets::Game> games, const std::string& headerText);
  void Dispose();
  void StopAnimation();
  std::string HeaderText() const { return header ? header->text : ""; }
  const TilePool<BaseGameView>& Views() const { return views; }
  void ShowMore() { MoreGamesClicked(*this); }  // for its button

  void OnCreated() override;
  void OnFrame() override;
  void OnDisabled() override;

 private:
  void ArrangeLines();
  void GameButtonClicked(BaseGameView& view);
  void AnimateScrollRect();

  TilePool<BaseGameView> views;
  bool animationPlayed = false;
  int peek = 0;
};

// Tells when a finger comes down that may drag a scroll view, or one within it. It stands beside the scroll view.
class ScrollTouch : public engine::Component {
 public:
  engine::Signal<> onTouched;
  FIELDS(onTouched)
  void OnPotentialDrag(engine::PointerEvent&) override;
};

// Whether the tiles of a category can show the game.
bool GameAssetsValid(const Assets::GamesTabGame& game, Assets::GamesTabGroupType type);

}  // namespace Quillon::Subscription::UI
