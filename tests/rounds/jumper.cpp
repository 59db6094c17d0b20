// Leaps when the next platform comes by; who overlooks one sees it a little later. Who only taps does so all the time.

#include "engine/engine.h"
#include "game/core/save/saved_stats.h"
#include "game/core/session/scenes_management.h"
#include "game/core/stats.h"
#include "rounds/player.h"
#include "support/jumper_player.h"

namespace rounds {
namespace {

class Jumper : public LittleGame {
 public:
  explicit Jumper(engine::Driver& play) : play_(play) {}
  // Five more than the list holds: a list of 10 gives 15 levels.
  int Levels() const override { return static_cast<int>(::Jumper::LevelGenerator::instance->levels.size()) + 5; }
  void Begin(int level) override {
    SavedStats::SetStat(Stats::JUMPER_LVL, level);
    const auto* before = &JumperPlayer::Game();
    ScenesManagement::instance->LoadScene("Jumper");
    play_.WaitUntil([&] { return ::Jumper::LevelManager::instance && &JumperPlayer::Game() != before; }, 5);
    play_.WaitUntil([] { return JumperPlayer::Game().InputAllowed && !ScenesManagement::instance->IsFading(); }, 10);
    // One object plays all rounds of a level, so what it remembers of the last round must go.
    // `passes_` may run on, because each Round keeps its own record of what was overlooked.
    player_ = {};
    wanted_ = false;
    lastTap_ = 0;
  }
  State Now() const override {
    const auto& game = JumperPlayer::Game();
    if (game.gameWonPopup->IsActive()) return State::Won;
    if (game.gameOverPopup->IsActive()) return State::Lost;
    return game.noMoreLivesPopup->IsActive() ? State::SecondChance : State::Playing;
  }
  std::string SecondChance() const override { return "End Screens/Chance/Panel/Continue"; }

  // Where the first level's hand points.
  std::optional<Wish> Look(Who who) override {
    const float now = static_cast<float>(engine::Time::Now());
    const bool wants = who == Who::OnlyTaps ? now > lastTap_ + 0.8f : player_.WantsToLeap();
    // Round decides once per number whether a child overlooks it, so a new number is a new chance.
    // If the wish to leap begins at 10 s and is overlooked, it gets the next number just after 12
    // s. Numbers start at 1, since 0 would mean that nothing can be overlooked.
    if (wants && (!wanted_ || now > seenAt_ + 2)) ++passes_, seenAt_ = now;
    wanted_ = wants;
    if (!wants) return {};
    // Only who just taps is held back by this, for 0.8 s.
    lastTap_ = now;
    return Wish{passes_, {play_.ScreenPlace("Touch/Hand")}};
  }

 private:
  engine::Driver& play_;
  JumperPlayer player_;
  std::uintptr_t passes_ = 0;
  float lastTap_ = 0, seenAt_ = 0;
  bool wanted_ = false;
};

const bool isHere = Add("Jumper", [](engine::Driver& play) -> std::unique_ptr<LittleGame> { return std::make_unique<Jumper>(play); });

}  // namespace
}  // namespace rounds
