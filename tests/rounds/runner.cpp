// Jumps and ducks in time, and jumps for bones. Who only taps jumps all the time.

#include "engine/engine.h"
#include "game/core/save/saved_stats.h"
#include "game/core/session/scenes_management.h"
#include "game/core/stats.h"
#include "game/minigames/runner/lessons.h"
#include "game/minigames/runner/level_generator.h"
#include "game/minigames/runner/player_stats_controller.h"
#include "rounds/player.h"
#include "support/runner_player.h"

namespace rounds {
namespace {

using namespace MiniGames::Runner;

// Look and Now read the scene's controllers through their instances, so Begin must have loaded the
// scene before either is called.
class Runner : public LittleGame {
 public:
  explicit Runner(engine::Driver& play) : play_(play) {}
  int Levels() const override { return static_cast<int>(LevelGenerator::instance->levels.size()) + 2; }
  void Begin(int level) override {
    SavedStats::SetStat(Stats::CURRENT_RUNNER_LEVEL, level);
    // The old controller's address tells it from the new scene's: an instance left from the scene
    // before doesn't end the wait.
    const PlayerStatsController* before = &Game();
    ScenesManagement::instance->LoadScene("Runner");
    play_.WaitUntil([&] { return PlayerStatsController::instance && &Game() != before; }, 5);
    play_.WaitUntil([] { return !RunnerPlayer::Dog().GetPause(); }, 10);
    player_ = {};
    lastTap_ = 0;
  }
  State Now() const override {
    if (Game().winPanel->IsActive()) return State::Won;
    if (Game().losePanel->IsActive()) return State::Lost;
    return Game().noMoreLivesPanel->IsActive() ? State::SecondChance : State::Playing;
  }
  std::string SecondChance() const override { return "End Screens/Chance/Panel/Continue"; }

  std::optional<Wish> Look(Who who) override {
    const TutorialController& lesson = *TutorialController::instance;
    // A waiting lesson is answered before the pause is looked at; the other way round, one that
    // pauses the dog would never get its press.
    if (lesson.IsWaiting()) return Press(0, lesson.crouchTutorialHand->IsActive());
    if (RunnerPlayer::Dog().GetPause()) return {};
    if (who == Who::OnlyTaps) {
      const float now = static_cast<float>(engine::Time::Now());
      // After a tap at 10.0 a look at 10.9 gives nothing, and one at 11.0 taps again.
      if (now < lastTap_ + 1) return {};
      lastTap_ = now;
      return Press(0, false);
    }
    // The exchange remembers these bones, so they get one press; while they stay in reach, later
    // looks go on to what Next finds.
    if (const Object* bones = BonesInReach(); bones && std::exchange(bones_, bones) != bones) return Press(reinterpret_cast<std::uintptr_t>(bones), false);
    RunnerPlayer::Sight sight;
    const Object* next = RunnerPlayer::Next(sight);
    const RunnerPlayer::Button button = player_.Wants();
    if (button == RunnerPlayer::Button::None) return {};
    return Press(reinterpret_cast<std::uintptr_t>(next), button == RunnerPlayer::Button::Duck);
  }

 private:
  // A jump from here takes the golden one too.
  static const Object* BonesInReach() {
    const auto& dog = RunnerPlayer::Dog();
    for (const auto& one : engine::Scenes::Active().Find("Things")->Children()) {
      // At speed 10 way must lie between 0 and 6.1, so bones count from 3.8 behind the dog's
      // position to 2.3 ahead of it.
      const float way = one->Position().x + 3.8f - dog.object().Position().x;
      if (one->Name() == "Bones" && way > 0 && way < dog.GetCurrentSpeed() * 0.61f) return one.get();
    }
    return nullptr;
  }
  static PlayerStatsController& Game() { return *PlayerStatsController::instance; }
  Wish Press(std::uintptr_t about, bool ducks) { return {about, {play_.ScreenPlace(ducks ? "HUD/Frame/Left Thumb/Picture" : "HUD/Frame/Right Thumb/Picture")}}; }
  engine::Driver& play_;
  RunnerPlayer player_;
  // Compared but never followed, so it may outlive the bones.
  const Object* bones_ = nullptr;
  float lastTap_ = 0;
};

// The initializer does the work: it adds the game at start-up, without a call from elsewhere in
// here.
const bool isHere = Add("Runner", [](engine::Driver& play) -> std::unique_ptr<LittleGame> { return std::make_unique<Runner>(play); });

}  // namespace
}  // namespace rounds
