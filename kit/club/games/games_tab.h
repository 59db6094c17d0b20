#pragma once
// GamesTab: the tab that shows the maker's other games. It has a main page, and pages that open above it: all games of a category, the
// search, the details of a game, its pictures. The tab opens them and sees to their pictures: a page is filled once they are loaded, and
// whatever it took is given back when it is emptied, or at once when the tab was closed meanwhile.
//
// The catalogue that the tab opened with stays until it closes, also when a newer one arrives.

#include <functional>
#include <string>

#include "kit/club/games/details/games_tab_details_view.h"
#include "kit/club/games/details/games_tab_image_carousel_view.h"
#include "kit/club/games/details/games_tab_more_view.h"
#include "kit/club/games/games_tab_main_view.h"
#include "kit/club/games/search/games_tab_search_view.h"

namespace Quillon::Subscription::UI {

class GamesTab : public engine::Component {
 public:
  engine::Ref<GamesTabMainView> mainView;
  engine::Ref<GamesTabMoreView> moreView;
  engine::Ref<GamesTabDetailsView> detailsView;
  engine::Ref<GamesTabImageCarouselView> imageCarouselView;
  engine::Ref<GamesTabSearchView> searchView;
  FIELDS(mainView, NEEDED(moreView), NEEDED(detailsView), imageCarouselView, searchView)

  void GameClicked(const Game& game);
  void MoreGamesButtonClicked(BaseGamesGroup& group);
  void TryOpenSearchView();
  void ScreenshotClicked(const ScreenshotClickEventArgs& args);

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  using Then = Assets::GamesTabAssets::Then;
  // `load` asks for the pictures, `fill` shows the page with them, `unload` gives them back.
  void Open(const engine::Ref<GamesTabPage>& page, const std::function<void(const Then&)>& load, std::function<void()> fill,
            std::function<void()> unload);
  void UpdateViewsEnabledState();
  void HidePages();

  Catalogue assets;  // none while the tab is hidden
  int openings = 0;  // loads that began in an earlier one open nothing any more
};

}  // namespace Quillon::Subscription::UI
