#pragma once
// GamesTabSearchView: finds games by their names. It looks anew at every letter, from the third on; below the results stand some games that
// are always worth a look.

#include <string>

#include "kit/club/games/games_tab_page.h"
#include "kit/club/games/rows.h"
#include "kit/club/games/search/search_groups.h"

namespace Quillon::Subscription::UI {

class GamesTabSearchView : public GamesTabPage {
 public:
  engine::Ref<engine::ScrollView> rootScrollRect;
  engine::Ref<engine::Layout> scrollVerticalLayout;  // of the whole page
  float resultsFoundSpacing = 80, resultsFoundTopSpacing = 60;
  engine::Ref<SearchedGamesGroup> searchedGamesGroup;
  engine::Ref<NoSearchResultsGroup> noSearchResultsGroup;
  engine::Ref<BaseGamesGroup> recommendedGamesGroup;
  engine::Ref<engine::Layout> recommendedGamesVerticalLayout;  // around that row
  float recommendedGamesValidStringTopPadding = 40;            // while something is searched for
  engine::Ref<engine::Object> recommendedGamesSeparator;
  engine::Ref<engine::InputField> searchField;
  FIELDS(rootScrollRect, NEEDED(scrollVerticalLayout), resultsFoundSpacing, resultsFoundTopSpacing, NEEDED(searchedGamesGroup),
         NEEDED(noSearchResultsGroup), NEEDED(recommendedGamesGroup), NEEDED(recommendedGamesVerticalLayout),
         recommendedGamesValidStringTopPadding, recommendedGamesSeparator, NEEDED(searchField))

  void Setup(const Catalogue& catalogue);
  void Clear();  // for another word

  void OnCreated() override;

 protected:
  void Empty() override;

 private:
  bool SearchStringValid() const;
  void UpdateSearchGroups();
  Catalogue assets;
};

}  // namespace Quillon::Subscription::UI
