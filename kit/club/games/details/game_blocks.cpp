#include "kit/club/games/details/game_blocks.h"

#include "kit/club/club_analytics.h"
#include "kit/club/links/links.h"
#include "kit/club/ui/conditions.h"

namespace Quillon::Subscription::UI {

REGISTER_COMPONENT(DetailsViewDownloadGroup).Operation("OpenStoreLink", &DetailsViewDownloadGroup::OpenStoreLink);
REGISTER_COMPONENT(DetailsViewNewContentGroup).Operation("OpenStoreLink", &DetailsViewNewContentGroup::OpenStoreLink);

using Assets::GamesTabAssetType;

// --- what the game is ---------------------------------------------------------------------------

void DetailsViewDownloadGroup::Setup(Assets::Game shownGame) {
  Game = std::move(shownGame);
  image->texture = Game->GetTexture(GamesTabAssetType::Icon);
  title->Set(Game->title);
  subtitle->Set(Game->subtitle);
  description->Set(Game->description);
}
void DetailsViewDownloadGroup::Dispose() {
  Game = nullptr;
  if (image) image->texture = nullptr;
}

void DetailsViewDownloadGroup::OpenStoreLink() {
  if (!Game) return;
  SubscriptionQuillPulseAnalytics::ClickedDownload(*Game);
  LinkOpener::AskAndOpen(Game->store_url, IsIOSCondition::GetValue() || IsAmazonCondition::GetValue());
}

// --- what is new in it --------------------------------------------------------------------------

void DetailsViewNewContentGroup::Setup(Assets::Game shownGame, const std::string& headerText) {
  const auto texture = shownGame->GetTexture(GamesTabAssetType::Updated);
  const bool hasNews =
      texture && !engine::Trim(shownGame->new_content_title).empty() && !engine::Trim(shownGame->new_content_description_long).empty();
  object().SetActive(hasNews);
  if (!hasNews) return;
  Game = std::move(shownGame);
  groupHeader->Set(headerText);
  image->texture = texture;
  eventHeader->Set(Game->new_content_title);
  eventBody->Set(Game->new_content_description_long);
}
void DetailsViewNewContentGroup::Dispose() {
  Game = nullptr;
  if (image) image->texture = nullptr;
}

void DetailsViewNewContentGroup::OpenStoreLink() {
  if (Game) LinkOpener::AskAndOpen(Game->store_url, IsIOSCondition::GetValue());
}

}  // namespace Quillon::Subscription::UI
