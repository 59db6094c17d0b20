#pragma once
// GamesTabMoreView: all games of one category, as tiles of the kind that its row on the main page has.

#include <string>
#include <vector>

#include "kit/club/games/games_tab_page.h"
#include "kit/club/games/tiles.h"

namespace Quillon::Subscription::UI {

class GamesTabMoreView : public GamesTabPage {
 public:
  engine::Ref<engine::ScrollView> scrollRect;
  engine::Ref<engine::Layout> gridLayoutGroup;  // on the scrolled content
  engine::Ref<engine::Object> iconViewHolder;
  engine::Ref<engine::Text> header;
  FIELDS(scrollRect, NEEDED(gridLayoutGroup), iconViewHolder, NEEDED(header))

  // Without games it stays hidden.
  void Setup(const std::vector<Game>& games, const BaseGameView& tileTemplate, const engine::Ref<engine::Object>& iconTemplate,
             const std::string& headerText, Assets::GamesTabGroupType type);

 protected:
  void Empty() override;

 private:
  void GameClick(BaseGameView& tile);
  std::vector<engine::Ref<BaseGameView>> views;
  engine::Ref<engine::Object> iconView;
  Assets::GamesTabGroupType gamesTabGroupType = Assets::GamesTabGroupType::All;
};

}  // namespace Quillon::Subscription::UI
