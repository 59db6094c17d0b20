// Turns the arm until the dotted line ends at a fruit that is asked for, then taps beside the fruits. Who only taps, taps on the fruit.

#include "engine/engine.h"
#include "game/core/save/saved_stats.h"
#include "game/core/session/scenes_management.h"
#include "game/core/stats.h"
#include "game/minigames/bubble_shooter/aim_controller.h"
#include "game/minigames/bubble_shooter/ball.h"
#include "game/minigames/bubble_shooter/level_manager.h"
#include "game/minigames/bubble_shooter/targets.h"
#include "game/minigames/bubble_shooter/trajectory.h"
#include "rounds/player.h"

namespace rounds {
namespace {

using namespace MiniGames::BubbleShooter;
using engine::Lerp;

class BubbleShooterPlayer : public LittleGame {
 public:
  explicit BubbleShooterPlayer(engine::Driver& play) : play_(play) {}
  int Levels() const override { return static_cast<int>(Game().levels.size()); }
  void Begin(int level) override {
    SavedStats::SetStat(Stats::CURRENT_BUBBLE_SHOOTER_LVL, level);
    const LevelManager* before = &Game();
    ScenesManagement::instance->LoadScene("BubbleShooter");
    play_.WaitUntil([&] { return LevelManager::instance && LevelManager::instance.get() != before; }, 5);
    play_.WaitUntil([] { return !ScenesManagement::instance->IsFading(); }, 5);
  }
  State Now() const override {
    if (Game().winScreen->IsActive()) return State::Won;
    if (Game().outOfMovesScreen->IsActive()) return State::SecondChance;
    return Game().gameOverPanel->IsActive() ? State::Lost : State::Playing;
  }
  std::string SecondChance() const override { return "End Screens/Chance/Panel/Continue"; }

  // The next throw waits until one has seen what became of the last; who doesn't see all at once looks for another second.
  std::optional<Wish> Look(Who who) override {
    const float now = static_cast<float>(engine::Time::Now());
    const Target* fruit = Wanted();
    if (Game().BallsLeft() == 0 || !fruit || IsWatching() || now < thrownAt_ + (who == Who::SeesAll ? 0.7f : 1.7f)) return {};
    const Vec2 screen = engine::Screen::Size(), middle = screen * Vec2(0.5f, 0.6f);
    if (who == Who::OnlyTaps || (ballsWhenAimed_ == Game().BallsLeft() && (Promised() || isHopeless_))) {
      thrownAt_ = now;
      return Wish{0, {who == Who::OnlyTaps ? OnScreen(*fruit) : screen * Vec2(0.5f, 0.15f)}};
    }
    ballsWhenAimed_ = Game().BallsLeft();
    AimController& aim = *engine::Scenes::Active().Get<AimController>();
    float way = (BestPlace(aim) - aim.aimBone->LocalPosition().x) / aim.sensitivityAndroid * screen.y;
    if (who == Who::Child) way += engine::Random::Range(-0.015f, 0.015f) * screen.y;  // about a fruit's radius
    return Wish{0, {middle, middle + Vec2(way, 0)}, 0.5f};
  }

 private:
  static LevelManager& Game() { return *LevelManager::instance; }
  static Vec2 OnScreen(const Target& fruit) { return Vec2(engine::Camera::Main()->WorldToScreen(fruit.object().Position())); }
  static bool IsWanted(const Target& fruit) { return !fruit.GetHit() && Game().GoalsLeft().at(fruit.GetTargetType()) > 0; }
  static const Target* Wanted() {
    std::vector<const Target*> wanted;
    for (const Target* fruit : engine::Scenes::Active().GetAll<Target>())
      if (IsWanted(*fruit)) wanted.push_back(fruit);
    return wanted.empty() ? nullptr : engine::Random::Pick(wanted);
  }
  static bool IsWatching() {
    for (const auto& ball : Game().ActiveBalls())
      if (ball && ball->object().Position().y > -3) return true;
    return false;
  }
  // The fruit at which the dotted line ends, when it is asked for.
  static const Target* Promised() {
    const engine::Object& end = *Trajectory::instance->endMark;
    for (const Target* fruit : engine::Scenes::Active().GetAll<Target>())
      if (end.IsActive() && IsWanted(*fruit) && glm::distance(fruit->object().Position(), end.Position()) < 1) return fruit;
    return nullptr;
  }
  // Where the aim's bone must be; looked for with the game's own line. The fruit that is easiest to meet, in its middle.
  float BestPlace(AimController& aim) {
    const engine::Vec3 now = aim.aimBone->LocalPosition();
    std::vector<float> best, run;
    const Target* before = nullptr;
    for (float part = 0.02f; part < 1; part += 0.01f) {
      aim.aimBone->SetLocalPosition({Lerp(aim.aimRange.x, aim.aimRange.y, part), now.y, now.z});
      aim.SetEulerAngles();
      Game().OnLateFrame();
      const Target* fruit = Promised();
      if (std::exchange(before, fruit) != fruit) run.clear();
      if (fruit) run.push_back(aim.aimBone->LocalPosition().x);
      if (run.size() > best.size()) best = run;
    }
    aim.aimBone->SetLocalPosition(now);
    aim.SetEulerAngles();
    Game().OnLateFrame();
    isHopeless_ = best.empty();
    return isHopeless_ ? engine::Random::Range(aim.aimRange.x, aim.aimRange.y) : best[best.size() / 2];
  }
  engine::Driver& play_;
  float thrownAt_ = 0;
  int ballsWhenAimed_ = -1;
  bool isHopeless_ = false;  // no wanted fruit can be met, so one throws somewhere
};

const bool isHere = Add("BubbleShooter", [](engine::Driver& play) -> std::unique_ptr<LittleGame> { return std::make_unique<BubbleShooterPlayer>(play); });

}  // namespace
}  // namespace rounds
