// Looks for the bunny that is nearest to the middle of the picture, and drags the fair along when none is in it.

#include "engine/engine.h"
#include "game/core/save/saved_stats.h"
#include "game/core/session/scenes_management.h"
#include "game/core/stats.h"
#include "game/minigames/find_bunnies/camera_movement_controller.h"
#include "game/minigames/find_bunnies/level_manager.h"
#include "rounds/player.h"

namespace rounds {
namespace {

using namespace FindBunnies;

class FindBunniesPlayer : public LittleGame {
 public:
  explicit FindBunniesPlayer(engine::Driver& play) : play_(play) {}
  int Levels() const override { return static_cast<int>(Game().levels.size()); }
  void Begin(int level) override {
    SavedStats::SetStat(Stats::CURRENT_FIND_BUNNIES_LEVEL, level);
    // Kept only to be compared: the wait below ends when another manager has taken its place, so
    // that Now doesn't read the win panel of the round before.
    const LevelManager* before = &Game();
    ScenesManagement::instance->LoadScene("FindBunnies");
    play_.WaitUntil([&] { return LevelManager::instance && LevelManager::instance.get() != before; }, 5);
    play_.WaitUntil([] { return !CameraMovementController::instance->GetBlockInput() && !ScenesManagement::instance->IsFading(); }, 10);
  }
  // Only a win ends a round from this side; without one, Round stops at its time limit.
  State Now() const override { return Game().winPanel->IsActive() ? State::Won : State::Playing; }
  std::string SecondChance() const override { return {}; }

  // Somebody who peeps out is noticed after a while: by who sees all in a second, by others in three.
  std::optional<Wish> Look(Who who) override {
    if (CameraMovementController::instance->GetBlockInput()) return {};
    const Vec2 screen = engine::Screen::Size();
    const Bunny* nearest = nullptr;
    float way = 0;
    for (const auto& bunny : Game().BunniesInLevel()) {
      if (!bunny || bunny->WasClicked()) continue;
      const float side = Head(*bunny).x - screen.x / 2;
      // The distance is compared without its sign but stored with it, as the lines below need to
      // know the side.
      if (!nearest || std::abs(side) < std::abs(way)) nearest = bunny.get(), way = side;
    }
    // Drawn anew in each call, with no memory of how long the bunny has been in view: 1 in 180 is
    // three seconds on average at 60 frames a second, but may be the very next frame.
    if (!nearest || engine::Random::Range(0, who == Who::SeesAll ? 60 : 180) > 0) return {};
    // On a screen 1000 wide, heads up to 460 from the middle are tapped; the outer 40 on each side
    // count as out of the picture.
    if (std::abs(way) < screen.x * 0.46f) return Wish{0, {Head(*nearest)}};
    if (who == Who::OnlyTaps) return Wish{0, {play_.ScreenPlace(way > 0 ? "HUD/Frame/Right Arrow" : "HUD/Frame/Left Arrow")}, 0.3f};
    const Vec2 from(screen.x / 2, screen.y * 0.8f);
    // The finger goes against the bunny's side: for one on the right it moves from 300 right of
    // the middle to 300 left of it, pulling the fair leftwards.
    return Wish{0, {from + Vec2(way > 0 ? 300 : -300, 0), from - Vec2(way > 0 ? 300 : -300, 0)}, 0.3f};
  }

 private:
  static LevelManager& Game() { return *LevelManager::instance; }
  static Vec2 Head(const Bunny& bunny) { return Vec2(engine::Camera::Main()->WorldToScreen(bunny.hintParticles->Position())); }
  engine::Driver& play_;
};

const bool isHere = Add("FindBunnies", [](engine::Driver& play) -> std::unique_ptr<LittleGame> { return std::make_unique<FindBunniesPlayer>(play); });

}  // namespace
}  // namespace rounds
