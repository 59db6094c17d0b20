#include "kit/club/games/details/all_games_buttons.h"

#include "kit/club/links/links.h"
#include "kit/club/media/subscription_assets.h"
#include "kit/club/subscription_root.h"

namespace Quillon::Subscription::UI {

REGISTER_COMPONENT(QuillJamCheckAllGamesButton).Operation("OpenGames", &QuillJamCheckAllGamesButton::OpenGames);
REGISTER_COMPONENT(CheckAllGamesButton).Operation("OpenGames", &CheckAllGamesButton::OpenGames);

void QuillJamCheckAllGamesButton::OpenGames() {
  SubscriptionRoot::Open(ContentTabType::Games, SubscriptionButtonPlacement::none, "CheckAllGamesButton");
}

void CheckAllGamesButton::OpenGames() {
  const auto& tab = Assets::SubscriptionAssets::QuillClubTab();
  if (tab && tab->ChooseAllGamesButton().SubscribedURLValid()) LinkOpener::AskAndOpen(tab->ChooseAllGamesButton().subscribed_url, false);
  else QuillJamCheckAllGamesButton::OpenGames();
}

}  // namespace Quillon::Subscription::UI
