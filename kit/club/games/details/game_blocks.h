#pragma once
// The two blocks of a game's page that lead to its place in the store: what the game is, and what is new in it.

#include "engine/engine.h"
#include "kit/club/media/games_tab_assets.h"

namespace Quillon::Subscription::UI {

class DetailsViewDownloadGroup : public engine::Component {
 public:
  engine::Ref<engine::RawImage> image;
  engine::Ref<engine::Text> title, subtitle, description;
  FIELDS(NEEDED(image), NEEDED(title), NEEDED(subtitle), NEEDED(description))

  void Setup(Assets::Game shownGame);
  void Dispose();
  void OpenStoreLink();  // for its button

 private:
  Assets::Game Game;  // none while it is empty
};

// Only there for games that have news.
class DetailsViewNewContentGroup : public engine::Component {
 public:
  engine::Ref<engine::Object> root;
  engine::Ref<engine::Text> groupHeader, eventHeader, eventBody;
  engine::Ref<engine::RawImage> image;
  FIELDS(root, NEEDED(groupHeader), NEEDED(image), NEEDED(eventHeader), NEEDED(eventBody))

  void Setup(Assets::Game shownGame, const std::string& headerText);
  void Dispose();
  void OpenStoreLink();  // for its button

 private:
  Assets::Game Game;  // none while it is empty
};

}  // namespace Quillon::Subscription::UI
