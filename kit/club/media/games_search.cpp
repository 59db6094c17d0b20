// The search in the catalogue of games.

#include <unicode/unistr.h>

#include <algorithm>
#include <numeric>

#include "engine/base/text.h"
#include "kit/club/media/games_tab_assets.h"

namespace Quillon::Subscription::Assets {
namespace {

// One word found in a title weighs as much as ten found in subtitles.
constexpr int kTitleWeight = 10, kSubtitleWeight = 1;
constexpr std::size_t kShortestTerm = 2, kShortestToken = 3;

// Lengths and distances count 16-bit units, whatever the script.
std::u16string Units(const std::string& text) {
  const auto units = icu::UnicodeString::fromUTF8(text);
  return {units.getBuffer(), static_cast<std::size_t>(units.length())};
}

// Words of the lower-case term, without all but plain letters and digits.
std::vector<std::string> TokensOf(const std::string& term) {
  std::vector<std::string> tokens = engine::Split(term, ' ');
  // Strips byte by byte: "sky-run 2 go" becomes "skyrun", "2" and "go", of which the next step
  // keeps only "skyrun".
  for (std::string& token : tokens) std::erase_if(token, [](char c) { return !((c >= 'a' && c <= 'z') || (c >= '0' && c <= '9')); });
  // After the stripping, which can leave a token empty; an empty one would be found in any title.
  std::erase_if(tokens, [](const std::string& token) { return token.size() < kShortestToken; });
  return tokens;
}

struct Hit {
  Game game;
  int score = 0;
  bool isPromoted = false;
  float similarity = 0;
};

}  // namespace

std::vector<Game> GamesTabAssets::GetSearchedGameResults(const std::string& searchTerm) const {
  if (engine::Trim(searchTerm).empty() || Units(searchTerm).size() < kShortestTerm) return {};
  const std::string term = engine::ToLower(searchTerm);
  const auto tokens = TokensOf(term);
  const auto isIn = [](const std::vector<int>& list, int id) { return std::ranges::find(list, id) != list.end(); };
  std::vector<Hit> hits;
  for (const Game& game : apps) {
    const std::string title = engine::ToLower(game->title), subtitle = engine::ToLower(game->subtitle);
    int score = 0;
    for (const std::string& token : tokens) {
      // Parts of words count, and hits add up: "space run" against the title "Space Runner" and
      // the subtitle "Run away" gives 10 + 10 + 1 = 21.
      if (title.find(token) != title.npos) score += kTitleWeight;
      if (subtitle.find(token) != subtitle.npos) score += kSubtitleWeight;
    }
    if (score > 0)
      hits.push_back(
          {game, score, isIn(top_games_full, game->id) || isIn(new_games_full, game->id), CalculateStringSimilarity(title, term)});
  }
  // The score decides, then a place among the top or new games, then the likeness of the title.
  // Full ties keep the catalogue's order, as the sort is stable.
  std::ranges::stable_sort(hits, std::greater(), [](const Hit& hit) { return std::tuple(hit.score, hit.isPromoted, hit.similarity); });
  std::vector<Game> games;
  for (Hit& hit : hits) games.push_back(std::move(hit.game));
  return games;
}

float GamesTabAssets::CalculateStringSimilarity(const std::string& a, const std::string& b) {
  const std::u16string first = Units(a), second = Units(b);
  const std::size_t longest = std::max(first.size(), second.size());
  // Two empty texts count as equal, which also avoids dividing by zero. Otherwise "kitten" and
  // "sitting", 3 changes over 7 units, give about 0.57.
  if (longest == 0) return 1;
  return engine::Clamp01(1 - static_cast<float>(ComputeLevenshteinDistance(first, second)) / static_cast<float>(longest));
}

int GamesTabAssets::ComputeLevenshteinDistance(const std::u16string& a, const std::u16string& b) {
  // One row stands in for the whole table: row[j] is the distance from the part of a read so far
  // to the first j units of b. An empty a needs j insertions, hence 0, 1, 2 and so on.
  std::vector<int> row(b.size() + 1);
  std::iota(row.begin(), row.end(), 0);
  for (std::size_t i = 1; i <= a.size(); ++i) {
    // Saves the upper left neighbour, which the new value in row[0] overwrites.
    int diagonal = std::exchange(row[0], static_cast<int>(i));
    for (std::size_t j = 1; j <= b.size(); ++j) {
      const int replaced = diagonal + (a[i - 1] != b[j - 1]);
      // The minimum is taken before the exchange, so row[j] still belongs to the line above and
      // row[j - 1] already to this one.
      diagonal = std::exchange(row[j], std::min({row[j] + 1, row[j - 1] + 1, replaced}));
    }
  }
  return row.back();
}

}  // namespace Quillon::Subscription::Assets
