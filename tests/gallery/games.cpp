// The pages that open above the main one of the games' tab.
#include "gallery/gallery.h"
#include "kit/club/games/games_tab.h"
#include "kit/club/media/subscription_assets.h"
#include "kit/club/subscription_root.h"

using namespace Quillon::Subscription;

namespace {

// Pictures come from workers, so the clock may have to wait for them.
UI::GamesTab& OpenGames(engine::Driver& play) {
  // Asked twice: before the opening, and again once the tab is the current one, since being
  // current does not yet mean being ready.
  const auto isReady = [] { return SubscriptionRoot::TabReady(ContentTabType::Games); };
  play.WaitUntil(isReady, 30);
  SubscriptionRoot::Open(ContentTabType::Games, SubscriptionButtonPlacement::intro, "gallery");
  play.WaitUntil([] { return SubscriptionRoot::CurrentlyOpenTab() == ContentTabType::Games; }, 30);
  play.WaitUntil(isReady, 30);
  // The tab lives in the persistent scene, not in the active one where the gallery looks for the
  // parental gate.
  return *engine::Scenes::Persistent().Get<UI::GamesTab>();
}
// Takes the way of a player, through the tab's own click handler, and returns the tab so that the
// caller can go on from the details.
UI::GamesTab& OpenDetails(engine::Driver& play, int id) {
  UI::GamesTab& tab = OpenGames(play);
  const auto game = Assets::SubscriptionAssets::GamesTab()->GetGameByID(id);
  tab.GameClicked(game);
  // Three things must hold together: the page is up, the game's screenshots are no longer loading
  // and no awaited work is left. With the first alone the picture could be taken before the
  // content is there.
  play.WaitUntil([&] { return tab.detailsView->IsShown() && !game->ScreenshotZipLoading() && !engine::Awaiting::IsAnybody(); }, 30);
  return tab;
}

}  // namespace

GALLERY("games-details", [](engine::Driver& play) { OpenDetails(play, 9); });
GALLERY("games-details-no-news", [](engine::Driver& play) { OpenDetails(play, 5); });
// The normalized position runs from 0 to 1; zero on the vertical axis shows the lower end of the
// page.
GALLERY("games-details-below", [](engine::Driver& play) { OpenDetails(play, 9).detailsView->rootScrollRect->SetNormalized({0, 0}); });
GALLERY("games-pictures", [](engine::Driver& play) {
  UI::GamesTab& tab = OpenDetails(play, 9);
  // These exist only because OpenDetails has waited for the screenshots; the carousel gets the
  // same ones.
  const auto pictures = tab.detailsView->screenshotGroup->GetCurrentScreenshots();
  tab.imageCarouselView->Setup(pictures, 2);
});
GALLERY("games-more", [](engine::Driver& play) {
  UI::GamesTab& tab = OpenGames(play);
  tab.MoreGamesButtonClicked(*tab.mainView->topGamesGroup);
  play.WaitUntil([&] { return tab.moreView->IsShown(); }, 30);
});
GALLERY("games-more-all", [](engine::Driver& play) {
  UI::GamesTab& tab = OpenGames(play);
  tab.MoreGamesButtonClicked(*tab.mainView->allGamesGroup);
  play.WaitUntil([&] { return tab.moreView->IsShown(); }, 30);
});

static void Search(engine::Driver& play, const std::string& text) {
  UI::GamesTab& tab = OpenGames(play);
  tab.TryOpenSearchView();
  // The field is filled only once the search view is up. An empty text is set like any other.
  play.WaitUntil([&] { return tab.searchView->IsShown(); }, 30);
  tab.searchView->searchField->Set(text);
}
GALLERY("games-search", [](engine::Driver& play) { Search(play, ""); });
GALLERY("games-search-found", [](engine::Driver& play) { Search(play, "the"); });
// The tags show what the page does with markup in a player's words.
GALLERY("games-search-nothing", [](engine::Driver& play) { Search(play, "an <b>elephant</b> in pyjamas"); });
GALLERY("games-details-waiting", [](engine::Driver& play) {
  UI::GamesTab& tab = OpenDetails(play, 5);
  const auto game = Assets::SubscriptionAssets::GamesTab()->GetGameByID(5);
  // Set only after OpenDetails has returned, because that waits for this very flag to be false.
  // The second Setup then builds the page anew from a game that seems to be loading.
  game->SetScreenshotZipLoading(true);  // as on a slow network
  tab.detailsView->Setup(Assets::SubscriptionAssets::GamesTab(), game);
  play.Wait(1.4f);  // the light passes
});
