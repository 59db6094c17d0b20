#pragma once
// GamesTabPage: what the pages have in common that open above the main page of the games' tab. The tab fills a page, which shows it; hiding
// it, by its back button or with the whole tab, empties it and gives its pictures back. Pages know nothing of each other: they tell the tab
// what was tapped.

#include <memory>

#include "engine/engine.h"
#include "kit/club/media/games_tab_assets.h"

namespace Quillon::Subscription::UI {

using Assets::Game;
using Catalogue = std::shared_ptr<Assets::GamesTabAssets>;

class GamesTabPage : public engine::Component {
 public:
  engine::Signal<> EnabledStateChaged;      // shown or hidden
  engine::Signal<const Game&> GameClicked;  // its details are wanted
  engine::Signal<> OnDispose;               // emptied; forgets its listeners then: every filling brings its own

  bool IsShown() const { return object().IsActive(); }  // its own switch, also while the whole tab is hidden
  void Show() { object().SetActive(true); }
  void Hide() { object().SetActive(false); }  // for the back button
  void Dispose();

  void OnEnabled() override { EnabledStateChaged(); }
  void OnDisabled() override;

 protected:
  virtual void Empty() = 0;  // tiles, pictures, texts; back to the top
};

}  // namespace Quillon::Subscription::UI
