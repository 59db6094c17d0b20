/*
 * Searches the catalogue as the text changes and arranges the page to suit the outcome. Setup
 * takes the catalogue, fills the recommended row and focuses the field; from then on each change
 * or submit runs UpdateSearchGroups, which chooses between results, a notice that there are none,
 * and the recommended games alone. Empty lets go of the catalogue, and without one no text counts
 * as a search.
 */
#include "kit/club/games/search/games_tab_search_view.h"

#include <unicode/unistr.h>

#include "kit/club/texts/subscription_localization.h"

namespace Quillon::Subscription::UI {

REGISTER_COMPONENT(GamesTabSearchView).Operation("Hide", &GamesTabSearchView::Hide).Operation("Clear", &GamesTabSearchView::Clear);

namespace {
constexpr int kShortestSearch = 3;   // 16-bit units, as the catalogue counts
constexpr float kPlainSpacing = 40;  // where there are no results
}  // namespace

void GamesTabSearchView::OnCreated() {
  const auto open = [this](BaseGameView& tile) { GameClicked(tile.Game); };
  searchedGamesGroup->GameClicked.Add(*this, open);
  recommendedGamesGroup->GameClicked.Add(*this, open);
  searchField->onChanged.Add(*this, [this](const std::string&) { UpdateSearchGroups(); });
  searchField->onSubmit.Add(*this, [this](const std::string&) { UpdateSearchGroups(); });
}

void GamesTabSearchView::Setup(const Catalogue& catalogue) {
  // Filled again while still in use: the recommended row must be empty before its Setup, and the
  // earlier filling's OnDispose listeners are called before new ones are added.
  if (assets) Dispose();
  assets = catalogue;
  Show();
  recommendedGamesGroup->Setup(assets->GetGamesFromIDs(assets->recommended_for_you_short),
                               Localization::SubscriptionLocalizationManager::Texts().recommended_games_header);
  searchField->Focus();
  UpdateSearchGroups();
}

void GamesTabSearchView::Empty() {
  ScrollToStart(rootScrollRect);
  // Goes before the field is cleared, so that an update set off by the change looks nothing up.
  assets = nullptr;
  if (recommendedGamesGroup) recommendedGamesGroup->Dispose();
  if (searchedGamesGroup) searchedGamesGroup->Dispose();
  if (searchField) searchField->Set("");
}

void GamesTabSearchView::Clear() {
  searchField->Set("");
  searchField->Focus();
}

bool GamesTabSearchView::SearchStringValid() const {
  // Spaces count towards the length but are not enough alone: "ab" is too short, "ab " passes.
  // Counting UTF-8 bytes would let two letters through when one is accented.
  return assets && !engine::Trim(searchField->value).empty() &&
         icu::UnicodeString::fromUTF8(searchField->value).length() >= kShortestSearch;
}

void GamesTabSearchView::UpdateSearchGroups() {
  const bool isSearching = SearchStringValid();
  auto results = isSearching ? assets->GetSearchedGameResults(searchField->value) : std::vector<Game>();
  // Done before hasResults is set, so hits that cannot be shown lead to the notice and not to an
  // empty row.
  std::erase_if(results, [](const Game& game) { return !GameAssetsValid(*game, Assets::GamesTabGroupType::All); });
  const bool hasResults = !results.empty();
  searchedGamesGroup->object().SetActive(hasResults);
  noSearchResultsGroup->object().SetActive(isSearching && !hasResults);
  engine::SetActive(recommendedGamesSeparator, isSearching);
  recommendedGamesVerticalLayout->padding.w = isSearching ? recommendedGamesValidStringTopPadding : 0;
  // With the default values, results give a spacing of 80 and a top padding of 60, a vain search
  // 40 and 40, and no search 0 and 40.
  scrollVerticalLayout->spacing.y = hasResults ? resultsFoundSpacing : isSearching ? kPlainSpacing : 0;
  scrollVerticalLayout->padding.w = hasResults ? resultsFoundTopSpacing : kPlainSpacing;
  if (hasResults) searchedGamesGroup->Setup(results);
  else if (isSearching) noSearchResultsGroup->Setup(searchField->value);
}

}  // namespace Quillon::Subscription::UI
