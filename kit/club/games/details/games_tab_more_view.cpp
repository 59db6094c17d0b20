#include "kit/club/games/details/games_tab_more_view.h"

#include "kit/club/club_analytics.h"
#include "kit/club/games/tile_pool.h"

namespace Quillon::Subscription::UI {

REGISTER_COMPONENT(GamesTabMoreView).Operation("Hide", &GamesTabMoreView::Hide);

static engine::Object& ShownCopy(const engine::Object& original, engine::Object& parent) {
  engine::Object& copy = engine::Object::Clone(original, &parent);
  copy.SetActive(true);
  return copy;
}

void GamesTabMoreView::Setup(const std::vector<Game>& games, const BaseGameView& tileTemplate,
                             const engine::Ref<engine::Object>& iconTemplate, const std::string& headerText,
                             Assets::GamesTabGroupType type) {
  if (!views.empty()) Dispose();
  if (games.empty()) return Hide();
  Show();
  for (const Game& game : games) {
    BaseGameView& tile = *ShownCopy(tileTemplate.object(), gridLayoutGroup->object()).Get<BaseGameView>();
    tile.Setup(game);
    tile.Clicked.Add(*this, [this](BaseGameView& clicked) { GameClick(clicked); });
    views.emplace_back(tile);
  }
  gridLayoutGroup->cell = views.front()->PreferredSize();
  if (iconTemplate && iconViewHolder) iconView = ShownCopy(*iconTemplate, *iconViewHolder);
  header->Set(headerText);
  gamesTabGroupType = type;
}

void GamesTabMoreView::Empty() {
  ScrollToStart(scrollRect);
  for (const auto& tile : std::exchange(views, {}))
    if (tile) tile->object().Destroy();
  if (iconView) iconView->Destroy();
}

void GamesTabMoreView::GameClick(BaseGameView& tile) {
  SubscriptionQuillPulseAnalytics::OpenedGameCard(std::to_string(tile.Game->app_id), engine::EnumName(gamesTabGroupType));
  GameClicked(tile.Game);
}

}  // namespace Quillon::Subscription::UI
