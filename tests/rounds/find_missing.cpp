// Finds the stolen foods in the raccoon's box. A child errs once in eight times, and while it waits, it pokes at what is in the kitchen
// every few seconds. Who only taps errs every second time.

#include "engine/engine.h"
#include "game/core/save/saved_stats.h"
#include "game/core/session/scenes_management.h"
#include "game/core/stats.h"
#include "game/minigames/find_missing/level_manager.h"
#include "game/minigames/find_missing/transition_controller.h"
#include "rounds/player.h"

namespace rounds {
namespace {

using namespace FindMissingObjects;

class FindMissingRounds : public LittleGame {
 public:
  explicit FindMissingRounds(engine::Driver& play) : play_(play) {}
  int Levels() const override { return LevelCreator::instance->LevelCount(); }
  void Begin(int level) override {
    SavedStats::SetStat(Stats::TRASH_PANDA_LVL, level);
    SavedStats::SetStat(Stats::TRASH_PANDA_LVL_WAS_LOST, 0);
    const LevelManager* before = &Game();
    ScenesManagement::instance->LoadScene("FindMissingObjects");
    play_.WaitUntil([&] { return LevelManager::instance && LevelManager::instance.get() != before; }, 5);
    play_.WaitUntil([] { return !ScenesManagement::instance->IsFading(); }, 10);
  }
  State Now() const override {
    if (Game().gameWonPopup->IsActive()) return State::Won;
    if (Game().gameOverPopup->IsActive()) return State::Lost;
    return Game().noMoreLivesPopup->IsActive() ? State::SecondChance : State::Playing;
  }
  std::string SecondChance() const override { return "End Screens/Chance/Panel/Continue"; }

  std::optional<Wish> Look(Who who) override {
    if (Time::Now() < next_) return {};
    if (!Game().inputAllowed) return who == Who::Child ? Poke() : std::nullopt;
    std::vector<const DroppedItem*> right, wrong;
    for (const auto& item : Game().CurrentStage().dropped)
      if (!IsMarked(*item)) (item->isTarget ? right : wrong).push_back(item.get());
    if (right.empty()) return {};
    const int errs = who == Who::SeesAll ? 0 : who == Who::Child ? 1 : 4;  // in eight
    const DroppedItem* item = Random::Pick(!wrong.empty() && Random::Range(0, 8) < errs ? wrong : right);
    next_ = Time::Now() + 0.7;  // one looks again
    return Wish{0, {Vec2(engine::Camera::Main()->WorldToScreen(item->object().Position()))}};
  }

 private:
  std::optional<Wish> Poke() {
    if (TransitionController::instance->IsInsideBox()) return {};
    next_ = Time::Now() + 3;
    const char* const things[] = {"Kitchen/Juicer/Touch", "Kitchen/Bread Box/Touch", "Kitchen/Chef/Touch"};
    return Wish{0, {play_.ScreenPlace(things[Random::Range(0, 3)])}};
  }
  // A tap that came too late, as the last heart had just gone, leaves no mark and is repeated.
  static bool IsMarked(const DroppedItem& item) { return item.object().Find("Mark"); }
  static LevelManager& Game() { return *LevelManager::instance; }
  engine::Driver& play_;
  double next_ = 0;
};

const bool isHere = Add("FindMissingObjects",
                        [](engine::Driver& play) -> std::unique_ptr<LittleGame> { return std::make_unique<FindMissingRounds>(play); });

}  // namespace
}  // namespace rounds
