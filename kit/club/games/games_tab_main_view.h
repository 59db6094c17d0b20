#pragma once
// GamesTabMainView: the page that the games' tab opens with: a row for each category, shortcuts that scroll to them, and the way to the
// search.

#include <optional>
#include <vector>

#include "kit/club/games/rows.h"

namespace Quillon::Subscription::UI {

// The way to one category; it is marked while the page shows that one.
class GamesGroupShortcutButton : public engine::Component {
 public:
  Assets::GamesTabGroupType type = Assets::GamesTabGroupType::All;
  engine::Ref<engine::Image> image, sign;
  engine::Ref<engine::Text> label;
  engine::Asset<engine::Sprite> chosenSprite;
  engine::Color chosenColor;  // of sign and label
  FIELDS(type, image, sign, label, chosenSprite, chosenColor)
  void SetChosen(bool chosen);
  void OnCreated() override;

 private:
  engine::Color signColor, labelColor;
};

class GamesTabMainView : public engine::Component {
 public:
  engine::Ref<engine::ScrollView> rootScrollRect;
  engine::Ref<BaseGamesGroup> topGamesGroup, newGamesGroup, recommendedGamesGroup, newContentGameGroup, allGamesGroup;
  std::vector<engine::Ref<GamesGroupShortcutButton>> shortcutButtons;
  engine::Ref<engine::Object> searchButtonGroup;
  float wideSearchGroup = 100, narrowSearchGroup = 100;  // its width on the widest and on the narrowest screens
  FIELDS(NEEDED(rootScrollRect), topGamesGroup, newGamesGroup, recommendedGamesGroup, newContentGameGroup, allGamesGroup, shortcutButtons,
         searchButtonGroup, wideSearchGroup, narrowSearchGroup)

  engine::Signal<> EnabledStateChaged;
  engine::Signal<Assets::Game> GameClicked;
  engine::Signal<BaseGamesGroup&> MoreGamesButtonClicked;
  engine::Signal<> SearchButtonClicked;

  void Setup(const Assets::GamesTabAssets& assets);
  void Dispose();
  void ShortcutClicked(Assets::GamesTabGroupType type);
  void SearchButtonClick() { SearchButtonClicked(); }
  void OnTouched();  // a finger came down on the page or a row
  void TryInitiateScrollToPosAnimation(float elementPos);
  void TryCancelScrollToAnimation() { engine::Tweens::Cancel(std::exchange(scrollToPosAnimID, 0)); }

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override { EnabledStateChaged(); }
  void OnFrame() override;

 private:
  float PlaceOf(const BaseGamesGroup& group) const;  // of its upper edge, below that of the content
  const BaseGamesGroup* ShownFirst() const;
  std::vector<engine::Ref<BaseGamesGroup>> groups;
  std::optional<Assets::GamesTabGroupType> chosen;  // by its shortcut, until the page is moved by hand
  int scrollToPosAnimID = 0;
};

}  // namespace Quillon::Subscription::UI
