#include "kit/club/games/details/games_tab_details_view.h"

#include "kit/club/texts/subscription_localization.h"

namespace Quillon::Subscription::UI {

REGISTER_COMPONENT(GamesTabDetailsView).Operation("Hide", &GamesTabDetailsView::Hide);

void GamesTabDetailsView::OnCreated() {
  recommendedGamesGroup->GameClicked.Add(*this, [this](BaseGameView& tile) { GameClicked(tile.Game); });
  screenshotGroup->ScreenshotClicked.Add(*this, [this](GameScreenshotView& tile) {
    ScreenshotClicked({screenshotGroup->GetCurrentScreenshots(), tile.Screenshot()});
  });
}

void GamesTabDetailsView::Setup(const Catalogue& assets, const Game& shownGame) {
  if (game) Dispose();
  game = shownGame;
  Show();
  const auto& texts = Localization::SubscriptionLocalizationManager::Texts();
  downloadGroup->Setup(game);
  newContentGroup->Setup(game, texts.new_content_games_header);
  auto similar = assets->GetGamesFromIDs(game->similar_games);
  if (const auto self = std::ranges::find(similar, game); self != similar.end()) similar.erase(self);
  recommendedGamesGroup->Setup(similar, texts.recommended_games_header);
  screenshotGroup->Setup(game, assets);
}

void GamesTabDetailsView::Empty() {
  ScrollToStart(rootScrollRect);
  if (downloadGroup) downloadGroup->Dispose();
  if (screenshotGroup) screenshotGroup->Dispose();
  if (newContentGroup) newContentGroup->Dispose();
  if (recommendedGamesGroup) recommendedGamesGroup->Dispose();
  game = nullptr;
}

}  // namespace Quillon::Subscription::UI
