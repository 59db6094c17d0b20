// Looks at the board for half a second, then taps the largest group of a food that the dog still wants. A child overlooks one group in
// eight. Who only taps takes any tile of such a food, whether it touches its like or not, and if it is refused, any tile at all.

#include "engine/engine.h"
#include "rounds/player.h"
#include "support/match2_player.h"

namespace rounds {
namespace {

using namespace Match2;

class Match2Rounds : public LittleGame {
 public:
  explicit Match2Rounds(engine::Driver& play) : play_(play) {}
  int Levels() const override { return static_cast<int>(LevelGenerator::instance->levelParams.size()); }
  void Begin(int level) override {
    Game().SpawnSpecificLevel(level);
    play_.Frames(2);
  }
  State Now() const override {
    if (Game().winScreen->IsActive()) return State::Won;
    if (Game().gameOverScreen->IsActive()) return State::Lost;
    return Game().outOfMovesScreen->IsActive() ? State::SecondChance : State::Playing;
  }
  std::string SecondChance() const override { return "End Screens/Chance/Panel/Continue"; }

  std::optional<Wish> Look(Who who) override {
    if (!Game().gameInputAllowed || !Match2Player::CanTap()) since_ = Time::Now();
    if (Time::Now() - since_ < 0.5) return {};
    since_ = Time::Now();
    const Tile* tile =
        who == Who::OnlyTaps ? Any() : Match2Player::Best([&](const Tile& group) { return who != Who::Child || Sees(group); });
    if (!tile) tile = Match2Player::Best();
    if (!tile) return {};
    return Wish{0, {Match2Player::OnScreen(*tile)}};
  }

 private:
  static LevelManager& Game() { return *LevelManager::instance; }
  // The same in every frame of a turn.
  static bool Sees(const Tile& group) {
    return std::hash<int>{}(Match2Player::Board().turnsLeft * 31 + group.lineIndex * 7 + group.columnIndex * 13) % 8 != 0;
  }
  const Tile* Any() {
    const bool wasRefused = turnsBefore_ == Match2Player::Board().turnsLeft;
    turnsBefore_ = Match2Player::Board().turnsLeft;
    std::vector<const Tile*> choice;
    for (const auto& tile : Match2Player::Board().CurrentTiles())
      if (wasRefused ? !tile->IsEmpty() : tile->IsNormal() && Match2Player::IsWanted(*tile)) choice.push_back(tile.get());
    return choice.empty() ? nullptr : Random::Pick(choice);
  }
  engine::Driver& play_;
  double since_ = 0;
  int turnsBefore_ = 0;
};

const bool isHere = Add("Match2", [](engine::Driver& play) -> std::unique_ptr<LittleGame> { return std::make_unique<Match2Rounds>(play); });

}  // namespace
}  // namespace rounds
