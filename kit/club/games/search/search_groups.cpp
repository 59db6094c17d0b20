/*
 * Fills the search's two results: a grid of pooled tiles whose taps are passed on through one
 * signal, or a line quoting what was typed.
 */
#include "kit/club/games/search/search_groups.h"

#include "kit/club/texts/subscription_localization.h"

namespace Quillon::Subscription::UI {

REGISTER_COMPONENT(SearchedGamesGroup);
REGISTER_COMPONENT(NoSearchResultsGroup);

void SearchedGamesGroup::Setup(const std::vector<Assets::Game>& games) {
  // Hands back the tiles of the last search first, so that filling twice neither stacks tiles nor
  // doubles the listener on a tile.
  Dispose();
  object().SetActive(true);
  for (const Assets::Game& game : games) {
    BaseGameView& view = views.Add(*tile, gridLayoutGroup->object());
    view.Setup(game);
    view.Clicked.Add(*this, [this](BaseGameView& clicked) { GameClicked(clicked); });
  }
  gridLayoutGroup->cell = tile->PreferredSize();
}
void SearchedGamesGroup::Dispose() {
  // Before Clear(), as Views() is empty after it.
  for (const auto& view : views.Views())
    if (view) view->Clicked.RemoveAll(*this);
  views.Clear();
}

void NoSearchResultsGroup::Setup(const std::string& searchString) {
  object().SetActive(true);
  noResultsText->tags = false;  // what somebody typed is no markup
  noResultsText->Set(
      engine::Replace(Localization::SubscriptionLocalizationManager::Texts().no_results_label, SEARCH_STRING_TEMPLATE, searchString));
}

}  // namespace Quillon::Subscription::UI
