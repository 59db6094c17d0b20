/*
 * Wires the pages together and runs the details, the search and the full list of a category
 * through one cycle. A tap ends in Open, which asks the catalogue to load, fills the page when
 * that is done, and leaves the matching unload with the page's OnDispose. Pages report being shown
 * or hidden to UpdateViewsEnabledState, which hides or brings back the main page. Late answers are
 * recognised by two shared values: assets, null while the tab is closed, and the count in
 * openings.
 */
#include "kit/club/games/games_tab.h"

#include "kit/club/media/subscription_assets.h"

namespace Quillon::Subscription::UI {

REGISTER_COMPONENT(GamesTab);

void GamesTab::OnCreated() {
  const auto openDetails = [this](const Game& game) { GameClicked(game); };
  const auto update = [this] { UpdateViewsEnabledState(); };
  if (mainView) {
    mainView->GameClicked.Add(*this, openDetails);
    mainView->EnabledStateChaged.Add(*this, update);
    mainView->MoreGamesButtonClicked.Add(*this, [this](BaseGamesGroup& group) { MoreGamesButtonClicked(group); });
    mainView->SearchButtonClicked.Add(*this, [this] { TryOpenSearchView(); });
  }
  for (const engine::Ref<GamesTabPage>& page : {engine::Ref<GamesTabPage>(moreView.get()), {detailsView.get()}, {searchView.get()}}) {
    if (!page) continue;
    page->GameClicked.Add(*this, openDetails);
    page->EnabledStateChaged.Add(*this, update);
  }
  if (detailsView) detailsView->ScreenshotClicked.Add(*this, [this](const ScreenshotClickEventArgs& args) { ScreenshotClicked(args); });
}

// --- opening and closing the tab ----------------------------------------------------------------

void GamesTab::OnEnabled() {
  HidePages();
  if (mainView) mainView->object().SetActive(true);
  assets = Assets::SubscriptionAssets::GamesTab();
  if (!assets) return;
  // The count goes up once, when the lambda is made. If the tab opens as 1, closes and opens again
  // as 2, the late answer to 1 finds 2 and fills nothing.
  const auto fill = [this, opening = ++openings] {
    if (opening == openings && assets && mainView) mainView->Setup(*assets);
  };
  assets->LoadMainPageAssets({*this, fill});
}

void GamesTab::OnDisabled() {
  // Cleared first: hiding the main page signals UpdateViewsEnabledState, which with assets still
  // set could find no other page shown and switch it on again.
  const Catalogue closing = std::exchange(assets, nullptr);
  if (mainView) {
    mainView->object().SetActive(false);
    mainView->Dispose();
  }
  HidePages();
  if (closing) closing->UnloadMainPageAssets();
}

void GamesTab::HidePages() {
  for (engine::Component* page :
       std::initializer_list<engine::Component*>{moreView.get(), detailsView.get(), imageCarouselView.get(), searchView.get()})
    if (page) page->object().SetActive(false);
}

// The main page makes room for every other one.
void GamesTab::UpdateViewsEnabledState() {
  if (!assets || !mainView) return;
  const auto isShown = [](const engine::Component* page) { return page && page->object().IsActive(); };
  const bool isAlone =
      !isShown(moreView.get()) && !isShown(detailsView.get()) && !isShown(searchView.get()) && !isShown(imageCarouselView.get());
  // Switching the main page sends its own signal back here; the comparison ends that circle.
  if (mainView->object().IsActive() != isAlone) mainView->object().SetActive(isAlone);
}

// --- opening pages ------------------------------------------------------------------------------

void GamesTab::Open(const engine::Ref<GamesTabPage>& page, const std::function<void(const Then&)>& load, std::function<void()> fill,
                    std::function<void()> unload) {
  // Bound to the program, with only a Ref to the tab, since unload has to run even when the tab is
  // gone.
  const auto whenLoaded = [=, tab = engine::Ref(this), opening = openings] {
    const bool isWanted = tab && page && tab->assets && tab->openings == opening;
    if (isWanted) fill();
    // Added after fill, because filling a page again may dispose of it first, as the search does,
    // and that would set off the new unload at once. If fill left the page hidden, the pictures go
    // back right here.
    if (isWanted && page->IsShown()) page->OnDispose.Once(engine::Program(), unload);
    else unload();
  };
  load({engine::Program(), whenLoaded});
}

void GamesTab::GameClicked(const Game& game) {
  if (!assets) return;
  // load runs before Open returns and may capture by reference; fill and unload run later and hold
  // copies. Through all, the catalogue stays alive until its pictures are given back.
  Open(
      detailsView.get(), [&](const Then& then) { assets->LoadGameDetailsViewAssets(game, then); },
      [this, all = assets, game] { detailsView->Setup(all, game); }, [all = assets, game] { all->UnloadGameDetailsViewAssets(game); });
}

void GamesTab::MoreGamesButtonClicked(BaseGamesGroup& group) {
  if (!assets) return;
  const auto fill = [this, all = assets, row = engine::Ref(&group)] {
    if (!row || !row->tile) return;
    std::vector<Game> games = all->GetGamesFromIDs(all->GetGameIDsForGroupType(row->type, true));
    std::erase_if(games, [&](const Game& game) { return !GameAssetsValid(*game, row->type); });
    moreView->Setup(games, *row->tile, row->icon, row->HeaderText(), row->type);
  };
  Open(
      moreView.get(), [&](const Then& then) { assets->LoadMoreGamesViewAssets(group.type, then); }, fill,
      [all = assets, type = group.type] { all->UnloadMoreGamesViewAssets(type); });
}

void GamesTab::TryOpenSearchView() {
  if (!assets || assets->IsLoading() || !searchView || searchView->IsShown() || !mainView || !mainView->object().IsActive()) return;
  Open(
      searchView.get(), [&](const Then& then) { assets->LoadSearchViewGameAssets(then); }, [this, all = assets] { searchView->Setup(all); },
      [all = assets] { all->UnloadSearchViewGameAssets(); });
}

void GamesTab::ScreenshotClicked(const ScreenshotClickEventArgs& args) {
  // The carousel takes a position: the third picture gives 2. A picture that is not in the list
  // opens nothing.
  const auto clicked = std::ranges::find(args.AllScreenshots, args.ClickedScreenshot);
  if (imageCarouselView && clicked != args.AllScreenshots.end())
    imageCarouselView->Setup(args.AllScreenshots, static_cast<int>(clicked - args.AllScreenshots.begin()));
}

}  // namespace Quillon::Subscription::UI
