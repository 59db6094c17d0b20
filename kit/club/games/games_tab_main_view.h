#pragma once
// GamesTabMainView: the page that the games' tab opens with: a row for each category, shortcuts that scroll to them, and the way to the
// search.

#include <vector>

#include "kit/club/games/rows.h"

namespace Quillon::Subscription::UI {

class GamesTabMainView : public engine::Component {
 public:
  engine::Ref<engine::ScrollView> rootScrollRect;
  engine::Ref<BaseGamesGroup> topGamesGroup, newGamesGroup, recommendedGamesGroup, newContentGameGroup, allGamesGroup;
  engine::Ref<engine::Object> searchButtonGroup;
  float wideSearchGroup = 100, narrowSearchGroup = 100;  // its width on the widest and on the narrowest screens
  FIELDS(rootScrollRect, topGamesGroup, newGamesGroup, recommendedGamesGroup, newContentGameGroup, allGamesGroup, searchButtonGroup,
         wideSearchGroup, narrowSearchGroup)

  engine::Signal<> EnabledStateChaged;
  engine::Signal<Assets::Game> GameClicked;
  engine::Signal<BaseGamesGroup&> MoreGamesButtonClicked;
  engine::Signal<> SearchButtonClicked;

  void Setup(const Assets::GamesTabAssets& assets);
  void Dispose();
  void ShortcutClicked(Assets::GamesTabGroupType type);
  void SearchButtonClick() { SearchButtonClicked(); }
  void TryInitiateScrollToPosAnimation(float elementPos);
  void TryCancelScrollToAnimation() { engine::Tweens::Cancel(std::exchange(scrollToPosAnimID, 0)); }

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override { EnabledStateChaged(); }

 private:
  std::vector<engine::Ref<BaseGamesGroup>> groups;
  int scrollToPosAnimID = 0;
};

}  // namespace Quillon::Subscription::UI
