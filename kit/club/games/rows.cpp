/*
 * Fills a category's row with tiles, passes on taps, and lets the row glide once to show that it
 * goes on. Setup drops games that lack texts or images, takes tiles from the pool and arranges
 * them. OnFrame waits until the row is in sight and wide enough, then starts the glide; a tapped
 * tile or hiding the row stops it. GameAssetsValid is also the filter for the search and for the
 * page with all games of a category.
 */
#include "kit/club/games/rows.h"

#include "kit/club/club_analytics.h"
#include "kit/club/ui/renderer_extensions.h"

namespace Quillon::Subscription::UI {

using Assets::GamesTabGroupType;

REGISTER_COMPONENT(BaseGamesGroup)
    .Operation("ShowMore", &BaseGamesGroup::ShowMore)
    .Operation("StopAnimation", &BaseGamesGroup::StopAnimation);

REGISTER_COMPONENT(ScrollTouch);

void ScrollTouch::OnPotentialDrag(engine::PointerEvent& event) {
  onTouched();
  // The search starts at the parent, so it cannot find this object again. Each level passes the
  // event on, and a touch on a row also reaches the page around it.
  if (ScrollTouch* outer = object().Parent() ? object().Parent()->GetInParents<ScrollTouch>() : nullptr) outer->OnPotentialDrag(event);
}

bool GameAssetsValid(const Assets::GamesTabGame& game, GamesTabGroupType type) {
  const auto hasAll = [](std::initializer_list<const std::string*> texts) {
    return std::ranges::none_of(texts, [](const std::string* text) { return engine::Trim(*text).empty(); });
  };
  // Every category needs these two; some need more. A game whose top_games_image is only spaces is
  // left out of Top but may still appear in All.
  if (!hasAll({&game.title, &game.large_icon})) return false;
  switch (type) {
    case GamesTabGroupType::All:
    case GamesTabGroupType::Recommended: break;
    case GamesTabGroupType::Top: return hasAll({&game.top_games_image});
    case GamesTabGroupType::New: return hasAll({&game.new_games_image});
    case GamesTabGroupType::Updated: return hasAll({&game.new_content_title, &game.new_content_description_short, &game.new_content_image});
  }
  return true;
}

// --- filling ------------------------------------------------------------------------------------

void BaseGamesGroup::OnCreated() { engine::SetActive(tile ? &tile->object() : nullptr, false); }

void BaseGamesGroup::Setup(std::vector<Assets::Game> games, const std::string& headerText) {
  std::erase_if(games, [this](const Assets::Game& game) { return !GameAssetsValid(*game, type); });
  object().SetActive(!games.empty());
  if (games.empty() || !scrollRect || !tile) return;
  if (header) header->Set(headerText);
  for (const Assets::Game& game : games) {
    BaseGameView& view = views.Add(*tile, *scrollRect->content);
    view.Setup(game);
    // Without this, a tile in its third filling would report one tap three times.
    view.Clicked.RemoveAll(*this);  // tiles come back out of the pool
    view.Clicked.Add(*this, [this](BaseGameView& clicked) { GameButtonClicked(clicked); });
  }
  ArrangeLines();
}

// The rows of many small tiles have two lines.
void BaseGamesGroup::ArrangeLines() {
  engine::Layout* layout = scrollRect->content ? scrollRect->content->Get<engine::Layout>() : nullptr;
  if (!layout || layout->kind != engine::Layout::Kind::Grid) return;
  const int count = views.Count();
  // Rounded up so that two lines are enough: 7 tiles give 4 columns, with 4 and 3 tiles.
  layout->columns = count < 2 ? 1 : (count + 1) / 2;
  layout->cell = tile->PreferredSize();
}

void BaseGamesGroup::Dispose() {
  ScrollToStart(scrollRect);
  views.Clear();
}

// --- touching -----------------------------------------------------------------------------------

void BaseGamesGroup::GameButtonClicked(BaseGameView& view) {
  SubscriptionQuillPulseAnalytics::OpenedGameCard(std::to_string(view.Game->app_id), engine::EnumName(type));
  StopAnimation();
  GameClicked(view);
}

// --- moving -------------------------------------------------------------------------------------

void BaseGamesGroup::OnDisabled() {
  StopAnimation();
  ScrollToStart(scrollRect);
  // Lets the glide play again the next time the row is shown; Dispose alone does not.
  animationPlayed = false;
}

void BaseGamesGroup::OnFrame() {
  const engine::Rectangle* view = scrollRect ? scrollRect->object().Rectangle() : nullptr;
  const engine::Rectangle* content = scrollRect && scrollRect->content ? scrollRect->content->Rectangle() : nullptr;
  if (!view || !content) return;
  const float hidden = content->Local().Size().x - view->Local().Size().x;
  scrollRect->elastic = hidden > 0;
  // The glide starts animationPreviewSize in, so at least that much must be hidden. At 500, a
  // content of 2200 in a view of 1000 hides 1200 and plays; one of 1300 hides 300 and stays still.
  if (!animationPlayed && hidden >= animationPreviewSize && RendererExtensions::IsPartiallyVisible(*object().Rectangle()))
    AnimateScrollRect();
}

void BaseGamesGroup::AnimateScrollRect() {
  constexpr float kSeconds = 1.7f;
  animationPlayed = true;
  const auto place = [this](float x) {
    engine::Rectangle* content = scrollRect->content->Rectangle();
    content->SetPosition({x, content->position.y});
  };
  // Moves the row at once, so that its start does not flash up before the tween's first step.
  place(-animationPreviewSize);
  peek = engine::Tweens::Value(*this, -animationPreviewSize, 0, kSeconds, place).SetEase(engine::Ease::InOutQuad).SetUnscaled().Id();
}

void BaseGamesGroup::StopAnimation() { engine::Tweens::Cancel(std::exchange(peek, 0)); }

}  // namespace Quillon::Subscription::UI
