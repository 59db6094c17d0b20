#pragma once
// GamesTabDetailsView: the page of one game: what it is, what is new in it, its screenshots, and games like it. One of those takes the
// page's place when it is tapped; the way back leads to the view beneath.

#include "kit/club/games/details/game_blocks.h"
#include "kit/club/games/details/screenshot_group.h"
#include "kit/club/games/games_tab_page.h"
#include "kit/club/games/rows.h"

namespace Quillon::Subscription::UI {

struct ScreenshotClickEventArgs {
  DetailsViewScreenshotGroup::Textures AllScreenshots;
  std::shared_ptr<engine::Texture> ClickedScreenshot;
};

class GamesTabDetailsView : public GamesTabPage {
 public:
  engine::Ref<engine::ScrollView> rootScrollRect;  // the strips on it hand upright drags on to it
  engine::Ref<DetailsViewDownloadGroup> downloadGroup;
  engine::Ref<DetailsViewScreenshotGroup> screenshotGroup;
  engine::Ref<DetailsViewNewContentGroup> newContentGroup;
  engine::Ref<BaseGamesGroup> recommendedGamesGroup;
  FIELDS(rootScrollRect, NEEDED(downloadGroup), NEEDED(screenshotGroup), NEEDED(newContentGroup), NEEDED(recommendedGamesGroup))

  void Setup(const Catalogue& assets, const Game& shownGame);
  engine::Signal<const ScreenshotClickEventArgs&> ScreenshotClicked;

  void OnCreated() override;

 protected:
  void Empty() override;

 private:
  Game game;  // none while the page is empty
};

}  // namespace Quillon::Subscription::UI
