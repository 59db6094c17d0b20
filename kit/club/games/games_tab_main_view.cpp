/*
 * Fills the rows of the main page, scrolls to a row when its shortcut is tapped, and marks the
 * shortcut that fits. Setup hands each row its games and header; Dispose empties and hides the
 * rows again. OnFrame decides the marks anew every frame: a tapped category, kept in chosen, goes
 * before the row found from the scroll position. OnTouched clears chosen and stops the scrolling,
 * so that a hand on the page takes over from both.
 */
#include "kit/club/games/games_tab_main_view.h"

#include "kit/club/club_analytics.h"
#include "kit/club/subscription_root.h"
#include "kit/club/texts/subscription_localization.h"

namespace Quillon::Subscription::UI {

REGISTER_COMPONENT(GamesTabMainView)
    .Operation("ShortcutClicked", &GamesTabMainView::ShortcutClicked)
    .Operation("SearchButtonClick", &GamesTabMainView::SearchButtonClick)
    .Operation("OnTouched", &GamesTabMainView::OnTouched);

REGISTER_COMPONENT(GamesGroupShortcutButton);

void GamesGroupShortcutButton::OnCreated() {
  // The colours from the layout are kept here, since SetChosen overwrites them and needs them to
  // unmark the button.
  if (sign) signColor = sign->color;
  if (label) labelColor = label->color;
}
void GamesGroupShortcutButton::SetChosen(bool chosen) {
  if (image) image->overrideSprite = chosen ? chosenSprite : engine::Asset<engine::Sprite>();
  if (sign) sign->color = chosen ? chosenColor : signColor;
  if (label) label->color = chosen ? chosenColor : labelColor;
}

void GamesTabMainView::OnCreated() {
  groups = {allGamesGroup, newContentGameGroup, newGamesGroup, topGamesGroup, recommendedGamesGroup};
  // Missing rows are dropped once, so the loops over groups need no null test.
  std::erase_if(groups, [](const auto& group) { return !group; });
  for (const auto& group : groups) {
    group->object().SetActive(false);
    group->GameClicked.Add(*this, [this](BaseGameView& tile) { GameClicked(tile.Game); });
    if (group != newContentGameGroup) group->MoreGamesClicked.Add(*this, [this](BaseGamesGroup& row) { MoreGamesButtonClicked(row); });
  }
}

void GamesTabMainView::OnEnabled() {
  EnabledStateChaged();
  engine::Rectangle* search = searchButtonGroup ? searchButtonGroup->Rectangle() : nullptr;
  if (search && !SubscriptionRoot::PortraitMode)
    search->SetSize({SubscriptionRoot::GetDynamicSize(narrowSearchGroup, wideSearchGroup), search->size.y});
}

// Expects empty rows, because BaseGamesGroup::Setup adds its tiles to those already there. Dispose
// has to come between two fillings.
void GamesTabMainView::Setup(const Assets::GamesTabAssets& assets) {
  const auto& texts = Localization::SubscriptionLocalizationManager::Texts();
  const auto fill = [&](const engine::Ref<BaseGamesGroup>& group, const std::vector<int>& games, const std::string& headerText) {
    if (group) group->Setup(assets.GetGamesFromIDs(games), headerText);
  };
  fill(topGamesGroup, assets.top_games_short, texts.top_games_header);
  fill(newGamesGroup, assets.new_games_short, texts.new_games_header);
  fill(recommendedGamesGroup, assets.recommended_for_you_short, texts.recommended_games_header);
  fill(allGamesGroup, assets.all_quillclub_games_short, texts.all_games_header);
  fill(newContentGameGroup, assets.new_content, texts.new_content_games_header);
}

void GamesTabMainView::Dispose() {
  // Stops a running scroll before the page goes back to its start; otherwise the tween would move
  // it away again.
  OnTouched();
  for (const auto& group : groups) {
    group->Dispose();
    group->object().SetActive(false);
  }
  ScrollToStart(rootScrollRect);
}

// --- shortcuts ----------------------------------------------------------------------------------

void GamesTabMainView::ShortcutClicked(Assets::GamesTabGroupType type) {
  SubscriptionQuillPulseAnalytics::CategorySelected(engine::EnumName(type));
  // Keeps the mark on the tapped shortcut while the page glides past other rows, and also where
  // the page ends before that row can reach the top.
  chosen = type;
  const auto group = std::ranges::find(groups, type, [](const auto& one) { return one->type; });
  if (group != groups.end()) TryInitiateScrollToPosAnimation(PlaceOf(**group));
}

float GamesTabMainView::PlaceOf(const BaseGamesGroup& group) const {
  const engine::Object& row = group.object();
  // Heights grow upwards, so lower rows have smaller y. With the content's upper edge at 0, a row
  // at -800 whose own upper edge is 200 above its origin gives 0 + 800 - 200 = 600.
  return rootScrollRect->content->Rectangle()->Local().max.y - row.LocalPosition().y - row.Rectangle()->Local().max.y;
}

const BaseGamesGroup* GamesTabMainView::ShownFirst() const {
  constexpr float kReached = 150;  // below the upper edge
  const float line = rootScrollRect->content->Rectangle()->position.y + kReached;
  const BaseGamesGroup* first = nullptr;
  // Takes the lowest row whose upper edge has passed the line. Scrolled by 500, the line is at
  // 650: of rows at 0, 600 and 1200 the one at 600 wins. Null when no visible row has got that
  // far.
  for (const auto& group : groups)
    if (group->object().IsActive() && PlaceOf(*group) <= line && (!first || PlaceOf(*group) > PlaceOf(*first))) first = group.get();
  return first;
}

void GamesTabMainView::OnFrame() {
  if (!rootScrollRect || !rootScrollRect->content) return;
  const BaseGamesGroup* first = chosen ? nullptr : ShownFirst();
  for (const auto& button : shortcutButtons)
    if (button) button->SetChosen(chosen ? *chosen == button->type : first && first->type == button->type);
}

void GamesTabMainView::OnTouched() {
  TryCancelScrollToAnimation();
  chosen.reset();
}

void GamesTabMainView::TryInitiateScrollToPosAnimation(float elementPos) {
  constexpr float kAbove = 40, kFullDistance = 500, kFullSeconds = 0.5f;
  engine::Rectangle* content = rootScrollRect && rootScrollRect->content ? rootScrollRect->content->Rectangle() : nullptr;
  if (!content) return;
  const float hidden = std::abs(content->Local().Size().y - content->object().Parent()->Rectangle()->Local().Size().y);
  // Stops 40 short of the row, or where the content ends. From 0 to a row at 600 the goal is 560,
  // and the time is capped at 0.5 s; a distance of 250 takes 0.25 s.
  const float from = std::abs(content->position.y), to = std::min(std::abs(elementPos) - kAbove, hidden);
  TryCancelScrollToAnimation();
  // Momentum left from a swipe would pull against the tween.
  rootScrollRect->StopMoving();
  const float seconds = engine::Clamp01(std::abs(from - to) / kFullDistance) * kFullSeconds;
  if (seconds <= 0) return;
  const auto place = [content = engine::Ref(content)](float y) {
    if (content) content->SetPosition({content->position.x, y});
  };
  scrollToPosAnimID = engine::Tweens::Value(*this, from, to, seconds, place).SetEase(engine::Ease::InOutCubic).SetUnscaled().Id();
}

}  // namespace Quillon::Subscription::UI
